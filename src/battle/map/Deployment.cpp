// Who stands on the map when the battle begins, and how everybody lands there.
#include <algorithm>
#include <array>
#include <fmt/format.h>

#include "battle/core/heroes/GE_BaseActiveAbility.h"
#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/towers/GE_BaseTower.h"
#include "battle/core/towers/GE_DelayedDeployment.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/effects/MapMarkers.h"
#include "battle/field/BattleHud.h"
#include "battle/map/GE_GameMap.h"
#include "driver/GE_Main.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/LevelList.h"
#include "gamedata/kinds/TowerTable.h"
#include "gamedata/levels/GE_LevelArrangement.h"
#include "gamedata/player/GE_HeroDataFile.h"
#include "gamedata/player/HeroTeam.h"
#include "platform/StoreServices.h"

namespace {

using Mode = GE_DelayedDeployment::ENUM_DelayMode;

}  // namespace

// places and paths

void GE_GameMap::readPlaces() {
    if (!level->namedPositionalNodesContainer) return;
    for (const SceneObject* node : level->namedPositionalNodesContainer->children())
        namedNodes.emplace(node->name(), node->position());
}

// Follows each chain of waypoints from its first node and hands the corners to the unit manager in
// the order in which they are walked. An empty entry in wpBaseNodes, or one without a waypoint,
// adds nothing.
void GE_GameMap::readPaths() {
    constexpr int mostCorners = 500;
    for (const Ref<SceneObject>& first : level->wpBaseNodes) {
        const GE_EditorWayPoint* node = first ? first->get<GE_EditorWayPoint>() : nullptr;
        // The limit ends the walk on a chain that closes on itself. A path of 500 corners leaves
        // node null and passes; with a 501st, node is still set after the loop and the error below
        // is logged, though the first 500 corners stay registered.
        for (int corner = 0; node && corner < mostCorners; ++corner, node = node->nextNode.get())
            GE_SubSys_UnitManager::instance()->addWaypoint(*node);
        if (node) logError("the path from '{}' leads back into itself", first->name());
    }
}

// deployments

GE_DelayedDeployment* GE_GameMap::createDeployment(GE_BaseUnit& unit, Vec3 place) {
    auto* deployment =
        createTypedObjectFromPrefab<GE_DelayedDeployment>(BruntkeepAssets::instance()->delayedTowerDeployment);
    // Callers have to cope with null: dropHQ shows the HQ at once, dropHero finishes the landing
    // himself, and setTowerInstallationInMotion hands the null on. Mode and start are left to them
    // too.
    if (!deployment) return nullptr;
    deployment->object().setPosition(place);
    deployment->unit = unit;
    return deployment;
}

// Turns each marker under towerPlacements into an install point with its own deployment. The tower
// is hidden first and setUpPlacement then chooses how and when it appears.
void GE_GameMap::placeTowers() {
    if (!level->towerPlacements) return;
    for (SceneObject* spot : level->towerPlacements->children()) {
        GE_BaseTower* tower =
            GE_SubSys_UnitManager::instance()->spawnTowerFromPrefab(BruntkeepAssets::instance()->tower_installPoint);
        if (!tower) continue;
        tower->setPosition(spot->position());
        tower->object().setActive(false);
        if (GE_DelayedDeployment* deployment = createDeployment(*tower, spot->position())) {
            deployment->motionLineOffsetWidth = 40.0f;
            deployment->dropBlurScale = 0.5f;
            deployment->landingSound = "towerThud";
            setUpPlacement(spot->get<GE_TowerPlacement>(), *tower, *deployment);
            deployments.push_back(deployment);
        }
        // The GE_TowerPlacement sits on this marker, so the marker may go only after
        // setUpPlacement has read it.
        spot->destroy();
    }
}

