#include "frontend/GameStart.h"

#include "audio/AudioClasses.h"
#include "battle/BattleClasses.h"
#include "battle/core/heroes/GE_BaseArmour.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "combat/skills/ActiveAbilities.h"
#include "combat/skills/PassiveSkills.h"
#include "driver/CVPlusHelper.h"
#include "driver/CmpTestingCloud.h"
#include "driver/GE_Main.h"
#include "engine/scene/Classes.h"
#include "framework/FrameworkClasses.h"
#include "framework/screens/GameHooks.h"
#include "frontend/console/DebugConsole.h"
#include "frontend/console/UI_Screen_DevMenu.h"
#include "frontend/encyclopedia/UI_Screen_Credits.h"
#include "frontend/encyclopedia/UI_Screen_Encyclopedia.h"
#include "frontend/levels/UIO_WorldMap.h"
#include "frontend/levels/UI_Screen_LevelSelect.h"
#include "frontend/levels/UI_Screen_LoadingInterstitial.h"
#include "frontend/levels/UI_Screen_MissionView.h"
#include "frontend/levels/UI_Screen_NewTeamMember.h"
#include "frontend/levels/UI_Screen_StoryIntro.h"
#include "frontend/start/UI_Screen_Difficulty.h"
#include "frontend/start/UI_Screen_MainMenu.h"
#include "frontend/start/UI_Screen_PreGameLoading.h"
#include "frontend/start/UI_Screen_SaveSlot.h"
#include "frontend/team/UI_Screen_ManageTeam.h"
#include "frontend/widgets/GearSample.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/GameDataClasses.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/GameDataHooks.h"
#include "hud/HudClasses.h"
#include "hud/screen/UI_Screen_Gameplay.h"
#include "platform/StoreServices.h"
#include "platform/TRV_ScoresAndAchievements.h"

namespace {

template <class Screen>
RVUIScreenBase* addScreen(RVCoreSystem& root, std::string_view key) {
    return root.addUIScreen<Screen>(key);
}

const std::vector<ScreenEntry> screens = {
    {"preGameLoading", addScreen<UI_Screen_PreGameLoading>},
    {"mainMenu", addScreen<UI_Screen_MainMenu>},
    {"saveSlot", addScreen<UI_Screen_SaveSlot>},
    {"difficulty", addScreen<UI_Screen_Difficulty>},
    {"newTeamMember", addScreen<UI_Screen_NewTeamMember>},
    {"loading", addScreen<UI_Screen_LoadingInterstitial>},
    {"storyIntro", addScreen<UI_Screen_StoryIntro>},
    {"manageTeam", addScreen<UI_Screen_ManageTeam>},
    {"levelSelect", addScreen<UI_Screen_LevelSelect>},
    {"missionView", addScreen<UI_Screen_MissionView>},
    {"credits", addScreen<UI_Screen_Credits>},
    {"gameplay", addScreen<UI_Screen_Gameplay>},
    {"devMenu", addScreen<UI_Screen_DevMenu>},
    {"encyclopedia", addScreen<UI_Screen_Encyclopedia>},
};

// As the shop writes it; none for what the catalogue lacks.
std::optional<std::string> titleOfGear(std::string_view prefabName) {
    const BruntkeepAssets* assets = BruntkeepAssets::instance();
    if (!assets) return std::nullopt;
    if (assets->checkWeaponExists(prefabName)) {
        const GearSample<GE_BaseWeapon> weapon(assets->getHeroWeaponByName(prefabName));
        if (weapon.gear()) return weapon.gear()->weaponName;
    }
    if (assets->checkArmourExists(prefabName)) {
        const GearSample<GE_BaseArmour> armour(assets->getHeroArmourByName(prefabName));
        if (armour.gear()) return armour.gear()->armourName;
    }
    return std::nullopt;
}

}  // namespace

void connectGame() {
    registerAudioClasses();
    registerFrameworkClasses();
    registerGameDataClasses();
    registerBattleClasses();
    registerHudClasses();
    Classes::add<GE_Main>("GE_Main");
    Classes::add<CVPlusHelper>("CVPlusHelper");
    Classes::add<CmpTestingCloud>("CmpTestingCloud");
    Classes::add<UIO_WorldMap>("UIO_WorldMap");
    Classes::add<UIO_WorldMapLevelMarker>("UIO_WorldMapLevelMarker");
    Classes::add<DebugConsole>("DebugConsole");

    GameHooks& hooks = gameHooks();
    hooks.isLoaded = [] { return GE_Main::instance() && GE_Main::instance()->loadFinished; };
    hooks.isOverlayActive = CVPlusHelper::IsCVPOverlayActive;
    hooks.resumeGame = [] { GE_Main::instance()->resumeGame(); };
    hooks.positiveSound = [] { return BruntkeepAssets::sfx().sfx_uiPositive; };
    hooks.negativeSound = [] { return BruntkeepAssets::sfx().sfx_uiNegative; };
    hooks.logEvent = [](std::string_view name) { Analytics::LogEvent(name); };
    hooks.screens = screens;

    GE_GameData::setSkillMaker([](std::string_view id) {
        std::unique_ptr<GE_HeroSkill> ability = makeActiveAbility(id);
        return ability ? std::move(ability) : makePassiveSkill(id);
    });
    gameDataHooks().gearTitle = titleOfGear;
    gameDataHooks().unlockAchievement = TRV_ScoresAndAchievements::AchievementUnlock;
    gameDataHooks().showAchievements = TRV_ScoresAndAchievements::AchievementsShowAll;
}
