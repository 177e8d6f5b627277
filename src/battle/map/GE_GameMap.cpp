// A battle from its level to its end, and the frame of the map.
#include "battle/map/GE_GameMap.h"

#include <algorithm>
#include <fmt/format.h>

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/managers/GE_SubSys_MissionManager.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/towers/GE_BaseTower.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "battle/field/BattleHud.h"
#include "driver/GE_Main.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Fields.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVDeviceData.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/LevelList.h"
#include "gamedata/levels/GE_LevelArrangement.h"
#include "platform/StoreServices.h"

namespace {

// What waits for its moment, such as a tower that still falls. What rests in a pool stays there.
void destructHidden(const SceneObject& parent) {
    // The children are collected first, because destroying one changes the list being walked. The
    // references also show when an earlier destruct took a later child along.
    std::vector<Ref<SceneObject>> children;
    for (SceneObject* child : parent.children()) children.emplace_back(*child);
    for (const Ref<SceneObject>& child : children) {
        // An object with an RVBaseObject is destructed unless it belongs to a pool; one without is
        // a mere holder, and its children are searched in turn.
        RVBaseObject* drawn = child ? child->get<RVBaseObject>() : nullptr;
        if (drawn && !drawn->isMemberOfObjectPool())
            drawn->destruct();
        else if (child && !drawn)
            destructHidden(*child);
    }
}

}  // namespace

void GE_GameMap::WorldLook::fields(Fields& f) {
    f("background", background);
    f("lightAngle", lightAngle);
    f("lightAmount", lightAmount);
}

// Sets the sun alone. The background belongs to the camera and is set apart, because clearMap
// wants this light with a black background.
void GE_GameMap::WorldLook::shine(Light& sun) const {
    sun.object().setEuler(lightAngle);
    sun.intensity = lightAmount;
}

void GE_GameMap::fields(Fields& f) {
    f("mapCamera", view);
    f("HUDOLCamera", overlayView);
    f("mapLight", sun);
    f("groundCollider", groundCollider);
    f("steamcrust", steamcrust);
    f("horror", horror);
    f("robo", robo);
}

void GE_GameMap::init() {
    current = this;
    BattleField::init();
    Physics::letPass({"enemySelection"}, LayerMask::all());  // fingers alone feel it
    // What is thrown goes off beside its victim, and must not bounce off before. At first it clears all but the ground.
    Physics::letPass({"projectiles"}, {"unitSelection"});
    // letPass names what is flown through, so the layers removed from the mask are those that
    // still stop the projectile.
    LayerMask allButTheFloor = LayerMask::all();
    allButTheFloor.remove({"groundPlane"});
    Physics::letPass({"projectileFreeClip"}, allButTheFloor);
    // A thousand pieces lie about: whoever walks through them must not wake them.
    LayerMask allButTheGround = LayerMask::all();
    // The pieces still come to rest on the ground and on solid things.
    allButTheGround.remove({"groundPlane", "solidColliders"});
    Physics::letPass({"nonRenderShrap", "shrap"}, allButTheGround);
    _currentCam = view;
    // Both start where the camera stands, so there is no way for it to cover before the first
    // input.
    place = goal = view->object().position();
    steamcrust.shine(*sun);  // in the menus, too
    addSubSystem("GE_SubSys_UnitManager");
    addSubSystem("GE_SubSys_FXManager");
    addSubSystem("GE_SubSys_MissionManager");
    fillFieldPools();
}

// loading

bool GE_GameMap::loadMapAndMission(std::string_view mapName, std::string_view missionPath) {
    // What the last battle left must go before the new level puts anything on the map. The result
    // is false if the level or the mission cannot be loaded.
    forgetLastBattle();
    if (!createLevel(mapName)) return false;
    if (!loadMission(missionPath)) {
        // The level is already there at this point, so it has to be taken down again. With level
        // back at null, onStep does nothing.
        clearMap();
        return false;
    }
    keepReady();
    setUpCamera();
    setUpWorld();
    readPlaces();
    readPaths();
    placeTowers();
    // The height is set to 0, and a level without the marker gets its HQ at the origin. The
    // position is read here because the marker is destroyed just below.
    hqPosition = level->hqPLacement ? level->hqPLacement->position() * Vec3(1.0f, 0.0f, 1.0f) : Vec3();
    // In the tutorial no HQ drops here and the mission begins at once; otherwise the mission waits
    // for beginMission.
    if (!inTutorial) dropHQ(false);
    if (level->hqPLacement) level->hqPLacement->destroy();
    if (inTutorial) GE_SubSys_MissionManager::instance()->beginMission();
    // Set directly and not through giveBuildMoney, so the heroes' bonus does not touch the
    // starting sum. loadMission has to come first, as the manager holds that sum.
    _buildMoney = GE_SubSys_MissionManager::instance()->startingCash;

    // Levels count from 0 inside the program and from 1 in the report, so level 0 is sent as
    // \"01\".
    Analytics::LogEvent("Game - Start", {{"mission number", fmt::format("{:02}", LevelList::currentLevelNum + 1)},
                                         {"mission name", mapName},
                                         {"endless", GE_Main::instance()->endlessMode ? "TRUE" : "FALSE"}});
    return true;
}

