#include "Career.h"

#include "battle/core/heroes/GE_BaseArmour.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/map/GE_GameMap.h"
#include "driver/GE_Main.h"
#include "frontend/levels/UI_Screen_MissionView.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

void hire(ENUM_HeroClass kind) {
    const HeroRecord hero = HeroTeam::createNewHero(kind);
    Armoury::createDefaultWeaponForHero(*hero);
    Armoury::createDefaultArmourForHero(*hero);
    HeroTeam::addHeroToTeam(hero);
}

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
    map.CalculateWinnings(true, stars, stars);
    for (const int number : HeroTeam::activeHeroSlots)
        if (number >= 0) HeroTeam::getHeroTeam().at(number)->giveXP(map.XpToGive);
    Progress::giveHeroCoins(map.CoinsToGive);
    Progress::giveGems(map.GemsToGive);
    Progress::setCampaignLevelRecord(LevelList::getCampaignLevels()[static_cast<size_t>(levelNumber)].prefabName,
                                     stars);
    Progress::setTechLevel(levelNumber + 1, false);
}

// The ability that he has goes first, then he learns all that his class knows, evenly.
void train(GE_HeroDataFile& hero) {
    for (int rank = 1; rank <= 5; ++rank)
        for (const std::string_view skill : Skills::getAbilitiesListByClass(hero.heroClass)) {
            const GE_HeroSkill* known = hero.findSkill(skill);
            const auto fresh = known ? nullptr : Skills::getActiveAbilityByName(skill, false);
            const GE_HeroSkill* asked = known ? known : fresh.get();
            if (!asked || asked->skillRank >= rank || rank > asked->getMaxRank()) continue;
            if (hero.getNumUnspentSkillPoints() < asked->getSkillCost()) return;
            hero.addSkillBySkillName(skill, 1);
        }
}

int priceOf(const Template* prefab, auto* GearKind) {
    if (!prefab) return 0;
    using Gear = std::remove_pointer_t<decltype(GearKind)>;
    SceneObject& shown = prefab->copy();
    const auto* gear = shown.get<Gear>();
    const int price = gear ? gear->calculateCoinCost() : 0;
    shown.destroy();
    return price;
}

// The dearest that he can pay, if it is dearer than what he has. Returns its place in the list, or -1.
int choose(const std::vector<std::string>& shelf, const auto& priceOfName) {
    int best = -1, bestPrice = priceOfName(shelf[GearLists::defaultGearIndex]);
    for (int tier = 0; tier < std::ssize(shelf); ++tier) {
        const int price = priceOfName(shelf[static_cast<size_t>(tier)]);
        if (price <= bestPrice || price > Progress::getNumHeroCoins()) continue;
        best = tier;
        bestPrice = price;
    }
    if (best >= 0) Progress::spendHeroCoins(bestPrice);
    return best;
}

void equip(GE_HeroDataFile& hero) {
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    const HeroClass& own = *heroClassOf(hero.heroClass);
    const int weapon = choose(GearLists::GetWeaponList(own.weapon), [&](const std::string& name) {
        return priceOf(assets.getHeroWeaponByName(name), static_cast<GE_BaseWeapon*>(nullptr));
    });
    if (weapon >= 0)
        if (auto bought = Armoury::createHeroWeapon(weapon + 1, own.weapon)) {
            Armoury::addWeaponToInventory(*bought);
            hero.equippedWpnID = bought->uniqueID;
        }
    const int suit = choose(GearLists::GetArmourList(own.armour), [&](const std::string& name) {
        return priceOf(assets.getHeroArmourByName(name), static_cast<GE_BaseArmour*>(nullptr));
    });
    if (suit >= 0)
        if (auto bought = Armoury::createHeroArmour(suit + 1, own.armour)) {
            Armoury::addArmourToInventory(*bought);
            hero.equippedArmourID = bought->uniqueID;
        }
}

}  // namespace

void reachMission(int levelNumber, PlayerKind kind) {
    const int stars = kind == PlayerKind::Careful ? 3 : 2;
    for (int earlier = 0; earlier < levelNumber; ++earlier) {
        hireForMission(earlier);
        collectReward(earlier, stars);
    }
    hireForMission(levelNumber);
    LevelList::currentLevelNum = levelNumber;
    for (const auto& [number, hero] : HeroTeam::getHeroTeam()) {
        train(*hero);
        equip(*hero);
    }
}
