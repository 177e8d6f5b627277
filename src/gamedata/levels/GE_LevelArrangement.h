// A level as its template lays it out: the ground, who stands where, and the ways the enemy takes.
//
// The battle copies the template, builds the real things at its places and removes the markers. Templates lie in
// Levels/steamCrust and Levels/horror; what each map must offer stands in missions/maps.xml.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/MeshRenderer.h"
#include "framework/sprites/RVBaseObject.h"
#include "gamedata/kinds/GE_GameConst.h"
#include "gamedata/kinds/GroundKinds.h"
#include "gamedata/kinds/HeroClasses.h"

// Scenery that casts its shadow on the ground. The three original values are notes for the baking of that shadow.
class GE_BaseScenery : public RVBaseObject {
public:
    Vec3 originalScale{1.0f}, originalPosition;
    std::shared_ptr<Material> originalMaterial;
    bool castShadow = true;
    bool autoAdjustShadow = true;
    float shadowLengthMultiplyer = 1.0f;

    void fields(Fields& f) override;
};

// On a place where a tower can be built. Places without one show a plain build point.
class GE_TowerPlacement : public Component {
public:
    GE_GameConst::towerArchType prebuiltTowerType = GE_GameConst::towerArchType::NONE;
    int prebuiltLevel = -1;
    float prebuiltHealthP = 1.0f;
    std::string identifierName;     // by which missions know the tower
    bool deployedByDefault = true;  // if not, a mission has to deploy it

    void fields(Fields& f) override;
};

// A corner of an enemy path. Paths are chains: each starts at one of the level's base nodes.
class GE_EditorWayPoint : public Component {
public:
    int pathID = 0;
    Ref<GE_EditorWayPoint> nextNode;  // none at the HQ

    void fields(Fields& f) override;
};

class GE_LevelArrangement : public RVBaseObject {
public:
    void init() override;  // takes the animators out: in battle, levels stand still
    std::vector<GE_BaseScenery*> getSolidScenery() const;
    std::vector<SceneObject*> getGroundDecals() const;
    std::string GetWorldName() const;  // "STEAMCRUST"

    // ground
    GROUND_CONFIG_PROFILE groundConfig{};
    GROUND_TEXTURE groundTexture{};
    std::shared_ptr<Texture> groundBaseTexture;
    std::vector<Ref<MeshRenderer>> groundList, extraGroundList;
    bool animateWaterMaterial = false;
    float waterTexOX = 0.0f, waterTexOY = 0.0f;
    std::shared_ptr<Material> waterPlainMaterial;
    std::string musicOverride;  // in place of the usual battle music

    // objects that hold the level's things as their children
    Ref<SceneObject> solidCollidersContainer, negativeColliders;
    Ref<SceneObject> groundDecalsContainer;
    Ref<SceneObject> namedPositionalNodesContainer;
    Ref<SceneObject> towerPlacements, heroPlacements;
    Ref<SceneObject> hqPLacement;  // this one is the place itself
    Ref<SceneObject> wayPoints;
    std::vector<Ref<SceneObject>> wpBaseNodes;  // the first node of each path

    // the start of the battle
    Ref<SceneObject> initialCameraTarget;
    float initialCameraZoom = 0.0f;  // 0 far, 1 near
    GE_GameConst::towerArchType hqDefenseType = GE_GameConst::towerArchType::gatling;
    int hqDefenseLevel = 1;
    ENUM_HeroClass recommendedHeroA = ENUM_HeroClass::UNUSED;
    ENUM_HeroClass recommendedHeroB = ENUM_HeroClass::UNUSED;
    ENUM_HeroClass recommendedHeroC = ENUM_HeroClass::UNUSED;

    void onStep() override;
    void fields(Fields& f) override;
};
