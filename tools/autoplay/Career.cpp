/*
 * Builds up a player's progress without fighting. For each earlier mission reachMission hires the
 * classes it asks for, books a win and goes shopping; spendAll then turns experience into skills
 * and what money is left into gear. All of it works on the game's shared team, progress and level
 * list, so the order counts: heroes must be in the team before a reward is handed out, and a
 * GE_GameMap must exist because it calculates the winnings.
 */
#include "Career.h"

#include <algorithm>
#include <array>
#include <map>

#include "battle/core/heroes/GE_BaseArmour.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/map/GE_GameMap.h"
#include "driver/GE_Main.h"
#include "frontend/levels/UI_Screen_MissionView.h"
#include "frontend/widgets/GearSample.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

void hire(ENUM_HeroClass kind) {
    const HeroRecord hero = HeroTeam::createNewHero(kind);
    Armoury::createDefaultWeaponForHero(*hero);
    Armoury::createDefaultArmourForHero(*hero);
    HeroTeam::addHeroToTeam(hero);
}

// Asks again after each hire, since one mission may lack several classes. The loop ends only
// because every hire changes the answer.
void hireForMission(int levelNumber) {
    for (;;) {
        const ENUM_HeroClass missing = UI_Screen_MissionView::classMissingFor(levelNumber);
        if (missing == ENUM_HeroClass::UNUSED) return;
        hire(missing);
    }
}

void collectReward(int levelNumber, int stars) {
    GE_GameMap& map = *GE_GameMap::instance();
    LevelList::currentLevelNum = levelNumber;
    // Must run before the lines below, which read XpToGive, CoinsToGive and GemsToGive from the
    // map.
    map.CalculateWinnings(true, stars, stars);
    // A negative number marks an empty slot. Each active hero gets the full experience, not a
    // share of it.
    for (const int number : HeroTeam::activeHeroSlots)
        if (number >= 0) HeroTeam::getHeroTeam().at(number)->giveXP(map.XpToGive);
    Progress::giveHeroCoins(map.CoinsToGive);
    Progress::giveGems(map.GemsToGive);
    Progress::setCampaignLevelRecord(LevelList::getCampaignLevels()[static_cast<size_t>(levelNumber)].prefabName,
                                     stars);
    Progress::setTechLevel(levelNumber + 1, false);
}

// What careful players let their squad learn: two abilities, and what makes a weapon better.
struct Course {
    ENUM_HeroClass heroClass;
    // The order matters: train offers points to the first skill first.
    std::array<std::string_view, 5> skills;
};
constexpr auto courses = std::to_array<Course>(
    {{ENUM_HeroClass::engineer, {"ultratower", "mgAdept", "impactAdept", "endurance", "shieldWave"}},
     {ENUM_HeroClass::assault, {"shockWave", "berserk", "energyAdept", "reloadAdept", "endurance"}},
     {ENUM_HeroClass::recon, {"satCannon", "impactAdept", "energyAdept", "reloadAdept", "endurance"}}});

// Others try all that their class can learn.
std::vector<std::string_view> skillsToLearn(ENUM_HeroClass heroClass, PlayerKind kind) {
    // A careful player whose class has no course falls through to the whole tree, column after
    // column.
    const auto course = std::ranges::find(courses, heroClass, &Course::heroClass);
    if (kind == PlayerKind::Careful && course != courses.end()) return {course->skills.begin(), course->skills.end()};
    std::vector<std::string_view> all;
    for (const auto& column : *Skills::getSkillTree(heroClass)) all.insert(all.end(), column.begin(), column.end());
    return all;
}

void train(GE_HeroDataFile& hero, PlayerKind kind) {
    constexpr int highestRank = 30;
    const std::vector<std::string_view> skills = skillsToLearn(hero.heroClass, kind);
    // Goes round by round: every skill gets rank 1 before any gets rank 2. With three points and
    // five skills at one point each, the first three get rank 1, and a later call goes on with the
    // fourth.
    for (int rank = 1; rank <= highestRank; ++rank)
        for (const std::string_view id : skills) {
            // Looked up anew in each round, because addSkillBySkillName changes the rank.
            const GE_HeroSkill* known = hero.findSkill(id);
            const auto skill = Skills::isActiveAbility(id) ? Skills::getActiveAbilityByName(id, true)
                                                           : Skills::getPassiveSkillByName(id, true);
            if (rank > skill->getMaxRank() || (known && known->skillRank >= rank)) continue;
            // Ends the training altogether instead of trying a cheaper skill, so the points are
            // saved for this one.
            if (hero.getNumUnspentSkillPoints() < skill->getSkillCost()) return;
            hero.addSkillBySkillName(id, 1);
        }
}

