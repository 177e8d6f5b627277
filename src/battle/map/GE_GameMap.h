// The battle map: loads a level and its mission, owns everything of one battle, and clears it away.
//
// The game's driver plays every mission on the one map there is. Its frame: clocks, selection, camera, ground
// (onStep); its three managers step by themselves. Each group below has a source file of its own.
#pragma once

#include <array>
#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "battle/core/units/UnitList.h"
#include "battle/field/BattleField.h"
#include "battle/map/GroundPainter.h"
#include "engine/render/Light.h"
#include "framework/sprites/RVObjectPool.h"
#include "gamedata/kinds/GE_GameConst.h"

class GE_BaseTower;
class GE_DelayedDeployment;
class GE_HeroDataFile;
class GE_LevelArrangement;
class GE_RevuRizaHQ;
class GE_TowerPlacement;
class UIO_HUDMapMarker;

class GE_GameMap : public BattleField {
public:
    using towerArchType = GE_GameConst::towerArchType;

    static GE_GameMap* instance() { return dynamic_cast<GE_GameMap*>(BattleField::instance()); }

    void init() override;
    void onStep() override;
    void fields(Fields& f) override;

    // ---- a battle, from its level to its end (GE_GameMap.cpp, Deployment.cpp)
    bool loadMapAndMission(std::string_view mapName, std::string_view missionPath) override;  // false: nothing to play
    void setTutorialMode(bool isTutorial) override { inTutorial = isTutorial; }
    void hideSpawnPlacements() override;
    void spawnRevuriza(bool recommendedTeam) override;  // the player's team, or the one that the level recommends
    void beginMission() override;
    int suspendMission() override;
    void clearMap() override;
    float MissionDuration = 0.0f;  // seconds of running mission

    // orders for towers; the price is paid before
    struct TowerOrder {
        std::string_view buildName;  // empty for an upgrade or a transformation
        bool isUpgrade = false;
        int transformPath = -1;  // 0 to 2: what it turns into
    };
    GE_DelayedDeployment* setTowerInstallationInMotion(GE_BaseTower& tower, const TowerOrder& order);

    void initHeroBasics(GE_BaseHero& hero, Vec3 position) override;
    void setSoldierDown(GE_BaseHero& hero) override;
    void BigHeadMode();
    void BigHeadMode(GE_BaseHero& hero);

    // ---- money, and what the player earns (Economy.cpp)
    int buildMoney() const override { return _buildMoney; }
    void giveBuildMoney(int amount) override;
    void giveKillMoney(int amount) override { giveBuildMoney(amount); }
    void spendBuildMoney(int amount) override;
    void spendAllBuildMoney() { spendBuildMoney(_buildMoney); }
    void giveXP(int xp) override { pendingXP += xp; }
    void CalculateWinnings(bool won, int ratingDifference, int rating);
    void closeGame() override { mournNobody(); }
    void TowerBuilt(towerArchType type);
    void TowerUpgraded() { noUpgrades = false; }
    bool wonLevel = false;
    int Rating = 0, XpToGive = 0, CoinsToGive = 0, GemsToGive = 0, WaveReached = 0, BuildMoneyRemaining = 0;
    int EndlessScore = 0;
    std::array<int, 3> XpGained{};  // by place in the squad

    // ---- the mission's script (Script.cpp)
    void handleEngineEvent(std::string_view name, float duration) override;
    void handleCustomDeploy(std::string_view tag) override;
    bool getWaitConditionMet(std::string_view name) override;
    bool showsMessages() const override;
    void setCustomHUDMSG(std::string_view text, float seconds) override;
    bool remind(std::string_view lesson, float seconds) override;
    void clearMessages() override;
    bool hasEnemies() const override;
    bool hasPath(int path) const override;
    bool hasWaypoints(int path) const override;
    bool spawnEnemy(const Template& kind, int path, const EnemyMood& mood) override;
    void payForSkipped(const Template& kind, int path) override;
    UIO_HUDMapMarker* createLabelledMapMarker(Vec3 position, std::string_view label, float timer, std::string_view box,
                                              float xOffset);
    void clearMarkers();
    Vec3 getPositionOfNamedNode(std::string_view name) const override;
    bool tutorialMode() const override { return inTutorial; }