// Resets what one battle counts and remembers, and brings the driver's time factors back to 1,
// since the last battle may have ended paused or slowed.
void GE_GameMap::forgetLastBattle() {
    GE_Main& driver = *GE_Main::instance();
    driver.resumeGame();
    driver.baseTimeScale = driver.debugTimeScaleMultiplier = driver.engineTimeScaleMultiplier = 1.0f;

    GE_SubSys_UnitManager& units = *GE_SubSys_UnitManager::instance();
    units.clearPreppedAbility();
    units.reset();
    GE_SubSys_FXManager::instance()->reset();

    anyTowerBuilt = onlyRockets = noUpgrades = false;
    pannedX = pannedZ = 0.0f;
    bossIsHere = bossIsDown = false;
    pendingXP = WaveReached = 0;
    MissionDuration = 0.0f;
    heldBackDeployments.clear();
    focusStrength = {};
}

bool GE_GameMap::createLevel(std::string_view mapName) {
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    if (!assets.levelNameIsValidAndExists(mapName) || !assets.hasMap(mapName)) {
        logError("there is no map for the level '{}'", mapName);
        return false;
    }
    level = createTypedObjectFromPrefab<GE_LevelArrangement>(assets.getLevelByName(mapName));
    if (!level) {
        logError("the level '{}' has no GE_LevelArrangement", mapName);
        return false;
    }
    playLevelMusic();
    rangeDisplay = createObjectFromPrefab(assets.ui_rangeDisplay);
    // Hidden until showRange finds exactly one selected unit with a range.
    if (rangeDisplay) rangeDisplay->object().setActive(false);
    return true;
}

bool GE_GameMap::loadMission(std::string_view missionPath) {
    GE_SubSys_MissionManager& mission = *GE_SubSys_MissionManager::instance();
    mission.clearMissionData();
    const bool found =
        GE_Main::instance()->endlessMode ? mission.loadEndlessMission(missionPath) : mission.loadMission(missionPath);
    if (!found) logError("there is nothing to play in the mission '{}'", missionPath);
    return found;
}

// What nobody shows is forgotten, and to build its model again takes as long as several frames. So one of each thing
// that a battle can bring waits out of sight until it ends.
void GE_GameMap::keepReady() {
    keptReady = SceneObject::create("kept ready", &object());
    // Switched off before anything is put in, so that the copies are under a hidden parent from
    // the beginning and do not appear on the map.
    keptReady->setActive(false);
    const Random::ForLooks numbers;
    for (const char* folder : {"effects", "forces", "projectiles", "vehicles", "weapons/enemies", "weapons/towers"})
        for (const std::string& path : Resources::list(fmt::format("templates/{}", folder)))
            Template::named(path).copy(keptReady.get());
    // The enemies come from the catalogue, as the folders above do not cover them all by name.
    for (const auto& [name, enemy] : BruntkeepAssets::instance()->enemyPrefabs) enemy->copy(keptReady.get());
    // Called once, when all copies are in place, so that the models are ready before the first
    // frame of the battle.
    Renderer::prepareModels(*keptReady);
}