Price priceOf(const std::string& piece) {
    // Kept for the whole run of the program, which is right only while the price of a piece stays
    // the same.
    static std::map<std::string, Price> known;  // he looks at the same shelves after each mission
    const auto found = known.find(piece);
    if (found != known.end()) return found->second;
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    const auto ask = [](const auto* gear) { return Price{gear->calculateCoinCost(), gear->calculateGemCost()}; };
    // The sample is a temporary that lives until the end of this statement, long enough for ask to
    // read its gear.
    return known[piece] = assets.checkWeaponExists(piece)
                              ? ask(GearSample<GE_BaseWeapon>(assets.getHeroWeaponByName(piece)).gear())
                              : ask(GearSample<GE_BaseArmour>(assets.getHeroArmourByName(piece)).gear());
}

struct Slot {
    GE_HeroDataFile* hero;
    bool isSuit;

    // Asks for the hero's present piece on each call, so the answer changes once he has bought
    // another.
    Price worth() const { return priceOf(isSuit ? hero->getArmourPrefabName() : hero->getWeaponPrefabName()); }
};

// The best that he can pay. He would rather save than buy what costs hardly more than what he has.
bool improve(const Slot& slot) {
    constexpr double leastStep = 1.6;
    const HeroClass& own = *heroClassOf(slot.hero->heroClass);
    const std::vector<std::string>& shelf =
        slot.isSuit ? GearLists::GetArmourList(own.armour) : GearLists::GetWeaponList(own.weapon);
    // A piece worth 1000 coins is replaced only by one that costs 1600 or more. If the present one
    // costs nothing, the floor of 1 still keeps free pieces out.
    const double least = std::max(1.0, leastStep * slot.worth().coins);
    // From the highest tier down, so the first that he can pay is taken. Tiers count from 1 and
    // the shelf from 0, hence the minus one.
    for (int tier = static_cast<int>(shelf.size()); tier > GearLists::defaultGearIndex; --tier) {
        const Price price = priceOf(shelf[static_cast<size_t>(tier) - 1]);
        if (price.coins < least || !Progress::canPay(price)) continue;
        return slot.isSuit ? Armoury::buy(*slot.hero, *Armoury::createHeroArmour(tier, own.armour), price)
                           : Armoury::buy(*slot.hero, *Armoury::createHeroWeapon(tier, own.weapon), price);
    }
    return false;
}

// Those who fight take turns: whoever has the cheapest piece gets a better one first.
void goShopping() {
    std::vector<Slot> slots;
    for (const int number : HeroTeam::activeHeroSlots)
        if (number >= 0)
            for (const bool isSuit : {false, true}) slots.push_back({HeroTeam::getHeroTeam().at(number).get(), isSuit});
    do {
        // Sorted again after each purchase, because that changes who has the cheapest piece.
        // any_of stops at the first slot that could be improved; when none can, the shopping is
        // over.
        std::ranges::stable_sort(slots, {}, [](const Slot& slot) { return slot.worth().coins; });
    } while (std::ranges::any_of(slots, improve));
}

}  // namespace

void reachMission(int levelNumber, PlayerKind kind, const Omissions& without) {
    const int stars = kind == PlayerKind::Careful ? 3 : 2;
    for (int earlier = 0; earlier < levelNumber; ++earlier) {
        hireForMission(earlier);
        collectReward(earlier, stars);
        if (!without.gear) goShopping();
    }
    hireForMission(levelNumber);
    // The loop has left the number of the mission before this one, or has not run at all for
    // mission 0.
    LevelList::currentLevelNum = levelNumber;
    spendAll(kind, without);
}

void spendAll(PlayerKind kind, const Omissions& without) {
    // The whole team trains, while goShopping serves only the heroes in active slots.
    for (const auto& [number, hero] : HeroTeam::getHeroTeam())
        if (!without.skills) train(*hero, kind);
    if (!without.gear) goShopping();
}