    // ---- camera and touches (MapCamera.cpp)
    Camera& mapCamera() const override { return *view; }
    Light* mapLight() const override { return sun.get(); }
    Camera* HUDOLCamera() const { return overlayView.get(); }
    float zoom() const override { return zoomLevel; }
    void setZoom(float zoom) override;
    Vec2 getCamPosition() const;  // of the ground that it shows from nearby
    void shakeCamera(float amplitude) override { shakeAmplitude = amplitude; }
    void targetCameraOnObject(const RVBaseObject& object, float focus);
    void targetCameraOnUnit(const GE_BaseUnit& unit, float focus) override;
    float getHitRadiusModiferFromZoomLevel() const { return (1.0f - zoomLevel) * 0.7f + 1.0f; }
    bool getGroundCoordinateFromScreenInput(Vec3 screen, Vec3& ground) const override;
    void setSelectionRingScale(Vec3 scale) { selectionRingScale = scale; }
    bool holdingFF = false;  // the fast-forward button is held: touches on the map don't count
    bool handleDown(int finger, Vec3 position) override;
    bool handleUp(int finger, Vec3 position) override;
    bool handleMoved(Vec3 movement, Vec3 position) override;
    bool handlePinchClose(float magnitude, float ratio, Vec3 centroid) override;
    bool handlePinchOpen(float magnitude, float ratio, Vec3 centroid) override;
    bool handleMouseWheel(float steps, Vec3 pointer) override;

    // ---- the ground (GroundPainter)
    void setDebrisForBake(GE_DynamicGroundRenderable& debris) override { ground.addDebris(debris); }
    int numGroundTextures() const override { return ground.tileCount(); }
    const std::vector<std::shared_ptr<Texture>>& getRTTGroundArray() const { return ground.textures(); }
    void StoreGroundTexturesInBmp() override { ground.store(); }
    void setGroundRestoreNeeded() override { framesUntilGroundReturns = 16; }
    void showLights(bool on) override;

    // ---- asked by the driver, answered by the screen over the battle
    void openPauseMenu() override;
    void EnableFF(bool on) override;

    // ---- what abilities put on the map (Placements.cpp)
    bool spawnLRMAtLocation(Vec3 location, Vec3 screen, GE_BaseHero* hero, float damage) override;
    bool initiateSatCannon(Vec3 location, GE_BaseHero* hero, float lifespan) override;
    GE_BaseSupportVehicle* spawnDefenderMineAtLocation(Vec3 location, GE_BaseHero* hero, Vec3 screen) override;
    void spawnAirSupportAtLocation(Vec3 location, GE_BaseHero& hero, float duration) override;
    void spawnBombStrikeAtLocation(Vec3 location, std::string_view type, int bombs) override;
    void createRockethell(int rockets) override;
    void spawnHellRocketAtTarget(GE_BaseUnit& target);
    GE_LandMine* deployLandMine(Vec3 location) override;
    GE_LandMine* deployFireMine(Vec3 location) override;
    GE_DynamicForce_ConstantField* spawnConstantFieldAtLocation(Vec3 location, GE_BaseUnit* unit,
                                                                ENUM_FieldType kind) override;
    GE_DynamicForce_BlastWave* spawnBlastWave(Vec3 location, ENUM_WaveType kind) override;
    GE_groundTargetWarningBlip* createGroundWarningBlipAtLocation(Vec3 position, bool useTimer) override;
    void genExplosiveGibs(Vec3 position, int count, float damage) override;
    void spreadFire(Vec3 position, float damage, float radius) override;
    void burnEnemiesAt(Vec3 position, float damage, float radius) override;

private:
    // steps of loading
    void forgetLastBattle();
    bool createLevel(std::string_view mapName);
    void setUpCamera();  // where the level begins
    void setViewLimits();
    void setUpWorld();
    void readPlaces();
    void readPaths();
    void placeTowers();
    void setUpPlacement(const GE_TowerPlacement* placement, GE_BaseTower& tower, GE_DelayedDeployment& deployment);
    void dropHQ(bool byScript);
    void mountHQTower(GE_RevuRizaHQ& hq, bool byScript);
    bool loadMission(std::string_view missionPath);
    void keepReady();
    GE_DelayedDeployment* createDeployment(GE_BaseUnit& unit, Vec3 place);
    std::vector<std::shared_ptr<GE_HeroDataFile>> chooseTeam(bool recommended) const;
    void dropHero(const std::shared_ptr<GE_HeroDataFile>& record, Vec3 place, float delay);
    void reportLoadout(const GE_BaseHero& hero, std::string_view className) const;
    void fillFieldPools();

    // steps of a frame
    void restoreGround();
    void flashDragHint();
    void killOneOfTheLeftovers();
    void helpOnce();
    void showSelection();
    void showRange();
    void mournHeroes();
    void mournNobody();
    void chooseMusic();
    void playLevelMusic();
    void readKeys();
    void stepGibFountain();

    // steps of the end
    void checkMissionParameters();  // is it won or lost?
    bool decideMatch();
    int endlessRating() const;
    void payReward();
    void teachHeroes();
    void keepEndlessWave();
    void recordEndlessResult();
    void recordResult();
    void reportAchievements();
    void endMatch();

