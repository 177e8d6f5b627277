// What developers can ask the game for.
#include <algorithm>
#include <fmt/format.h>
#include <set>

#include "battle/core/managers/GE_SubSys_MissionManager.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "battle/map/GE_GameMap.h"
#include "driver/GE_Main.h"
#include "engine/log/Log.h"
#include "engine/scene/Scene.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/storage/RVLocalStorage.h"
#include "framework/tools/RVTools.h"
#include "frontend/console/Cheats.h"
#include "frontend/console/DebugConsole.h"
#include "frontend/encyclopedia/Encyclopedia.h"
#include "frontend/levels/UI_Screen_LevelSelect.h"
#include "frontend/team/UI_Screen_ManageTeam.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/player/AchievementManager.h"
#include "gamedata/player/CloudCopy.h"

namespace {

using Arguments = DebugConsole::Arguments;

// A missing argument and one that isn't a number both give 0. Commands that should do nothing
// without an argument therefore check for an empty list themselves.
int numberIn(Arguments words) { return words.empty() ? 0 : parseInt(words.front()).value_or(0); }

// Names have up to three words.
std::string nameIn(Arguments words) {
    std::string name;
    // first() must not be asked for more words than there are, hence the smaller of the two
    // counts. Of "a b c d" the name is "a b c"; the fourth word is ignored.
    for (const std::string& word : words.first(std::min<size_t>(words.size(), 3)))
        name += (name.empty() ? "" : " ") + word;
    return name;
}

// Both names are compared in capitals, because the console's keys type small letters only. If two
// heroes share a name, the first one in the team's order is taken. Without a match the result is
// null, which with() turns into doing nothing.
HeroRecord heroIn(Arguments words) {
    const std::string name = RVTools::ToUpper(nameIn(words));
    for (const auto& [number, hero] : GE_GameData::getHeroTeam())
        if (RVTools::ToUpper(hero->heroName()) == name) return hero;
    return nullptr;
}

bool isOpen(std::string_view screen) {
    const RVUIScreenBase* current = UI_MenuSystem::instance()->getCurrentScreen();
    return current && current->screenKey == screen;
}

// Leaves the player where he is if another screen is open.
void openAgain(std::string_view screen) {
    if (isOpen(screen)) UI_MenuSystem::instance()->openUIScreen(screen);
}

// A pause is looked for first, so the same command ends it. Without a pause it starts one only
// during a mission, and elsewhere does nothing.
void switchPause() {
    GE_Main& driver = *GE_Main::instance();
    if (driver.isPaused())
        driver.resumeGame();
    else if (driver.missionRunning())
        driver.pauseGame();
}

// Without a chosen save slot nothing is changed and the reason is returned as the answer.
// Otherwise every campaign level gets a record of 1, and unlockOverride is set besides.
std::string passAllLevels() {
    if (RVLocalStorage::getCurrentSaveSlot() == RVLocalStorage::noSlot) return "can't unlock levels - no save slot set";
    for (const GE_LevelInfo& level : LevelList::getCampaignLevels())
        Progress::setCampaignLevelRecord(level.prefabName, 1);
    RVLocalStorage::setInt("unlockOverride", 1);
    return "";
}

void logMemory() {
    // Indexed with the value that FindLocalType() returns, so the order here must match that of
    // its enum.
    constexpr std::string_view kinds[] = {"Int", "String", "Float", "Bool", "Unknown"};
    logInfo("Read out memory key pairs");
    const std::vector<std::string> keys = CloudCopy::GetAllKeys();
    std::string text;
    // The set sorts the keys and drops repeated ones, so each is listed once.
    for (const std::string& key : std::set<std::string>(keys.begin(), keys.end()))
        text += fmt::format("{}\t\t{}\n", kinds[static_cast<size_t>(RVLocalStorage::FindLocalType(key))], key);
    logInfo("{}", text);
}

// Gathers everything in sets before logging, so that shared things count once: ten renderers with
// one material add one material and one shader. Renderers without a material are passed over, and
// a material without a texture still counts with its shader.
void logRenderInfo() {
    std::set<const Material*> materials;
    std::set<const Texture*> textures;
    std::set<std::string> shaders;
    for (const MeshRenderer* renderer : Scene::findAll<MeshRenderer>()) {
        const Material* material = renderer->material.get();
        if (!material) continue;
        materials.insert(material);
        shaders.insert(material->shaderName());
        if (const auto texture = material->texture()) textures.insert(texture.get());
    }
    constexpr std::string_view line = "----------------------";
    logInfo("{0} RENDER INFO {0}", line);
    logInfo("num materials in use: {}", materials.size());
    logInfo("num textures in use: {}", textures.size());
    logInfo("num shaders in use: {}", shaders.size());
    logInfo("{}", line);
    for (const Material* material : materials) logInfo("using material: {}", material->name());
    logInfo("{}", line);
    for (const Texture* texture : textures)
        logInfo("using {}: t.width: {} t.height: {}",
                texture->name().empty() ? "unnamed texture (?)" : "texture: " + texture->name(), texture->width(),
                texture->height());
    logInfo("{}", line);
    for (const std::string& shader : shaders) logInfo("using shader: {}", shader);
    logInfo("{}", line);
}

// For commands that concern something that is only there at times.
template <class Thing, class Act>
void with(Thing* thing, Act act) {
    // Managers, map and screens may be absent when a command is typed; it then silently does
    // nothing. The action runs before with() returns, so its lambda may capture local variables by
    // reference.
    if (thing) act(*thing);
}

// Most commands have no answer.
struct Adder {
    // Needed only while commands are being registered. The stored handlers copy the action and
    // don't refer to the Adder, which may therefore be a local variable.
    DebugConsole& console;

