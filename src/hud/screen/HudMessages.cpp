#include "hud/screen/HudMessages.h"

#include <algorithm>

#include "battle/core/heroes/GE_BaseActiveAbility.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "engine/log/Log.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Palette.h"
#include "framework/tools/RVTime.h"
#include "gamedata/kinds/Product.h"
#include "hud/screen/UI_Screen_Gameplay.h"

namespace {

std::string withTrademark(std::string text) {
    constexpr std::string_view company = "REVURIZA";
    for (size_t at = text.find(company); at != std::string::npos; at = text.find(company, at))
        text.insert(at += company.size(), Product::TM());
    return text;
}

const GE_BaseActiveAbility* readiedAbility() { return GE_SubSys_UnitManager::instance()->getPreppedAbility(); }

}  // namespace

void HudMessages::onOpen() {
    current = waiting = {};
    writtenText.clear();
    opacity = 0.0f;

    panel = screen.createSpriteNamed("gHudMsgPanel");
    panel->object().setLocalPosition({0.0f, screen.bottomBorder() + panel->h2() + 10.0f, -250.0f});
    screen.keepAtEdge(*panel, {0.0f, -1.0f});
    label = screen.createCustomObject<RVSpriteString>("HUD msg");
    label->vertAlignment = stringVerticalAlignment::center;
    label->lineWidth = panel->w() - 110.0f;
    label->object().setParent(&panel->object());
    label->object().setLocalPosition({56.0f - panel->w2(), 0.0f, -5.0f});
    panel->object().setActive(false);
}

void HudMessages::setCustomHUDMSG(std::string_view text, float seconds) {
    logInfo("setCustomHUDMSG > {} inMSGTime: {}", text, seconds);
    UID_HUDMSG message{.lifespan = seconds, .msg = withTrademark(std::string(text))};
    for (UID_HUDMSG* known : {&current, &waiting}) {
        if (known->msg != message.msg || known->lifespan <= 0.0f) continue;
        known->lifespan = std::max(known->lifespan, seconds);
        return;
    }
    if (!hasRoom()) current.lifespan = 0.0f;
    (hasRoom() ? current : waiting) = std::move(message);
}

bool HudMessages::hasRoom() const { return !hasCustomHUDMSG() && (!isVisible() || readiedAbility()); }

void HudMessages::onStep() {
    if (!panel) return;
    const bool hasText = showText();
    if (current.willAutoExpire) current.lifespan -= RVTime::deltaTime;
    if (current.lifespan < 0.0f) current.msg.clear();
    fade(hasText);
    if (hasRoom()) current = std::exchange(waiting, {});
}

bool HudMessages::showText() {
    if (hasCustomHUDMSG())
        write(current.msg);
    else if (const GE_BaseActiveAbility* ability = readiedAbility())
        write(ability->requiresTarget ? ability->preppedDescription : ability->getSkillDescription());
    else
        return false;
    return true;
}

// The panel has room for two lines: what is longer is written smaller.
void HudMessages::write(const std::string& text) {
    if (text == writtenText) return;
    writtenText = text;
    label->setString(text, Palette::font_subHeading, Palette::white);
    if (label->lines().size() <= 2) return;
    label->clearString();
    label->setString(text, Palette::font_body, Palette::white);
}

void HudMessages::fade(bool in) {
    constexpr float speed = 5.0f;  // a fifth of a second
    const float before = opacity;
    opacity = std::clamp(opacity + (in ? speed : -speed) * RVTime::deltaTime, 0.0f, 1.0f);
    if (opacity == before) return;
    panel->object().setActive(isVisible());
    const Color color{1.0f, 1.0f, 1.0f, opacity};
    RVMeshUtil::setMeshColorOnGameObject(panel->object(), color);
    label->setColor(color);
}
