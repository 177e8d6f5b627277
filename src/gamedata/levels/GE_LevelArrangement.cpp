/*
 * Hands the parts of a placed level to whoever builds the battle: the solid scenery, the ground
 * decals and the name of its world. The arrangement also has work of its own, as init strips the
 * animators below it and onStep lets the water's texture drift while animateWaterMaterial is on.
 * The fields methods pair each listed member with a name for Fields, and the two types built on
 * RVBaseObject let their base add its own first.
 */
#include "gamedata/levels/GE_LevelArrangement.h"

#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "framework/tools/RVTime.h"
#include "framework/tools/RVTools.h"
#include "gamedata/kinds/EnumNames.h"

void GE_LevelArrangement::init() {
    RVBaseObject::init();
    for (Animator* animator : object().getAllBelow<Animator>()) animator->destroy();
}

// Asks for the scenery components below the container, whereas getGroundDecals hands out the
// container's children themselves, whatever components they have. Without a container both lists
// are empty.
std::vector<GE_BaseScenery*> GE_LevelArrangement::getSolidScenery() const {
    return solidCollidersContainer ? solidCollidersContainer->getAllBelow<GE_BaseScenery>()
                                   : std::vector<GE_BaseScenery*>();
}

std::vector<SceneObject*> GE_LevelArrangement::getGroundDecals() const {
    return groundDecalsContainer ? groundDecalsContainer->children() : std::vector<SceneObject*>();
}

std::string GE_LevelArrangement::GetWorldName() const {
    return RVTools::ToUpper(nameOf(groundTexture));
}

void GE_LevelArrangement::onStep() {
    RVBaseObject::onStep();
    if (!animateWaterMaterial) return;
    // Without a material the flag goes off, so later steps end at the test above. A material set
    // afterwards moves only once the flag is set again.
    if (!waterPlainMaterial) {
        animateWaterMaterial = false;
        return;
    }
    constexpr Vec2 speed(-0.033f * 0.5f, -0.055f * 0.5f);  // in textures a second
    waterTexOX += speed.x * RVTime::deltaTime;
    waterTexOY += speed.y * RVTime::deltaTime;
    waterPlainMaterial->setTextureOffset("_MainTex", {waterTexOX, waterTexOY});
    // Both offsets only fall, so one end needs a check. An offset of -1.01 becomes -0.01, which
    // shows the same part of a repeating texture and keeps the numbers small enough to stay
    // precise. A round takes x about 61 seconds and y about 36.
    for (float* offset : {&waterTexOX, &waterTexOY})
        if (*offset < -1.0f) *offset += 1.0f;
}

void GE_LevelArrangement::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("groundConfig", groundConfig);
    f("groundTexture", groundTexture);
    f("groundBaseTexture", groundBaseTexture);
    f("groundList", groundList);
    f("extraGroundList", extraGroundList);
    f("animateWaterMaterial", animateWaterMaterial);
    f("waterTexOX", waterTexOX);
    f("waterTexOY", waterTexOY);
    f("waterPlainMaterial", waterPlainMaterial);
    f("musicOverride", musicOverride);
    f("solidCollidersContainer", solidCollidersContainer);
    f("negativeColliders", negativeColliders);
    f("groundDecalsContainer", groundDecalsContainer);
    f("namedPositionalNodesContainer", namedPositionalNodesContainer);
    f("towerPlacements", towerPlacements);
    f("heroPlacements", heroPlacements);
    f("hqPLacement", hqPLacement);
    f("wayPoints", wayPoints);
    f("wpBaseNodes", wpBaseNodes);
    f("initialCameraTarget", initialCameraTarget);
    f("initialCameraZoom", initialCameraZoom);
    f("hqDefenseType", hqDefenseType);
    f("hqDefenseLevel", hqDefenseLevel);
    f("recommendedHeroA", recommendedHeroA);
    f("recommendedHeroB", recommendedHeroB);
    f("recommendedHeroC", recommendedHeroC);
}

void GE_BaseScenery::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("originalScale", originalScale);
    f("originalPosition", originalPosition);
    f("originalMaterial", originalMaterial);
    f("castShadow", castShadow);
    f("autoAdjustShadow", autoAdjustShadow);
    f("shadowLengthMultiplyer", shadowLengthMultiplyer);
}

void GE_TowerPlacement::fields(Fields& f) {
    f("prebuiltTowerType", prebuiltTowerType);
    f("prebuiltLevel", prebuiltLevel);
    f("prebuiltHealthP", prebuiltHealthP);
    f("identifierName", identifierName);
    f("deployedByDefault", deployedByDefault);
}

void GE_EditorWayPoint::fields(Fields& f) {
    f("pathID", pathID);
    f("nextNode", nextNode);
}