// A plain place, or a bare one that waits for nobody, is simply there after a moment.
void GE_GameMap::setUpPlacement(const GE_TowerPlacement* placement, GE_BaseTower& tower,
                                GE_DelayedDeployment& deployment) {
    if (!placement) {
        // With uniform() between 0 and 1 this waits 1 to 3.5 seconds, and the spread keeps the
        // plain places from all appearing in the same frame.
        deployment.setMode(Mode::noInstall_normalReveal, 1.0f + 2.5f * Random::uniform());
        return;
    }
    // An empty name is not entered, so the unnamed placements do not compete for one key.
    if (!placement->identifierName.empty()) namedTowers.emplace(placement->identifierName, tower);
    if (placement->prebuiltTowerType != towerArchType::NONE) {
        tower.installTurret(placement->prebuiltTowerType, {.level = placement->prebuiltLevel});
        // prebuiltHealthP is a share: 0.5 leaves the tower half of its healthBase. It is applied
        // after installTurret, so that a healthBase changed by the turret is the one that counts.
        tower.setCurrentHealth(tower.healthBase * placement->prebuiltHealthP);
        if (tower.weapon()) tower.weapon()->object().setActive(false);
    }
    deployment.deploymentID = placement->identifierName;
    deployment.deployMSG = tower.UnitName();
    deployment.markerScale = 3.0f;

    // Two questions choose the mode: does the place appear by default, and does it carry a turret.
    // With both, it drops after 3 to 4 seconds; by default but bare, it is revealed after 1 to 2
    // seconds.
    const float later = Random::uniform();
    // hasInstallation() has to be asked after the installTurret above, or a prebuilt tower would
    // be taken for a bare place.
    if (placement->deployedByDefault && tower.hasInstallation()) {
        deployment.setMode(Mode::hasInstall_customDeploy, 3.0f + later);
        deployment.initateDeployment();
    } else if (placement->deployedByDefault) {
        deployment.setMode(Mode::noInstall_normalReveal, 1.0f + later);
    } else if (tower.hasInstallation()) {
        // Unlike the default case, initateDeployment is not called here: the delay of 3 seconds is
        // set, but the drop waits until something else starts it.
        deployment.setMode(Mode::hasInstall_customDeploy, 3.0f);
    } else {
        deployment.setMode(Mode::noInstall_customReveal, 1.0f + later);
    }
}

// Places the HQ, mounts its tower, hides both and lets a deployment bring them in. The script's HQ
// cannot die; the ordinary one gets its damage factor from the number of the level.
void GE_GameMap::dropHQ(bool byScript) {
    GE_RevuRizaHQ* hq = GE_SubSys_UnitManager::instance()->spawnHQ(BruntkeepAssets::instance()->revuriza_hq);
    if (!hq) return;
    hq->setPosition(hqPosition);
    if (byScript) {
        hq->canDie = false;
    } else {
        // The first missions forgive.
        const int number = LevelList::currentLevelNum;
        // Levels 1 to 4 take 0.3, level 5 takes 0.5 and level 6 takes 0.8; from level 7 on the HQ
        // keeps the value it came with.
        hq->dmgDampen = number >= 1 && number <= 4 ? 0.3f : number == 5 ? 0.5f : number == 6 ? 0.8f : hq->dmgDampen;
    }
    // The HQ must already stand at its place, since the tower takes its position from it, and must
    // be hidden only afterwards: the tower becomes its child and so vanishes and lands together
    // with it.
    mountHQTower(*hq, byScript);
    hq->object().setActive(false);
    GE_DelayedDeployment* deployment = createDeployment(*hq, hqPosition);
    if (!deployment) {
        // Without a deployment nothing would bring the hidden HQ back, so it simply stands there
        // from the start, without a landing.
        hq->object().setActive(true);
        return;
    }
    deployment->deployMSG = "mobile HQ inbound";
    deployment->shakeVel = 200.0f;
    deployment->landingSound = "hqThud";
    deployment->setMode(Mode::hasInstall_customDeploy, 1.0f);
    deployment->initateDeployment();
}

void GE_GameMap::mountHQTower(GE_RevuRizaHQ& hq, bool byScript) {
    const towerArchType type = level->hqDefenseType;
    // A level whose hqDefenseType is no tower leaves the HQ without one.
    if (!TowerTable::isTower(type)) return;
    GE_BaseTower* tower =
        GE_SubSys_UnitManager::instance()->spawnTowerFromPrefab(BruntkeepAssets::instance()->tower_installPoint);
    if (!tower) return;
    tower->isHQTower = true;
    if (!byScript) hq.hqTower = tower;
    // An HQ without a towerLoc gets the tower at its own origin.
    tower->setPosition((hq.towerLoc ? *hq.towerLoc : hq.object()).position());
    tower->object().setParent(&hq.object());
    tower->installTurret(type, {.level = level->hqDefenseLevel});
    MeshRenderer* base = tower->baseObj ? tower->baseObj->get<MeshRenderer>() : nullptr;
    if (base && !byScript) base->setEnabled(false);
    tower->setCurrentWeaponRotation(fromEuler({0.0f, 90.0f, 0.0f}));
}