void GE_GameMap::setUpWorld() {
    constexpr float tileWidth = 1024.0f;
    const auto [columns, rows] = tilesOf(level->groundConfig);
    // A unit box scaled to a height of 200 and centred at -100 has its top at height 0, where the
    // units stand. It is twice as wide and deep as the tiles, so that it reaches beyond their
    // edge.
    groundCollider->setLocalScale({2.0f * tileWidth * static_cast<float>(columns), 200.0f,
                                   2.0f * tileWidth * MathLib::sqr2 * static_cast<float>(rows)});
    groundCollider->setPosition({0.0f, -100.0f, 0.0f});

    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    const bool isHorror = level->groundTexture == GROUND_TEXTURE::horror;
    const bool isRobo = level->groundTexture == GROUND_TEXTURE::robo;
    // Any texture other than horror and robo takes the steamcrust look, and the painting below is
    // chosen by the same rule.
    const WorldLook& look = isHorror ? horror : isRobo ? robo : steamcrust;
    view->background = look.background;
    look.shine(*sun);
    showLights(GE_Main::SupportsLights);

    RVBaseObject* painting = createObjectFromPrefab(isHorror ? assets.ground_horror
                                                    : isRobo ? assets.ground_robo
                                                             : assets.ground_steamcrust);
    if (painting) {
        painting->object().setPosition({0.0f, -500.0f, 500.0f});  // below all decals, as the painter's cameras see it
        painting->object().setLayerOfAll(Layer("groundDecals"));
    }
    // The tiles must exist before they can be painted, and the shadows go on last, over the
    // decals.
    ground.createTiles(*level);
    ground.paint({painting}, level->getGroundDecals());
    ground.paintShadows(level->getSolidScenery());
    view->object().setActive(true);
    if (overlayView) overlayView->object().setActive(true);
}

void GE_GameMap::beginMission() { GE_SubSys_MissionManager::instance()->beginMission(); }

int GE_GameMap::suspendMission() {
    GE_SubSys_MissionManager& mission = *GE_SubSys_MissionManager::instance();
    mission.setMissionState(GE_SubSys_MissionManager::missionState::suspended);
    // The manager counts waves from 0, the caller gets them from 1.
    return mission.currentWave() + 1;
}

void GE_GameMap::openPauseMenu() { BattleHud::instance().pauseGame(); }
void GE_GameMap::EnableFF(bool on) { BattleHud::instance().EnableFF(on); }

void GE_GameMap::showLights(bool on) {
    if (sun) sun->setEnabled(on);
}

void GE_GameMap::clearMap() {
    // The kept copies are children of the map, too. They go first, so that destructHidden does not
    // have to walk through them.
    if (keptReady) keptReady->destroy();
    ground.clear();
    destructObjects();
    // Takes what destructObjects leaves behind: things under the map that are still switched off.
    destructHidden(object());
    GE_SubSys_UnitManager::instance()->reset();
    GE_SubSys_FXManager::instance()->reset();
    GE_SubSys_MissionManager& mission = *GE_SubSys_MissionManager::instance();
    mission.clearMissionData();
    mission.setMissionState(GE_SubSys_MissionManager::missionState::suspended);

    steamcrust.shine(*sun);
    view->background = {0.0f, 0.0f, 0.0f, 1.0f};
    view->object().setActive(false);
    if (overlayView) overlayView->object().setActive(false);
    // From here on onStep returns at once, until the next level is loaded.
    level = nullptr;
    shakeAmplitude = 0.0f;
    namedNodes.clear();
    namedTowers.clear();
    deployments.clear();
    markers.clear();
    selectionRings.clear();
    gibFountainSeconds = 0.0f;
    mournNobody();
    // dropHero adds to this factor, so without the reset the bonuses of one team would carry over
    // into the next battle.
    buildMoneyFactor = 1.0f;
    framesUntilGroundReturns = 0;
}

// the frame

void GE_GameMap::onStep() {
    if (!level) return;
    restoreGround();
    if (GE_Main::instance()->missionRunning()) {
        // Scaled time, so slow motion and fast forward count as the player sees them, and a pause
        // adds nothing.
        MissionDuration += RVTime::deltaTime;
        checkMissionParameters();
    }
    clock += RVTime::deltaTime;
    if (dragHint) flashDragHint();
    if (bossIsDown) killOneOfTheLeftovers();
    // Asked anew, because checkMissionParameters may have ended the match a few lines above, and a
    // finished battle needs neither help nor mourning.
    if (GE_SubSys_MissionManager::instance()->missionIsRunning()) {
        helpOnce();
        mournHeroes();
        chooseMusic();
    }
    showSelection();
    showRange();
    if (GE_Main::instance()->missionRunning()) readKeys();
    updateCamera(false);
    ground.step();
    if (gibFountainSeconds > 0.0f) stepGibFountain();
    BattleField::onStep();
}

void GE_GameMap::restoreGround() {
    // The first test keeps a resting counter at 0. A counter of 1 restores the ground in this
    // frame, and just once.
    if (framesUntilGroundReturns > 0 && --framesUntilGroundReturns == 0) ground.restore();
}

