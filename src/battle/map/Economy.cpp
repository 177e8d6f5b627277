// Build money, the end of the match, and what the player earns by it.
#include <algorithm>

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/managers/GE_SubSys_MissionManager.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/towers/GE_BaseTower.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "battle/field/BattleHud.h"
#include "battle/map/GE_GameMap.h"
#include "driver/GE_Main.h"
#include "engine/log/Log.h"
#include "framework/storage/RVLocalStorage.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/player/AchievementManager.h"
#include "platform/TRV_ScoresAndAchievements.h"

namespace {

using towerArchType = GE_GameConst::towerArchType;

const std::string& mapInPlay() { return GE_Main::instance()->currentMap; }
bool isEndless() { return GE_Main::instance()->endlessMode; }

}  // namespace

void GE_GameMap::giveBuildMoney(int amount) {
    // The fraction is cut off for each payment: with a factor of 1.15, 50 becomes 57. The factor
    // is 1 plus what the heroes on the map add in dropHero.
    _buildMoney += static_cast<int>(buildMoneyFactor * static_cast<float>(amount));
}

// Takes an amount of 0 or more. Spending too much is not refused: with 50 left, a price of 80
// leaves 0 and an entry in the log, so whoever sells has to compare the price first.
void GE_GameMap::spendBuildMoney(int amount) {
    if (amount < 0) {
        logError("spendBuildMoney > value is negative, and would therefore ADD money");
        return;
    }
    _buildMoney -= amount;
    if (_buildMoney >= 0) return;
    _buildMoney = 0;
    logError("money went negative");
}

// the end of the match

// All that he has earned is stored before he sees any of it: he may close the game at "MISSION COMPLETE".
void GE_GameMap::checkMissionParameters() {
    // Runs each frame while the mission runs, and in most of them stops here with nothing decided.
    if (!decideMatch()) return keepEndlessWave();
    // This has to come first. It works out XpToGive for teachHeroes and the wave and money for
    // recordResult, and it compares the new rating with the stored one before recordResult writes
    // over that.
    payReward();
    teachHeroes();
    recordResult();
    if (wonLevel) reportAchievements();
    // Saved after coins, experience and results have all been entered, and before endMatch shows
    // the outcome.
    GE_GameData::dataSave_heroTeam();
    endMatch();
}

// True once the battle is won or lost. Losing counts more: the HQ may fall with the last enemy.
bool GE_GameMap::decideMatch() {
    GE_SubSys_MissionManager& mission = *GE_SubSys_MissionManager::instance();
    const GE_SubSys_UnitManager& units = *GE_SubSys_UnitManager::instance();
    const GE_RevuRizaHQ* hq = units.getHQ();
    bool isOver = false;
    // An empty field alone wins nothing: it may be the pause between two waves, so the spawner
    // must also have finished.
    if (units.getEnemies().empty() && mission.missionIsRunning()) {
        if (mission.hasSpawnedAllEnemies()) {
            logInfo("### End of match: It appears that you won");
            isOver = wonLevel = true;
            // Without an HQ the health counts as 0, which still gives one star for the win.
            const float health = hq ? hq->getHealthP() : 0.0f;
            // The limits themselves belong to the lower rating: 0.95 gives three stars, 0.9 gives
            // two and 0.5 gives one.
            Rating = health > 0.9f ? 3 : health > 0.5f ? 2 : 1;
        } else if (mission.currentWaveEnemiesKilled() && mission.currentWaveLeadout() > 0.0f) {
            // All enemies of this wave are dead and some of its closing pause is left, so the
            // pause is cut short.
            mission.skipWaveLeadout();
        }
    }
    // Checked after the victory and free to overwrite it, so that a win and a fallen HQ in the
    // same frame count as a defeat.
    if (hq && hq->isDead()) {
        logInfo("### End of match: You lost, sad for you");
        showWholeHQ();
        isOver = true;
        wonLevel = false;
        // A lost endless battle still has its stars, by the waves reached; a lost campaign battle
        // has none.
        Rating = isEndless() ? endlessRating() : 0;
    }
    return isOver;
}