    template <class Act>
    void operator()(std::string_view word, Act act) const {
        // The empty answer satisfies the Handler type, and DebugConsole::say() leaves it out of
        // the history, so only the echoed command appears.
        console.registerCommand(word, [act](Arguments words) {
            act(words);
            return "";
        });
    }
};

void addBattleCommands(DebugConsole& console) {
    using Mission = GE_SubSys_MissionManager;
    using Units = GE_SubSys_UnitManager;
    const Adder add{console};
    add("s", [](Arguments) { with(Mission::instance(), [](Mission& mission) { mission.waveSkip(); }); });
    add("heapscash",
        [](Arguments) { with(GE_GameMap::instance(), [](GE_GameMap& map) { map.giveBuildMoney(100000); }); });
    add("ts", [](Arguments words) {
        if (words.empty()) return;
        // "ts 0.5" sets the multiplier to 0.5. Text that isn't a number leaves it alone, unlike
        // numberIn(), which would make it 0 here.
        if (const auto factor = parseFloat(words.front())) GE_Main::instance()->debugTimeScaleMultiplier = *factor;
    });
    add("p", [](Arguments) { switchPause(); });
    add("killenemies", [](Arguments) { with(Units::instance(), [](Units& units) { units.killEnemies(); }); });
    add("kill",
        [](Arguments words) { with(Units::instance(), [&](Units& units) { units.killUnitByName(nameIn(words)); }); });
    add("hellabadass", [](Arguments) { with(Units::instance(), [](Units& units) { units.hellabaddass(); }); });
    add("loselevel", [](Arguments) {
        // Nested because the headquarters can be missing even when there is a unit manager.
        with(Units::instance(), [](Units& units) {
            with(units.getHQ(),
                 [](GE_BaseUnit& hq) { hq.dealDamage(999999.0f, GE_GameConst::dmgType::fire, nullptr); });
        });
    });
    add("bighead", [](Arguments) { with(GE_GameMap::instance(), [](GE_GameMap& map) { map.BigHeadMode(); }); });
}

void addTeamCommands(DebugConsole& console) {
    using Team = UI_Screen_ManageTeam;
    const Adder add{console};
    add("trainall", [](Arguments) { with(Team::instance(), [](Team& screen) { screen.trainAllSkills(); }); });
    add("resethero", [](Arguments) { with(Team::instance(), [](Team& screen) { screen.resetHero(); }); });
    add("givexp", [](Arguments words) {
        // "givexp" alone does nothing, while "givexp abc" passes on 0. The experience goes through
        // the team screen, so that screen has to exist.
        if (!words.empty()) with(Team::instance(), [&](Team& screen) { screen.giveXP(numberIn(words), true); });
    });
    // This one keeps the present heroes and adds the missing classes; superteam below throws away
    // team and gear first.
    add("allteam", [](Arguments) { Cheats::completeTeam(); });
    add("superteam", [](Arguments) { Cheats::hireBestTeam(); });
    add("ultrateam", [](Arguments) {});
    // Logs the two inventories as they are in storage, so a change that has not been saved yet
    // doesn't show.
    add("okteam", [](Arguments) {
        for (const std::string_view key : {"wpnInventory", "armourInventory"})
            logInfo("{}", RVLocalStorage::getString(key));
    });
    add("killhero", [](Arguments words) {
        // The record returned by heroIn() is a temporary that lives until the whole statement
        // ends, so the pointer taken from it holds while the lambda runs. The team is stored
        // inside, and thus only if a hero was found.
        with(heroIn(words).get(), [](GE_HeroDataFile& hero) {
            hero.KillHero(false);
            GE_GameData::dataSave_heroTeam();
        });
    });
    add("revivehero",
        [](Arguments words) { with(heroIn(words).get(), [](GE_HeroDataFile& hero) { hero.ReviveHero(); }); });
}

void addProgressCommands(DebugConsole& console) {
    using Levels = UI_Screen_LevelSelect;
    const Adder add{console};
    add("techlevel", [](Arguments words) {
        if (!words.empty()) GE_GameData::setTechLevel(numberIn(words), false);
    });
    add("givecoins", [](Arguments words) {
        if (!words.empty()) GE_GameData::giveHeroCoins(numberIn(words));
    });
    add("givegems", [](Arguments words) {
        if (!words.empty()) GE_GameData::giveGems(numberIn(words));
    });
    add("unlocktemp", [](Arguments) {
        // Goes by the current screen's key before using the instance, so the command has no effect
        // from any other screen.
        if (isOpen("levelSelect")) Levels::instance()->unlockLevels();
    });
    // These two are registered directly because they have an answer to show, which Adder would
    // discard.
    console.registerCommand("passalllevels", [](Arguments) { return passAllLevels(); });
    console.registerCommand("unlocklevels",
                            [](Arguments) { return GE_Main::instance()->handConsoleCommand_unlocklevels(); });
    // Takes a pointer to a member function, so that the four news commands share one check for the
    // open screen. The pointer is copied into the handler, since the parameter is gone once
    // registration ends.
    const auto addNews = [&](std::string_view word, void (Levels::*show)()) {
        add(word, [show](Arguments) {
            if (isOpen("levelSelect")) (Levels::instance()->*show)();
        });
    };
    addNews("rb", &Levels::RandomBulletinMessage);
    addNews("rn", &Levels::RandomBulletinNews);
    addNews("rp", &Levels::RandomBulletinPropaganda);
    addNews("rd", &Levels::RandomDeadHeroBuletin);
    // The reset works from any screen. Level selection is opened again afterwards only if it is
    // showing, so that it starts from the cleared notices.
    const auto addReset = [&](std::string_view word, void (*reset)()) {
        add(word, [reset](Arguments) {
            reset();
            openAgain("levelSelect");
        });
    };
    addReset("resetweaponnotice", &Progress::resetWeaponsNotified);
    addReset("resetarmournotice", &Progress::resetArmoursNotified);
    addReset("resetskillnotice", &Progress::resetSkillsNotified);
    add("resetfreerevives", [](Arguments) { Progress::resetFreeRevivesUsed(); });
    add("resetachievements", [](Arguments) { AchievementManager::ResetAll(); });
    // Sets a flag in memory only; this command stores nothing.
    add("unlockencyclopedia", [](Arguments) { Encyclopedia::unlockEverything = true; });
}

void addProgramCommands(DebugConsole& console) {
    const Adder add{console};
    add("memorydelete", [](Arguments) { RVLocalStorage::deleteAll(); });
    add("memorydumb", [](Arguments) { logMemory(); });
    add("renderinfo", [](Arguments) { logRenderInfo(); });
    // They would damage what is stored.
    for (const std::string_view word : {"memoryjunk", "memoryfuzzy"})
        add(word, [word](Arguments) { logInfo("{} is not available", word); });
}

}  // namespace

// The order of the groups matters only if two use the same word, as registerCommand() keeps the
// first. The window lists commands alphabetically in any case, because they are kept in a map.
void registerGameCommands(DebugConsole& console) {
    addBattleCommands(console);
    addTeamCommands(console);
    addProgressCommands(console);
    addProgramCommands(console);
}
