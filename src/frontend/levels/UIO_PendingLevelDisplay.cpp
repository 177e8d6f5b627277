/*
 * Types out a mission's briefing before the emblem and the slowly turning planet of its world.
 * initDisplay asks the driver for the current map, so that has to be chosen beforehand. It creates
 * the world and then the lines, where _ystack and _delayStack carry place and time from one
 * CreateString to the next. The order of the calls is therefore the order on the screen and in
 * time. onStep turns the planet.
 */
#include "frontend/levels/UIO_PendingLevelDisplay.h"

#include <fmt/format.h>

#include "driver/GE_Main.h"
#include "engine/math/Random.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/tools/RVTime.h"
#include "framework/tools/RVTools.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/levels/Worlds.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/EnumNames.h"

namespace {

constexpr std::string_view rule = "------------------------------------------------";

// Weather and wifi are drawn as a pair, so that the two lines suit each other.
struct Outlook {
    std::string_view weather, wifi;
};
constexpr Outlook outlooks[] = {
    {"WEATHER: CLOUDY WITH A CHANCE OF RAIN", "WIFI: PATCHY"},
    {"WEATHER: CLEAR. GOOD BEACH WEATHER", "WIFI: A-OK"},
    {"WEATHER: GIB STORM INBOUND", "WIFI: NO CHANCE"},
};

}  // namespace

void UIO_PendingLevelDisplay::initDisplay() {
    const GROUND_TEXTURE world = BruntkeepAssets::instance()->GetTextureByName(GE_Main::instance()->currentMap);
    createWorld(world);

    _ystack = 40.0f;
    _delayStack = 0.5f;
    constexpr float pause = 0.7f;
    const Outlook& outlook = outlooks[RVTools::randomIndex(std::size(outlooks))];
    CreateString("CONNECTING..........");
    CreateString("OPENING TRANS-DIMENSIONAL RIFT...");
    CreateString("LOCATING DESTINATION...", true);
    CreateString(rule);
    CreateString(RVTools::ToUpper(nameOf(world)) + " DIMENSION LOCATED. RIFT OPEN");
    CreateString(rule, true);
    // Comes on top of the usual 0.1 seconds between lines, so the next line begins 0.8 seconds
    // after the last one.
    _delayStack += pause;
    CreateString("BRIEF: DESTROY PROBABLE THREAT");
    CreateString(fmt::format("CONTRACT VALUE: ${},000,000,000", Random::below(10, 100)));
    CreateString(outlook.weather);
    CreateString(outlook.wifi);
    CreateString("TIME FRAME: ASAP", true);
    _delayStack += pause;
    CreateString("ARE YOU READY?");
}

void UIO_PendingLevelDisplay::createWorld(GROUND_TEXTURE world) {
    RVBaseObject* emblem = createEmblem(*uiScreen(), world, 672.0f);
    emblem->object().setParent(&object());
    emblem->object().setLocalPosition({0.0f, 0.0f, -2.0f});

    const Template* prefab = GE_GameData::GetPlanetPrefab(world);
    // A world without a planet shows its emblem alone. _planet stays null, which onStep checks,
    // and the text is written all the same.
    if (!prefab) return;
    _planet = uiScreen()->createObjectFromPrefab(*prefab);
    _planet->object().setParent(&object());
    const float width = uiScreen()->width(), height = uiScreen()->height();
    // On a screen of 1000 by 600 the planet stands 200 to the right and 40 below the middle; on
    // one of 600 by 1000 it is centred and 250 below.
    const Vec2 place = width > height ? Vec2(0.2f * width, -40.0f) : Vec2(0.0f, -0.25f * height);  // clear of the text
    _planet->object().setLocalPosition(Vec3(place, -450.0f));
    _planet->object().setLocalEuler({0.0f, 200.0f, 0.0f});  // it looks at the player, and then away
}

void UIO_PendingLevelDisplay::CreateString(std::string_view text, bool trailingLineSpace) {
    const RVSpriteString& line =
        addText(*this, text, {uiScreen()->leftBorder() + 50.0f, uiScreen()->topBorder() - _ystack},
                {.font = Palette::font_body, .color = Palette::white});
    constexpr float betweenLetters = 0.001f, betweenLines = 0.1f;  // seconds
    UI_Transition_Item::TemplateTextSlide(*line.object().child(0), betweenLetters, _delayStack);
    // A blank line is made by counting the line twice: one 30 high takes 35 units, or 70 with the
    // blank.
    _ystack += (line.stringHeight() + 5.0f) * (trailingLineSpace ? 2.0f : 1.0f);
    _delayStack += betweenLines;
}

void UIO_PendingLevelDisplay::onStep() {
    if (!_planet) return;
    constexpr float degreesPerSecond = 5.0f;
    // angleAxis needs an axis of length 1.
    const Vec3 axis = glm::normalize(Vec3(1.0f, 0.7f, 0.1f));
    SceneObject& planet = _planet->object();
    // Multiplied from the right, the turn is about the planet's own axis and not its parent's. At
    // 5 degrees a second it takes 72 seconds to come round.
    planet.setLocalRotation(planet.localRotation() *
                            glm::angleAxis(degreesPerSecond * RVTime::deltaTimeUI * radiansPerDegree, axis));
}
