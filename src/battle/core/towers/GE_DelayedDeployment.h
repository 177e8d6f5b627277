// Units and towers don't simply appear: this holds one back, marks the place, and drops it from the sky.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "framework/sprites/RVBaseObject.h"

class GE_BaseUnit;
class RVSpriteString;

class GE_DelayedDeployment : public RVBaseObject {
public:
    enum class ENUM_DelayMode {
        inactive,
        noInstall_normalReveal,     // the unit is there after the delay
        noInstall_customReveal,     // the same, once the deployment was initiated
        hasInstall_delayedDeploy,   // only marks the place
        towerInstall,               // after the delay a turret falls onto the tower
        hasInstall_customDeploy,    // once initiated, and after the delay, the unit falls
    };

    void setMode(ENUM_DelayMode mode, float delaySeconds);
    void initateDeployment();
    bool hasLanded() const { return landed; }

    void onStep() override;
    void fields(Fields& f) override;

    Ref<GE_BaseUnit> unit;
    std::string towerInstallationName;  // the kind that falls onto a tower
    int installationLevel = 1;
    std::string deploymentID;  // by which the script starts it
    std::string deployMSG;     // the caption over the place
    Vec3 deployPosition;       // where a hero lands
    std::string landingSound;

    // looks
    Ref<SceneObject> fallingFX;
    float shakeVel = 100.0f;
    float motionLineOffsetWidth = 100.0f;
    float dropBlurScale = 1.0f;
    float markerScale = 4.5f;

private:
    void markPlace();
    bool fall();  // true once it is down
    void flashCaption();
    void land();
    void installOnTower();
    void revealUnit();

    ENUM_DelayMode delayMode = ENUM_DelayMode::inactive;
    float secondsLeft = 0.0f;  // goes on below 0
    bool isDeploying = false, landed = false;
    bool captionIsBright = false;
    Ref<RVBaseObject> marker;
    Ref<RVSpriteString> caption;
};

constexpr auto enumNames(GE_DelayedDeployment::ENUM_DelayMode) {
    return std::to_array<std::string_view>({"inactive", "noInstall_normalReveal", "noInstall_customReveal",
                                            "hasInstall_delayedDeploy", "towerInstall", "hasInstall_customDeploy"});
}