    // steps of the script
    GE_BaseTower* towerNamed(std::string_view name) const;
    void tipAt(Vec3 position, std::string_view label);
    void placeDragHint();
    void tipOverTower(std::string_view tower, std::string_view label, float height);
    void bossDown(std::string_view name);
    void sharkDown();
    void showAbilityTip();
    void lookAtSign();
    void tipFirst(bool isNeeded, void (GE_GameMap::*tip)());
    void showHeroTip();
    void spawnVillain();
    void unlockTechLater();

    // steps of the camera
    void updateCamera(bool atOnce);
    bool isHeldInFront(const Touch& touch) const override;  // by the screen over the battle
    std::optional<Touch> panFinger() const;
    void panView(const Touch& finger);
    void pinch(float share, Vec3 centroid);
    std::optional<Vec3> groundUnder(Vec2 screen) const;
    void followFocus();
    void showWholeHQ();
    void keepWithinLimits();
    void aimCamera();
    void holdZoomPoint(float easing);
    void zoomAround(Vec2 screen);
    void countSecretTap(Vec3 position);

    // ---- of the scene
    Ref<Camera> view, overlayView;
    Ref<Light> sun;
    Ref<SceneObject> groundCollider;
    struct WorldLook {
        Color background{0.0f, 0.0f, 0.0f, 1.0f};
        Vec3 lightAngle;  // degrees
        float lightAmount = 0.55f;

        void shine(Light& sun) const;
        void fields(Fields& f);
    };
    WorldLook steamcrust, horror, robo;

    // ---- of one battle
    Ref<GE_LevelArrangement> level;
    Ref<SceneObject> keptReady;  // hidden
    bool inTutorial = false;
    std::map<std::string, Vec3, std::less<>> namedNodes;
    std::map<std::string, Ref<GE_BaseTower>, std::less<>> namedTowers;
    std::vector<Ref<GE_DelayedDeployment>> deployments;  // all but the HQ's, in the order of their making
    std::vector<std::string> heldBackDeployments;        // come when the HQ is in trouble
    std::vector<Ref<UIO_HUDMapMarker>> markers;
    Ref<const RVBaseObject> sign;  // of them, the one to look at
    Ref<RVBaseObject> dragHint;
    Vec3 hqPosition;
    GroundPainter ground;
    int framesUntilGroundReturns = 0;

    float clock = 0.0f;  // seconds, for blinking
    bool bossIsHere = false, bossIsDown = false;
    float secondsToNextLeftover = 0.0f;
    float soldierDownSeconds = 0.0f;                            // left of the slow motion
    std::deque<std::shared_ptr<GE_HeroDataFile>> fallenHeroes;  // of whom the player has yet to hear

    int _buildMoney = 0;
    float buildMoneyFactor = 1.0f;
    int pendingXP = 0;
    bool anyTowerBuilt = false, onlyRockets = false, noUpgrades = false;

    std::vector<Ref<RVBaseObject>> selectionRings;  // one a selected unit
    Vec3 selectionRingScale{1.0f};
    Ref<RVBaseObject> rangeDisplay;

    // camera: its place follows its goal
    struct Limits {
        float xOut = 410.0f, xIn = 810.0f;        // how far to the sides, zoomed out and in
        float topOut = -750.0f, topIn = -750.0f;  // how far to the north
        float topMiddle = 0.0f;                   // less of that at half zoom
        float bottomOut = -1400.0f, bottomIn = -1920.0f;
        float xForTurn = 1024.0f;  // there the camera looks to the middle
        float distance = 3000.0f;  // from the ground, zoomed out
        float screenRatio = 0.0f;  // for which they were set
    } limits;
    static constexpr float goalHeight = 1000.0f;  // and so far north of it lies what it shows
    Vec3 goal, place;
    float zoomLevel = 0.0f;
    std::optional<Vec3> panFrom;           // the ground under the finger that pans
    float pannedX = 0.0f, pannedZ = 0.0f;  // in all, for the tutorial
    float secondsSincePan = 0.0f;
    Ref<const RVBaseObject> focusObject;
    Vec2 focusStrength;  // of x and z; runs out
    bool focusIsNew = false;
    std::optional<std::pair<Vec2, Vec3>> zoomPoint;  // on the screen, and the ground that was there
    float shakeAmplitude = 0.0f, shakePhase = 0.0f;

    static constexpr Vec3 secretPlace{-560.0f, 0.0f, -960.0f};  // on the first level
    int secretTaps = 0;
    float gibFountainSeconds = 0.0f;

    struct FieldPool {
        const Template* kind = nullptr;
        std::unique_ptr<RVObjectPool> fields;
    };
    void addField(FieldPool& pool);
    FieldPool disruptionFields, quantumFields, cloakingFields;
};