int GE_GameMap::endlessRating() const {
    const int reached = GE_SubSys_MissionManager::instance()->currentWave() + 1;
    const GE_EndlessLevelInfo* played = GE_GameData::endlessLevelOn(mapInPlay());
    if (!played) return 0;
    const auto& waves = played->wavesForStars;
    // Searches from the most stars downwards, so wavesForStars must rise. With {5, 10, 15} and
    // wave 12, 15 fails and 10 holds, which gives 2. Counting from size to 1 keeps the unsigned
    // index from wrapping below 0.
    for (size_t star = waves.size(); star > 0; --star)
        if (reached >= waves[star - 1]) return static_cast<int>(star);
    return 0;
}

void GE_GameMap::payReward() {
    logInfo("### End of match: collecting reward data");
    const int earlierRating = GE_GameData::getCampaignLevelRecord(mapInPlay());  // endless battles pay by the wave
    // Only stars beyond the stored record are paid as difference: 3 after an earlier 2 gives 1,
    // and 1 after an earlier 3 gives 0.
    CalculateWinnings(wonLevel, std::clamp(Rating - earlierRating, 0, 3), Rating);
    float coinFactor = 1.0f;
    for (const Ref<GE_BaseUnit>& unit : GE_SubSys_UnitManager::instance()->getHeroes()) {
        const GE_BaseHero* hero = unit ? unit->asHero() : nullptr;
        // The mark excludes a hero who fell and was revived before the end, whom IsDead would let
        // through.
        if (hero && hero->datafile && !hero->datafile->IsDead() && !hero->datafile->diedDuringMission)
            coinFactor += hero->coinMultiplier;
    }
    // The survivors' bonuses are summed before this one multiplication, and the fraction is
    // dropped. Gems get no such bonus.
    CoinsToGive = static_cast<int>(coinFactor * static_cast<float>(CoinsToGive));
    GE_GameData::giveHeroCoins(CoinsToGive);
    GE_GameData::giveGems(GemsToGive);
}

// The fallen learn nothing.
void GE_GameMap::teachHeroes() {
    logInfo("### End of match: collecting hero data");
    const UnitList& heroes = GE_SubSys_UnitManager::instance()->getHeroes();
    for (size_t place = 0; place < XpGained.size(); ++place) {
        // Cleared before the checks, so that an empty slot or a dead hero does not keep the gain
        // of an earlier battle.
        XpGained[place] = 0;
        const auto member = HeroTeam::getHeroTeam().find(HeroTeam::activeHeroSlots[place]);
        if (member == HeroTeam::getHeroTeam().end() || member->second->IsDead()) continue;
        const HeroRecord& record = member->second;
        float factor = 1.0f;
        // The bonus sits on the unit and the experience on the record, so the unit is found by its
        // record. A member without a unit on the map still learns, with a factor of 1.
        for (const Ref<GE_BaseUnit>& unit : heroes)
            if (const GE_BaseHero* hero = unit ? unit->asHero() : nullptr; hero && hero->datafile == record)
                factor += hero->xpMultiplier;
        XpGained[place] = static_cast<int>(factor * static_cast<float>(XpToGive));
        // giveXP may raise the level, so the old one is read first. Several levels gained at once
        // lead to a single check, with the highest.
        const int levelBefore = record->getHeroLevel();
        record->giveXP(XpGained[place]);
        if (record->getHeroLevel() > levelBefore) AchievementManager::AchievementCheckHeroLevel(record->getHeroLevel());
    }
}