// A short double flash at the start of every second.
void GE_GameMap::flashDragHint() {
    // beat counts 120 steps a second, and flicker runs through its 20 in a quarter of a second.
    // The hint is therefore blue from about 0.14 to 0.25 seconds into each second.
    const int beat = static_cast<int>(clock * 120.0f) % 120, flicker = static_cast<int>(clock * 80.0f) % 20;
    const bool isBlue = beat < 30 && flicker > 10;
    if (MeshRenderer* picture = dragHint->meshRenderer())
        RVMeshUtil::setMeshColor(*picture, isBlue ? Palette::gcol_btnBlue : Color());
}

// A boss takes his followers along, one a second.
void GE_GameMap::killOneOfTheLeftovers() {
    secondsToNextLeftover += RVTime::deltaTime;
    if (secondsToNextLeftover <= 1.0f) return;
    secondsToNextLeftover = 0.0f;
    const UnitList& enemies = GE_SubSys_UnitManager::instance()->getEnemies();
    if (enemies.empty()) return;
    // A reference of its own and not one into the list, because killing the unit may change the
    // list.
    const Ref<GE_BaseUnit> enemy = enemies[static_cast<size_t>(Random::below(static_cast<int>(enemies.size())))];
    if (enemy) enemy->killUnit(nullptr);
}

void GE_GameMap::helpOnce() {
    const GE_RevuRizaHQ* hq = GE_SubSys_UnitManager::instance()->getHQ();
    if (heldBackDeployments.empty() || !hq || hq->getHealthP() >= 0.5f) return;
    // exchange empties the list before the first deployment starts. The help therefore comes once,
    // and the loop runs over a copy that handleCustomDeploy cannot change.
    for (const std::string& tag : std::exchange(heldBackDeployments, {})) handleCustomDeploy(tag);
    setCustomHUDMSG("Your HQ has taken heavy damage! we're helping you out, just this once.", 6.5f);
}

void GE_GameMap::showSelection() {
    const UnitList& selected = GE_SubSys_UnitManager::instance()->getSelectedUnits();
    // Ring and unit belong together by their index. When fewer units are selected, the surplus
    // rings go from the back and the others are reused.
    while (selectionRings.size() > selected.size()) {
        if (selectionRings.back()) selectionRings.back()->destruct();
        selectionRings.pop_back();
    }
    for (size_t index = 0; index < selected.size(); ++index) {
        if (selectionRings.size() <= index) selectionRings.emplace_back();
        Ref<RVBaseObject>& ring = selectionRings[index];
        const Ref<GE_BaseUnit>& unit = selected[index];
        // The entry stays in the list, empty, so that the rings after it keep the index of their
        // units. It gets a new ring as soon as a unit there wants one.
        if (!unit || !unit->showSelectionRing) {
            if (ring) ring->destruct();
            ring = nullptr;
            continue;
        }
        if (!ring) ring = createObjectFromPrefab(BruntkeepAssets::instance()->ui_selectionRingUnit);
        if (!ring) continue;
        ring->object().setLocalScale(selectionRingScale * unit->selectionRingScale);
        ring->object().setPosition(unit->object().position() + Vec3(0.0f, 0.2f, 0.0f));
    }
}

void GE_GameMap::showRange() {
    if (!rangeDisplay) return;
    const UnitList& selected = GE_SubSys_UnitManager::instance()->getSelectedUnits();
    const GE_BaseUnit* unit = selected.size() == 1 ? selected.front().get() : nullptr;
    // Set before the return below, so that the display also disappears when nothing, or more than
    // one unit, is selected.
    rangeDisplay->object().setActive(unit && unit->attackRadius() > 0.0f);
    if (!unit) return;
    // attackRadius is half the width, hence the 2. A radius of 500 gives a scale of 9.8, which
    // makes a picture 100 wide cover 980, slightly less than the true range.
    rangeDisplay->object().setLocalScale(2.0f * unit->attackRadius() * 0.98f / 100.0f);
    rangeDisplay->object().setPosition({unit->x(), 1.1f, unit->z()});
}

void GE_GameMap::stepGibFountain() {
    gibFountainSeconds -= RVTime::deltaTime;
    // One piece a frame for as long as the time lasts, so the number of pieces depends on the
    // frame rate. The bias sends them upwards.
    GE_SubSys_FXManager::instance()->createShrapExplosionAt(
        secretPlace + Vec3(0.0f, 40.0f, 0.0f),
        {.count = 1, .force = 5.0f * Random::uniform(), .kind = ENUM_gibType::horror, .bias = {0.0f, 5.0f, 0.0f}});
}
