// What is new for the player's heroes: the best weapon that each can now afford, then skill points to spend. The player
// hears of each thing once, in one notice after another.
#include <ranges>

#include "battle/core/heroes/GE_BaseArmour.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "framework/screens/UI_MenuSystem.h"
#include "frontend/base/TeamErrand.h"
#include "frontend/levels/UI_Screen_LevelSelect.h"
#include "frontend/widgets/GearSample.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

bool canAfford(const auto& gear) { return Progress::canPay({gear.calculateCoinCost(), gear.calculateGemCost()}); }

// A class without a record has no hero to tell, and a dead one gets no news. Whoever has passed
// this check may dereference the record, as CheckSkillUnlocks() does.
bool canHaveNews(ENUM_HeroClass heroClass) {
    const HeroRecord hero = HeroTeam::getHerobyClass(heroClass);
    return hero && !hero->IsDead();
}

// Scientists carry what saboteurs throw away, and need no advice.
auto classesWithNotices() {
    // The view is lazy: a class is tested when a loop reaches it, not when the view is made.
    return heroClasses() | std::views::filter([](const HeroClass& own) {
               return own.id != ENUM_HeroClass::scientist && canHaveNews(own.id);
           });
}

}  // namespace

// Walks each list from its far end and queues at most one weapon per hero. If he owns tier 2 and
// can't pay for tier 4, tier 3 is queued; if that is too dear as well, the walk stops at 2 with
// nothing.
void UI_Screen_LevelSelect::CheckWeaponUnlocks() {
    for (const HeroClass& own : classesWithNotices()) {
        const std::vector<std::string>& weapons = GearLists::GetWeaponList(own.id);
        // The test compares first and counts down afterwards. With five weapons and a default
        // index of 0, the tiers are 4, 3, 2 and 1, so the default weapon is never offered. An
        // empty list fails the first test, and the wrapped tier is not used.
        for (size_t tier = weapons.size(); tier-- > GearLists::defaultGearIndex + 1;) {
            if (weapons[tier].empty()) continue;
            if (Armoury::getWeaponByPrefabName(weapons[tier])) break;  // the rest is worse than what he has
            const GearSample<GE_BaseWeapon> sample(BruntkeepAssets::instance()->getHeroWeaponByName(weapons[tier]));
            const GE_BaseWeapon* weapon = sample.gear();
            // Nobody wants to hear of what is worse than the last news.
            if (!weapon || weapon->exclusiveWeapon || Progress::getWeaponNotified(weapon->weaponName)) break;
            // Too dear is no reason to stop, for a lower tier may still be within reach.
            if (!canAfford(*weapon)) continue;
            notices.push_back({.heroClass = own.id, .gear = weapons[tier]});
            break;
        }
    }
}

void UI_Screen_LevelSelect::CheckSkillUnlocks() {
    for (const HeroClass& own : classesWithNotices())
        if (!Progress::getSkillNotified(own.id) && HeroTeam::getHerobyClass(own.id)->getNumUnspentSkillPoints() > 0)
            notices.push_back({.heroClass = own.id});
}

// Queues each affordable armour that hasn't been announced, not just one, so a hero can get
// several notices. Scientists are included here, because the loop runs over heroClasses() and not
// over classesWithNotices().
void UI_Screen_LevelSelect::CheckArmourUnlocks() {
    for (const HeroClass& own : heroClasses()) {
        if (!canHaveNews(own.id)) continue;
        // The first entry is left out; drop(1) does no harm to an empty list.
        for (const std::string& name : GearLists::GetArmourList(own.id) | std::views::drop(1)) {
            if (name.empty()) continue;
            const GearSample<GE_BaseArmour> sample(BruntkeepAssets::instance()->getHeroArmourByName(name));
            const GE_BaseArmour* armour = sample.gear();
            if (armour && !Progress::getArmourNotified(armour->armourName) && canAfford(*armour))
                notices.push_back({.heroClass = own.id, .gear = name, .isArmour = true});
        }
    }
}

// This is also the close answer of each popup, so closing one notice brings up the next until the
// queue is empty.
void UI_Screen_LevelSelect::showNextNotice() {
    closeUnlockPopup();
    if (notices.empty()) return;
    // A copy, because pop_front() destroys the element that front() refers to.
    const Notice notice = notices.front();
    notices.pop_front();
    show(notice);
}

// News is marked as heard when it is shown, not when it is queued, so whatever still waits when
// the player goes elsewhere can be found again by a later check. An empty gear name stands for
// skill points.
void UI_Screen_LevelSelect::show(const Notice& notice) {
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    const HeroRecord hero = HeroTeam::getHerobyClass(notice.heroClass);
    // The answers are used after this call has ended, so they hold the notice by value. A
    // reference would point to a local variable of showNextNotice().
    const UIO_BaseUnlockCell::Answers answers{.view = [this, notice] { follow(notice); },
                                              .close = [this] { showNextNotice(); }};
    if (notice.gear.empty()) {
        Progress::setSkillNotified(notice.heroClass, true);
        createSkillUnlockPopup(hero, answers);
    } else if (notice.isArmour) {
        auto* armour = createTypedObjectFromPrefab<GE_BaseArmour>(*assets.getHeroArmourByName(notice.gear));
        Progress::setArmourNotified(armour->armourName, true);
        createArmourUnlockPopup(hero, *armour, answers);
    } else {
        auto* weapon = createTypedObjectFromPrefab<GE_BaseWeapon>(*assets.getHeroWeaponByName(notice.gear));
        Progress::setWeaponNotified(weapon->weaponName, true);
        createWeaponUnlockPopup(hero, *weapon, answers);
    }
}

// TeamErrand carries the class and the gear to the team screen, and is filled in before that
// screen opens. The second argument of openUIScreen() says which kind of news it is.
void UI_Screen_LevelSelect::follow(const Notice& notice) {
    TeamErrand::notificationClass = notice.heroClass;
    if (notice.gear.empty()) {
        UI_MenuSystem::instance()->openUIScreen("manageTeam", "skillNotification");
        return;
    }
    (notice.isArmour ? TeamErrand::notificationArmour : TeamErrand::notificationWeapon) = notice.gear;
    UI_MenuSystem::instance()->openUIScreen("manageTeam",
                                            notice.isArmour ? "armourNotification" : "weaponNotification");
}