// A phone may end the game in the background, and with it a battle of half an hour.
void GE_GameMap::keepEndlessWave() {
    const int wave = GE_SubSys_MissionManager::instance()->currentWave() + 1;
    // WaveReached holds the last wave stored, so the record is written once per wave and not every
    // frame. It starts at 0, and max() makes wave 2 the first to be stored.
    if (!isEndless() || wave <= std::max(WaveReached, 1)) return;
    WaveReached = wave;
    BuildMoneyRemaining = 0;  // he may still spend what he has now, and end below his own record
    recordEndlessResult();
}

void GE_GameMap::recordEndlessResult() {
    constexpr int scorePerWave = 25000;
    // Reads BuildMoneyRemaining and WaveReached, which the caller must have set. 1200 money in
    // wave 4 makes 1200 + 3 * 25000 = 76200.
    EndlessScore = BuildMoneyRemaining + (WaveReached - 1) * scorePerWave;
    GE_GameData::setEndlessLevelRecord(mapInPlay(), endlessRating());
    GE_GameData::setEndlessLevelHighscore(mapInPlay(), EndlessScore);
    GE_GameData::setEndlessLevelBestWave(mapInPlay(), WaveReached);
}

void GE_GameMap::recordResult() {
    if (wonLevel) GE_GameData::setMessagesShown(GE_GameData::currentLevelNum);
    // A campaign battle stores its rating and is done; what follows is for endless ones.
    if (!isEndless()) return GE_GameData::setCampaignLevelRecord(mapInPlay(), Rating);
    recordEndlessResult();
    // Submitted here at the end of the match, and not for each wave that keepEndlessWave stores.
    TRV_ScoresAndAchievements::ScoreSubmit(EndlessScore,
                                           LeaderboardManager::GetLeaderboardID(GE_GameData::currentLevelNum));
}

// Nobody dies or is mourned any more.
void GE_GameMap::endMatch() {
    for (const Ref<GE_BaseUnit>& hero : GE_SubSys_UnitManager::instance()->getHeroes())
        if (hero && !hero->isDead()) hero->canDie = false;
    mournNobody();
    GE_Main& driver = *GE_Main::instance();
    // The match may end in fast forward or in the slow motion for a fallen hero, so both factors
    // go back to 1.
    driver.ffTimeScaleMultiplier = driver.engineTimeScaleMultiplier = 1.0f;
    BattleHud::instance().setEndMatch(wonLevel, Rating);
    wonLevel ? driver.missionPass() : driver.missionFail();
}

void GE_GameMap::reportAchievements() {
    const int number = GE_GameData::currentLevelNum;
    AchievementManager::AchievementLevelComplete(number);
    // Levels 0 and 1 count as completed but take no part in the achievements for the HQ and the
    // towers.
    if (number < 2) return;
    const GE_SubSys_UnitManager& units = *GE_SubSys_UnitManager::instance();
    if (units.getHQ()) AchievementManager::AchievementHQHealth(units.getHQ()->getHealthP());
    AchievementManager::AchievementTowerAchievements(!anyTowerBuilt, onlyRockets, noUpgrades);
    std::vector<towerArchType> standing;
    for (const Ref<GE_BaseUnit>& unit : units.getTowers())
        if (const GE_BaseTower* tower = unit ? unit->asTower() : nullptr) standing.push_back(tower->towerType);
    AchievementManager::AchievementSafetyFirst(standing);
}

// winnings