// Starts the landing of a new, upgraded or transformed turret on a tower that already stands. The
// tower is changed only once a deployment exists, so a null result leaves its identity and
// pendingDeployment as they were.
GE_DelayedDeployment* GE_GameMap::setTowerInstallationInMotion(GE_BaseTower& tower, const TowerOrder& order) {
    GE_DelayedDeployment* deployment = createDeployment(tower, tower.object().position());
    if (!deployment) return nullptr;
    deployment->motionLineOffsetWidth = 40.0f;
    deployment->dropBlurScale = 0.5f;
    deployment->setMode(Mode::towerInstall, 2.0f);

    // A reference into the deployment: whatever the branches below assign to kind is at once the
    // name of what will be installed.
    std::string& kind = deployment->towerInstallationName;
    // A path of 0 or more wins over isUpgrade, and a negative one means no transformation. An
    // order with neither is a new building, which leaves installationLevel as the deployment came
    // with it.
    if (order.transformPath >= 0) {
        kind = tower.getTransormationIDByPathNum(order.transformPath);
        // If the tower reports level 0 for the new kind, level 1 is installed; if it reports 2, it
        // stays at 2.
        deployment->installationLevel = std::max(tower.getCurrentLevelByType(kind), 1);
    } else if (order.isUpgrade) {
        kind = tower.towerIDName;
        // The upgrade is counted before the level is read, because the level read in the next step
        // is the one that will land.
        tower.setUpgradeNum();
        deployment->installationLevel = tower.getCurrentLevel();
    } else {
        kind = order.buildName;
    }
    // The tower takes on its new identity when the order is given, not when the turret lands.
    tower.setTowerIdentity(kind);
    // Through this link the tower can be asked for the installation that is still on its way.
    tower.pendingDeployment = deployment;
    deployment->shakeVel = 100.0f;
    deployment->deployMSG = "tower inbound";
    deployment->markerScale = 3.0f;
    deployment->initateDeployment();
    deployments.push_back(deployment);
    if (tower.markerObj) tower.markerObj->setActive(false);
    return deployment;
}

// the team

void GE_GameMap::hideSpawnPlacements() {
    // The markers are merely switched off here, because spawnRevuriza still needs their positions
    // and destroys them itself.
    if (!level || !level->heroPlacements) return;
    for (SceneObject* spot : level->heroPlacements->children()) spot->setActive(false);
}

// Gathers the records of those who will fight, either the level's three recommendations or the
// player's own slots. The result holds no empty records and no gaps, so it may be shorter than the
// number of slots, or empty.
std::vector<HeroRecord> GE_GameMap::chooseTeam(bool recommended) const {
    std::vector<HeroRecord> team;
    const auto add = [&](const HeroRecord& hero) {
        if (hero) team.push_back(hero);
    };
    if (recommended) {
        for (const ENUM_HeroClass kind : {level->recommendedHeroA, level->recommendedHeroB, level->recommendedHeroC})
            if (kind != ENUM_HeroClass::UNUSED) add(HeroTeam::getHerobyClass(kind));
        return team;
    }
    // A negative number, or one that the team does not know, is passed over, and the next hero
    // moves up. With slots {4, -1, 7} the team is hero 4 followed by hero 7.
    for (const int number : HeroTeam::activeHeroSlots) {
        const auto found = HeroTeam::getHeroTeam().find(number);
        if (number >= 0 && found != HeroTeam::getHeroTeam().end()) add(found->second);
    }
    return team;
}

