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

template <class Gear>
int priceOf(const Template* prefab) {
    if (!prefab) return 0;
    SceneObject& shown = prefab->copy();
    const auto* gear = shown.get<Gear>();
    const int price = gear ? gear->calculateCoinCost() : 0;
    shown.destroy();
    return price;
}

// The dearest that he can pay, if it is dearer than what every hired hero has. Tiers count from 1; 0 is none.
struct Choice {
    int tier = 0;
    Price price;
};
Choice choose(const std::vector<std::string>& shelf, const auto& priceOfName) {
    Choice best{.price = {.coins = priceOfName(shelf[GearLists::defaultGearIndex])}};
    for (size_t place = 0; place < shelf.size(); ++place) {
        const Price price{.coins = priceOfName(shelf[place])};
        if (price.coins > best.price.coins && Progress::canPay(price)) best = {static_cast<int>(place) + 1, price};
    }
    return best;
}

void equip(GE_HeroDataFile& hero) {
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    const HeroClass& own = *heroClassOf(hero.heroClass);
    const Choice weapon = choose(GearLists::GetWeaponList(own.weapon), [&](const std::string& name) {
        return priceOf<GE_BaseWeapon>(assets.getHeroWeaponByName(name));
    });
    if (weapon.tier > 0) Armoury::buy(hero, *Armoury::createHeroWeapon(weapon.tier, own.weapon), weapon.price);
    const Choice suit = choose(GearLists::GetArmourList(own.armour), [&](const std::string& name) {
        return priceOf<GE_BaseArmour>(assets.getHeroArmourByName(name));
    });
    if (suit.tier > 0) Armoury::buy(hero, *Armoury::createHeroArmour(suit.tier, own.armour), suit.price);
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