void GE_GameMap::CalculateWinnings(bool won, int ratingDifference, int rating) {
    GE_SubSys_MissionManager& mission = *GE_SubSys_MissionManager::instance();
    const int number = GE_GameData::currentLevelNum;
    const auto levelNumber = static_cast<float>(number);
    int wave = mission.currentWave();
    // Cleared first, because an endless battle lost in its first wave returns early and must pay
    // nothing. WaveReached and BuildMoneyRemaining are set before that return, since the score
    // needs them even then.
    GemsToGive = XpToGive = CoinsToGive = 0;
    WaveReached = wave + 1;
    BuildMoneyRemaining = _buildMoney;

    if (isEndless()) {
        if (wave <= 0) return;
        wave = std::min(wave, 99);
        // The inner value is cut to a whole number before it is multiplied. Level 10 at wave 10
        // gives 10 * 500 + 800 = 5800, before the extra tenth on Normal.
        XpToGive = wave * static_cast<int>(levelNumber * 0.1f * 350.0f + 150.0f) + 800;
        if (RVLocalStorage::getDifficulty() == Difficulty::Normal)
            XpToGive = static_cast<int>(static_cast<float>(XpToGive) * 1.1f);
        CoinsToGive = wave * static_cast<int>(levelNumber * 0.15f * 3900.0f + 2000.0f) + 2500;
        const int stages = wave >= 20 ? 3 : wave >= 13 ? 2 : wave >= 6 ? 1 : 0;
        // Whole divisions throughout. Wave 13 on level 10 gives 14 / 7 = 2, plus 2 stages * (11 /
        // 2 = 5), together 12 gems.
        GemsToGive = (wave + 1) / 7 + stages * ((number + 1) / 2);
        logInfo("GemsToGive: {}", GemsToGive);
        return;
    }

    const int waves = mission.totalWaves();
    // The wave may have run past the last one. It is pulled back in the manager as well, so that
    // the shares below do not exceed the whole.
    if (wave > waves) mission.setCurrentWave(wave = waves);
    // A mission that reports no waves divides by 1 and not by 0.
    const auto share = [&](int done, int of) { return static_cast<float>(done) / static_cast<float>(std::max(of, 1)); };

    const int fullXp = number * 100 + 800;
    // A defeat pays for the waves before the current one. On level 10 the whole is 1800, and wave
    // 5 of 10 gives 4 / 10 of it, 720.
    XpToGive = won ? fullXp : wave > 0 ? static_cast<int>(share(wave - 1, waves) * static_cast<float>(fullXp)) : 0;
    XpToGive += ratingDifference * (number * 25 + 250);
    for (const Ref<GE_BaseUnit>& unit : GE_SubSys_UnitManager::instance()->getHeroes()) {
        const GE_BaseHero* hero = unit ? unit->asHero() : nullptr;
        if (!hero || hero->isDead() || !hero->datafile) continue;
        // Each living hero with the skill multiplies what the one before him left, so two of them
        // compound. The extra for new stars is already included.
        if (const GE_HeroSkill* skill = hero->datafile->findSkill("fieldProfessor"))
            XpToGive = static_cast<int>(
                (1.0f + GE_GameConst::getSkillVal_fieldProfessorMultiplier(static_cast<float>(skill->skillRank))) *
                static_cast<float>(XpToGive));
    }

    const int fullCoins = number * 950 + 2400;
    logInfo("coinsBase: {}", fullCoins);
    // The divisor is one more than the number of waves, so that a defeat stays below the full sum
    // even in the last wave. Level 10 has 11900, and wave 5 of 10 pays 5 / 11 of it, 5409.
    CoinsToGive = won        ? fullCoins
                  : wave > 1 ? static_cast<int>(share(wave, waves + 1) * static_cast<float>(fullCoins))
                             : 0;
    CoinsToGive += ratingDifference * static_cast<int>((levelNumber * 750.0f + 1500.0f) * 0.75f);
    // Gems need three stars. Level 10 gives 11 / 3 = 3, while on levels 0 and 1 the division
    // leaves none.
    GemsToGive = rating == 3 ? (number + 1) / 3 : 0;
}

// for the achievements about towers

void GE_GameMap::TowerBuilt(towerArchType type) {
    const bool isRocket =
        type == towerArchType::rocket || type == towerArchType::needler || type == towerArchType::AABattery;
    // The first tower raises both flags, since without a tower neither feat has been shown. Later
    // towers do not raise them again, so one tower that is no rocket clears onlyRockets for the
    // rest of the battle.
    if (!anyTowerBuilt) noUpgrades = onlyRockets = true;
    if (!isRocket) onlyRockets = false;
    anyTowerBuilt = true;
}