// Pairs heroes and markers in their order. Markers left over are destroyed unused, and heroes left
// over when the markers run out do not drop.
void GE_GameMap::spawnRevuriza(bool recommendedTeam) {
    if (!level || !level->heroPlacements) return;
    const std::vector<HeroRecord> team = chooseTeam(recommendedTeam);
    // The heroes land one shortly after the other: the first after 2.75 seconds, the second after
    // 2.825, the third after 2.9.
    float delay = 2.75f;  // seconds
    auto next = team.begin();
    for (SceneObject* spot : level->heroPlacements->children()) {
        if (next != team.end()) {
            // The product sets the height to 0, so that the landing place is on the ground however
            // high the marker hangs.
            dropHero(*next++, spot->position() * Vec3(1.0f, 0.0f, 1.0f), delay);
            delay += 0.075f;
        }
        spot->destroy();
    }
}

// Makes a hero for the record and sends him down. The record is bound first, then equipment and
// skills are set up, and only then is the loadout reported, since the report reads his abilities,
// weapon and armour.
void GE_GameMap::dropHero(const HeroRecord& record, Vec3 spot, float delay) {
    // payReward gives no coin bonus for a hero with this mark, so it must not outlast the battle
    // in which he fell.
    record->diedDuringMission = false;
    if (record->IsDead()) record->ReviveHero();
    const std::string_view className = record->getDefaultArmourPrefabName();
    const Template* prefab = BruntkeepAssets::instance()->getHeroTransformByName(className);
    GE_BaseHero* hero = prefab ? GE_SubSys_UnitManager::instance()->spawnHeroFromPrefab(*prefab) : nullptr;
    // By now the record has been revived and its mark cleared, even if there is no prefab and
    // nobody lands.
    if (!hero) return;
    hero->setUnitName(record->heroName());
    record->xpAtStartOfMission = record->xp;
    hero->takeRecord(record);
    hero->initEquipment();
    hero->initSkills(false);
    initHeroBasics(*hero, spot);
    reportLoadout(*hero, className);
    // The bonuses add up and do not multiply: two heroes with 0.1 each raise the factor from 1.0
    // to 1.2. giveBuildMoney applies it, and clearMap sets it back to 1.
    buildMoneyFactor += hero->buildMoneyMultiplier;

    GE_DelayedDeployment* deployment = createDeployment(*hero, spot);
    if (!deployment) {
        // initHeroBasics has already put him on his spot, so he can stay there and go without the
        // landing.
        hero->finaliseDeploy();
        return;
    }
    hero->setPosition({0.0f, 10000.0f, 0.0f});  // where nobody sees him
    deployment->motionLineOffsetWidth = 25.0f;
    deployment->dropBlurScale = 0.33f;
    deployment->landingSound = "heroThud";
    // His own position is far up in the sky now, so the place to land has to travel with the
    // deployment.
    deployment->deployPosition = spot;
    deployment->deployMSG = "hero inbound";
    deployment->shakeVel = 50.0f;
    deployment->markerScale = 2.0f;
    deployment->setMode(Mode::hasInstall_customDeploy, delay);
    deployment->initateDeployment();
    deployments.push_back(deployment);
}

void GE_GameMap::reportLoadout(const GE_BaseHero& hero, std::string_view className) const {
    std::array<std::string, 2> skills;  // empty where he has none
    const auto& abilities = hero.getActiveAbilities();
    // At most two skills are reported; abilities beyond the second are left out, and missing ones
    // stay empty.
    for (size_t place = 0; place < std::min(skills.size(), abilities.size()); ++place)
        if (abilities[place]) skills[place] = abilities[place]->skillName;
    // Sorted, the same two skills give the same text whichever slot they sit in, so they count as
    // one loadout. An empty name sorts to the front, and a single skill reads as \" / name\".
    std::ranges::sort(skills);
    const std::string_view endless = GE_Main::instance()->endlessMode ? "TRUE" : "FALSE";
    const auto report = [&](std::string_view event, std::string_view kind, std::string_view value) {
        Analytics::LogEvent(event, {{"class", className}, {kind, value}, {"endless", endless}});
    };
    report("Game - Hero Skill Loadout", "skills", fmt::format("{}", fmt::join(skills, " / ")));
    report("Game - Hero Weapon Loadout", "weapon", hero.hasWeapon() ? hero.weapon()->weaponName : "");
    report("Game - Hero Armour Loadout", "armour", hero.getArmour() ? hero.getArmour()->armourName : "");
}

