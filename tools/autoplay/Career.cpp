#include "Career.h"

#include <algorithm>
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

Price priceOf(const std::string& piece) {
    static std::map<std::string, Price> known;  // he looks at the same shelves after each mission
    const auto found = known.find(piece);
    if (found != known.end()) return found->second;
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    const auto ask = [](const auto* gear) { return Price{gear->calculateCoinCost(), gear->calculateGemCost()}; };
    return known[piece] = assets.checkWeaponExists(piece)
                              ? ask(GearSample<GE_BaseWeapon>(assets.getHeroWeaponByName(piece)).gear())
                              : ask(GearSample<GE_BaseArmour>(assets.getHeroArmourByName(piece)).gear());
}

struct Slot {
    GE_HeroDataFile* hero;
    bool isSuit;

    Price worth() const { return priceOf(isSuit ? hero->getArmourPrefabName() : hero->getWeaponPrefabName()); }
};

// The best that he can pay. He would rather save than buy what costs hardly more than what he has.
bool improve(const Slot& slot) {
    constexpr double leastStep = 1.6;
    const HeroClass& own = *heroClassOf(slot.hero->heroClass);
    const std::vector<std::string>& shelf =
        slot.isSuit ? GearLists::GetArmourList(own.armour) : GearLists::GetWeaponList(own.weapon);
    const double least = std::max(1.0, leastStep * slot.worth().coins);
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
        std::ranges::stable_sort(slots, {}, [](const Slot& slot) { return slot.worth().coins; });
    } while (std::ranges::any_of(slots, improve));
}

}  // namespace

void reachMission(int levelNumber, PlayerKind kind) {
    const int stars = kind == PlayerKind::Careful ? 3 : 2;
    for (int earlier = 0; earlier < levelNumber; ++earlier) {
        hireForMission(earlier);
        collectReward(earlier, stars);
        goShopping();
    }
    hireForMission(levelNumber);
    LevelList::currentLevelNum = levelNumber;
    for (const auto& [number, hero] : HeroTeam::getHeroTeam()) train(*hero);
    goShopping();  // for who has just joined
}
