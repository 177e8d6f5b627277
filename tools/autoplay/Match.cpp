/*
 * Runs whole battles with a Player in place of a person. play starts an engine and the game, lets
 * reachMission fill the save slot, and fights until a win or until the tries are used up; fight
 * runs the frames, lets the player think at intervals and reads the figures at the end. The game
 * must have loaded before the career is built, since that uses its objects. playableMissions needs
 * none of this and only reads the list of levels.
 */
#include "Match.h"

#include <algorithm>
#include <array>
#include <ctime>
#include <map>
#include <stdexcept>

#include "Career.h"
#include "battle/core/managers/GE_SubSys_MissionManager.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "battle/map/GE_GameMap.h"
#include "driver/GE_Main.h"
#include "engine/frame/Engine.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_MenuSystem.h"
#include "frontend/GameStart.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

constexpr int framesASecond = 60;
constexpr int mostMinutes = 15;  // of one wave; none lasts so long unless it hangs

void startGame(Engine& engine) {
    connectGame();
    Scene::load(1);
    while (!GE_Main::instance() || !GE_Main::instance()->loadFinished) engine.runFrame();
    UI_MenuSystem::instance()->getCurrentScreen()->closeScreen();
    UI_MenuSystem::instance()->object().setActive(false);  // battles run without a screen over them
    GE_GameData::chooseSlot(0);
}

// Whoever has earned three stars in each mission so far may play it as soon as he has won so many.
int missionsBeforeEndless(int number) {
    // Thirty stars to unlock mean ten missions won.
    return LevelList::getEndlessLevels()[static_cast<size_t>(number)].starsToUnlock / 3;
}

bool hasMap(const std::string& map) {
    return std::ranges::any_of(std::array{"Levels/steamCrust/", "Levels/horror/"},
                               [&](const char* world) { return Template::exists(world + map); });
}

double processorSeconds() { return static_cast<double>(std::clock()) / CLOCKS_PER_SEC; }

MatchResult fight(Engine& engine, const MatchOrder& order) {
    GE_Main& driver = *GE_Main::instance();
    driver.startNewGame(
        {.map = order.map, .type = order.isEndless ? "endless" : "normal", .levelNumber = order.levelNumber});

    // Made anew for each fight, so no wish or plan of a lost one carries over.
    const auto player = Player::make(order.player, order.without);
    const double before = processorSeconds();
    const GE_SubSys_MissionManager& mission = *GE_SubSys_MissionManager::instance();
    int frames = 0, wave = 0, waveBegan = 0;
    // The limit holds for each wave, not for the battle: 15 * 60 * 60 = 54000 frames since the
    // wave last changed.
    while (driver.missionRunning() && frames - waveBegan < mostMinutes * 60 * framesASecond) {
        // Frame 0 counts too, so he thinks before the first frame runs.
        if (frames % Player::framesBetweenThoughts == 0) player->think();
        engine.runFrame();
        ++frames;
        if (wave == mission.currentWave()) continue;
        wave = mission.currentWave();
        waveBegan = frames;
    }
    // Still running here means that the limit was reached. The match then counts as not won, and
    // play puts this message among the errors.
    if (driver.missionRunning()) logError("wave {} of {} never ends", wave + 1, order.map);

    const GE_GameMap& map = *GE_GameMap::instance();
    const GE_RevuRizaHQ* hq = GE_SubSys_UnitManager::instance()->getHQ();
    MatchResult result;
    result.won = driver.currentState == GE_Main::gameState::mission_pass;
    result.stars = map.Rating;
    result.hqHealth = hq ? std::max(hq->getHealthP(), 0.0f) : 0.0f;
    result.wave = mission.currentWave() + 1;
    result.gameSeconds = static_cast<float>(frames) / framesASecond;
    // Includes the player's thinking but not the start of the game, which came before the first
    // reading of the clock. The maximum avoids a division by zero.
    result.frameMilliseconds = 1000.0 * (processorSeconds() - before) / std::max(frames, 1);
    return result;
}

}  // namespace

std::vector<MatchOrder> playableMissions() {
    Resources::setFolder(CONTENT_DIR);
    const std::optional<XmlElement> levels = Resources::xml("data/levels");
    if (!levels) throw std::runtime_error("no list of levels");
    std::vector<MatchOrder> missions;
    std::map<std::string, int> places;  // by kind of mission
    for (const XmlElement& level : levels->children) {
        const std::string map(level.attribute("map", ""));
        // Counted even if the map doesn't exist, so that the number stays the place in the full
        // list. If the second of three is lacking, the others get 0 and 2.
        const int place = places[level.name]++;
        if (hasMap(map)) missions.push_back({.map = map, .isEndless = level.name == "endless", .levelNumber = place});
    }
    return missions;
}

MatchResult play(const MatchOrder& order) {
    // Comes before the engine so that it also catches errors from the engine's start.
    const LogCapture log;
    Engine engine({.seed = order.seed, .contentFolder = CONTENT_DIR, .recording = order.recording, .fixedStep = true});
    startGame(engine);
    GE_Main& driver = *GE_Main::instance();
    reachMission(order.isEndless ? missionsBeforeEndless(order.levelNumber) : order.levelNumber, order.player,
                 order.without);
    driver.endlessMode = order.isEndless;
    BruntkeepAssets::LoadMissionTextures();
    // Seeded again, so that whatever was drawn while starting up doesn't shift the chances of the
    // first fight. Later tries go on without a new seed here.
    Random::seed(order.seed);
    int tries = 1;
    MatchResult result = fight(engine, order);
    // With mostTries 3, two defeats and then a win give tries 3. Each new fight replaces the
    // figures, which is why tries and errors are filled in after the loop.
    for (; !result.won && tries < order.mostTries; ++tries) {
        spendAll(order.player, order.without);
        result = fight(engine, order);
    }
    result.tries = tries;
    for (const std::string& error : log.texts(LogLevel::Error)) result.errors += error + "\n";
    return result;
}