void GE_GameMap::initHeroBasics(GE_BaseHero& hero, Vec3 position) {
    // The qualified name runs the base unit's own setPosition, even where a hero class overrides
    // it.
    hero.GE_BaseUnit::setPosition(position);
    hero.object().setLocalScale(1.85f);
    // Body and weapon start with the same rotation, so he does not begin the battle aiming away
    // from where he faces.
    const Quat facing = fromEuler({0.0f, 135.0f, 0.0f});
    hero.setCurrentTurnRotation(facing);
    hero.setCurrentWeaponRotation(facing);
    hero.findAndLinkHitStateMaterials();
}

void GE_GameMap::BigHeadMode() {
    for (const Ref<GE_BaseUnit>& unit : GE_SubSys_UnitManager::instance()->getHeroes())
        if (GE_BaseHero* hero = unit ? unit->asHero() : nullptr) BigHeadMode(*hero);
}

void GE_GameMap::BigHeadMode(GE_BaseHero& hero) {
    // A lambda cannot name itself, so it receives itself as its second argument in order to
    // descend into the children.
    const auto grow = [](SceneObject& part, const auto& growPart) -> void {
        // Any part whose name contains \"head\" in small letters matches, wherever the word
        // stands. Its children grow along with it.
        if (part.name().find("head") != std::string::npos) part.setLocalScale(3.0f);
        for (SceneObject* child : part.children()) growPart(*child, growPart);
    };
    grow(hero.object(), grow);
}

// heroes have fallen

void GE_GameMap::setSoldierDown(GE_BaseHero& hero) {
    // Each fall starts the 2.8 seconds anew. If a second hero falls during the slow motion, both
    // panels wait until the new time has run out.
    soldierDownSeconds = 2.8f;
    // The record is queued and not the unit, because the panel and its text need no more than the
    // record.
    fallenHeroes.push_back(hero.datafile);
    if (auto* sign = createCustomSprite<GE_HUDObj_SoldierDown>("gSoldierDown")) {
        sign->object().setLocalScale(0.5f);
        sign->object().setPosition(hero.hitPosition() + Vec3(0.0f, 100.0f, 0.0f));
    }
}

// Time slows down while they fall, and comes back before their panels open, one after the other.
void GE_GameMap::mournHeroes() {
    float& speed = GE_Main::instance()->engineTimeScaleMultiplier;
    // A speed of exactly 0 is taken to mean that a panel holds the game. The next hero in the
    // queue waits until it moves again.
    const bool isPanelOpen = speed == 0.0f;
    if (fallenHeroes.empty() || isPanelOpen || !GE_Main::instance()->missionRunning()) return;
    if (soldierDownSeconds > 0.0f) {
        constexpr float wayBack = 1.5f, slowest = 0.25f;  // seconds; share of the speed
        // Unscaled time, because the slow motion would otherwise stretch its own countdown.
        soldierDownSeconds -= RVTime::deltaTimeUnscaled;
        // From 2.8 to 1.5 seconds the speed falls by 0.05 a frame to about 0.25. Then it climbs
        // evenly: 0.25 at 1.5 seconds left, 0.625 at 0.75 and 1.0 at the end.
        if (soldierDownSeconds < wayBack)
            speed = std::min(1.0f, (1.0f - soldierDownSeconds / wayBack) * (1.0f - slowest) + slowest);
        else if (speed > slowest)
            speed -= 0.05f;
        if (soldierDownSeconds > 0.0f) return;
        // The last step rarely meets 0 exactly, so full speed is set by hand before the panel
        // opens.
        speed = 1.0f;
    }
    // Copied, because pop_front destroys the entry in the queue. Later heroes in the queue find
    // the countdown over and get their panels without another slow motion.
    const HeroRecord fallen = fallenHeroes.front();
    fallenHeroes.pop_front();
    logInfo("_soldierDownSeq is done > _deadHero: {}", fallen->heroName());
    BattleHud::instance().OpenHeroDiedPanel(fallen);
}

void GE_GameMap::mournNobody() {
    // The engine speed may still be lowered at this moment and is not touched here. endMatch sets
    // it to 1 right afterwards, and forgetLastBattle does so before the next battle.
    fallenHeroes.clear();
    soldierDownSeconds = 0.0f;
}
