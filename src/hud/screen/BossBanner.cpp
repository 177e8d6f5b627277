#include "hud/screen/BossBanner.h"

#include "framework/screens/RVSpriteString.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/RVDeviceData.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "hud/screen/UI_Screen_Gameplay.h"

// It lies beside the screen, since the end of the match clears that.
void BossBanner::setBossDefeated(std::string_view name) {
    secondsLeft = 5.0f;
    if (strip) return;
    RVCoreSystem& menus = *screen.parentSystem();
    strip = menus.createObjectFromPrefab(BruntkeepAssets::instance()->blackPlane);
    if (!strip) return;
    opacity = 0.0f;
    constexpr float aboveTheMiddle = 150.0f, height = 0.9f;
    strip->object().setPosition({0.0f, aboveTheMiddle, -200.0f});
    strip->object().setLocalScale({screen.realWidth() / strip->w(), height, 1.0f});

    const auto write = [&](const Color& color, Vec3 offset) {
        auto* text = menus.createCustomObject<RVSpriteString>("youDefeated");
        text->alignment = stringAlignment::center;
        text->vertAlignment = stringVerticalAlignment::center;
        text->lineWidth = RVDeviceData::ratioAdjustedBaseWidth() * 0.82f;
        text->setString(std::string(name) + " DEFEATED", Palette::font_heading, color);
        text->object().setLocalScale(1.33f);
        text->object().setPosition(strip->object().position() + offset);
        text->object().setParent(&strip->object());
    };
    write(Palette::gcol_btnOrange, {0.0f, 0.0f, -2.0f});
    write(Palette::gcol_deepBlue, {0.0f, -3.0f, -1.0f});  // its shadow: the ground may be bright
}

void BossBanner::onStep() {
    if (!strip) return;
    constexpr float darkness = 0.33f;
    secondsLeft -= RVTime::deltaTime;
    opacity += ((secondsLeft > 0.0f ? darkness : 0.0f) - opacity) * RVTime::delta10;
    if (secondsLeft <= 0.0f && opacity < 0.01f)
        strip->destruct();
    else
        RVMeshUtil::setMeshColorOnGameObject(strip->object(), {0.0f, 0.0f, 0.0f, opacity});
}

void BossBanner::onClose() {
    if (strip) strip->destruct();
}
