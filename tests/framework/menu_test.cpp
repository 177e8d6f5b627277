// How screens come and go, and what the base of all screens offers them.
#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "engine/platform/Window.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Template.h"
#include "framework/MenuStage.h"
#include "framework/Stage.h"

using testing::ElementsAre;

namespace {

// A screen that writes down when it opens and closes, with its key in front, so that tests can
// compare the order of events across screens.
struct Diary : RVUIScreenBase {
    void createScreenArrangement() override { note("opens " + _customInputVal); }
    void closeScreen() override { note("closes"), RVUIScreenBase::closeScreen(); }
    void note(const std::string& what) const { entries.push_back(screenKey + " " + what); }

    // Shared by all diaries and the event hook, and it outlives a test, so the fixture has to
    // empty it.
    inline static std::vector<std::string> entries;
};

class Menus : public testing::Test {
protected:
    explicit Menus(const EngineOptions& options = {.width = 1024, .height = 768})
        : stage(options, {MenuStage::entry<Diary>("first"), MenuStage::entry<Diary>("second")}) {
        gameHooks().logEvent = [](std::string_view name) { Diary::entries.emplace_back(name); };
        stage.open("first");
        // Comes after the first screen has opened, so a test sees just the events that it causes
        // itself.
        Diary::entries.clear();
    }

    RVUIScreenBase& screen() { return *stage.menus.getCurrentScreen(); }

    MenuStage stage;
};

TEST_F(Menus, ChangeScreensAfterTwoFrames) {
    stage.menus.openUIScreen("first");
    // Replaces the request before it, which hasn't been carried out yet: the first screen closes
    // once and doesn't open again.
    stage.menus.openUIScreen("second", "hello");
    // The old screen is hidden at once, but its closeScreen() runs in the second frame, right
    // before the new one opens.
    EXPECT_FALSE(screen().object().isActive());
    EXPECT_TRUE(stage.menus.Loading());
    stage.run(1);
    EXPECT_THAT(Diary::entries, testing::IsEmpty());
    stage.run(1);
    EXPECT_FALSE(stage.menus.Loading());
    EXPECT_THAT(Diary::entries, ElementsAre("first closes", "second opens hello", "UI - second"));
    EXPECT_TRUE(stage.menus.uiCam->isAwake());
}

TEST_F(Menus, AnUnknownScreenLeavesNone) {
    const LogCapture log;
    stage.menus.openUIScreen("typo");
    stage.run(2);
    EXPECT_THAT(Diary::entries, ElementsAre("first closes"));
    // The old screen is closed even though nothing can take its place, so getCurrentScreen() may
    // be null.
    EXPECT_EQ(stage.menus.getCurrentScreen(), nullptr);
    EXPECT_TRUE(log.has("_uiScreens doesn't contain key: typo"));
    stage.menus.openUIScreen("second");
    EXPECT_FALSE(stage.menus.Loading());  // nobody has to leave
    stage.run(2);
    EXPECT_EQ(screen().screenKey, "second");
}

TEST_F(Menus, ShareOneBackground) {
    stage.menus.CreateBG();
    // The Ref turns false when the object is destroyed, and the test relies on that. The plain
    // reference to the sprite mustn't be used after DestructBG(false).
    const Ref<SceneObject> background = stage.menus.object().find("gameSprite_gBG");
    const RVBaseObject& sprite = *background->get<RVBaseObject>();
    EXPECT_NEAR(sprite.w(), 1.1f * 1024, 0.1f);
    // With true the background is only hidden, and CreateBG() shows the same sprite again. With
    // false it is destroyed and the next call makes a new one.
    stage.menus.DestructBG(true);
    EXPECT_FALSE(sprite.visible());
    stage.menus.CreateBG();
    EXPECT_TRUE(sprite.visible());
    stage.menus.DestructBG(false);
    EXPECT_FALSE(background);
    stage.menus.CreateBG();
    EXPECT_TRUE(stage.menus.object().find("gameSprite_gBG"));
}

TEST_F(Menus, HaveABackgroundThatFillsScreensOfAnyShape) {
    for (const auto& [width, height] : {std::pair(2400, 1080), {1092, 984}, {800, 1200}}) {
        SCOPED_TRACE(testing::Message() << width << " x " << height);
        Window::resize(width, height);
        stage.run(1);
        stage.menus.ResetUICameras();
        // Destroyed and not just hidden, so that the background is made anew for the new size of
        // the window.
        stage.menus.DestructBG(false);
        stage.menus.CreateBG();
        const RVBaseObject& sprite = *stage.menus.object().find("gameSprite_gBG")->get<RVBaseObject>();
        // The sprite is measured in layout units, and UIScale() turns them into pixels to compare
        // with the window.
        EXPECT_GE(sprite.w() * UI_MenuSystem::UIScale(), static_cast<float>(width));
        EXPECT_GE(sprite.h() * UI_MenuSystem::UIScale(), static_cast<float>(height));
    }
}

TEST_F(Menus, WhatIsCreatedLaterLiesNearer) {
    screen().openScreen();
    // Depths start at -1 when a screen opens, and each new object lies 0.5 nearer than the last
    // one.
    for (const float z : {-1.0f, -1.5f, -2.0f}) EXPECT_EQ(screen().createSpriteNamed("gBtnClose")->lz(), z);
    struct Part : RVBaseObject {
        void destruct() override { Diary::entries.emplace_back("part goes"), RVBaseObject::destruct(); }
    };
    screen().createCustomObject<Part>("part");
    // Opening again destructs what was created before and starts the depths anew, so the next
    // sprite is back at -1.
    screen().openScreen();  // again
    EXPECT_THAT(Diary::entries, testing::Contains("part goes"));
    EXPECT_EQ(screen().createSpriteNamed("gBtnClose")->lz(), -1);
}

TEST_F(Menus, LayoutsSayWhereThingsGo) {
    const TestContent content;
    content.write("templates/layout.xml",
                  "<object name=\"layout\"><object name=\"box\" position=\"10 20 0\" scale=\"200 50 1\"/>"
                  "<object name=\"place\" position=\"-30 0 0\"/></object>");
    // Templates are looked up in this folder from here on, so the layout has to be written before
    // it is asked for.
    Resources::setFolder(content.folder());

    const LogCapture log;
    screen().initLayoutDictionaryFromTransform(Template::named("templates/layout"));
    EXPECT_EQ(screen().getLayoutObjectWidth("box"), 200);
    // An unknown name gives a width of 100 and an error in the log, so a screen can still be
    // built.
    EXPECT_EQ(screen().getLayoutObjectWidth("typo"), 100);
    RVBaseObject& placed = *screen().createCustomObject<RVBaseObject>("placed");
    screen().setObjTransformFromLayoutObj(placed.object(), "box", RVUIScreenBase::ALIGNMENT_RIGHT);
    // The box has its middle at 10 and is 200 wide, so its right edge is at 110. Its scale is its
    // size and isn't passed on to the placed object.
    EXPECT_EQ(Vec2(placed.object().position()), Vec2(110, 20));
    EXPECT_EQ(placed.object().scale(), Vec3(1));
    EXPECT_EQ(screen().transferLayoutObjectToScreenObject("place")->x(), -30);
    EXPECT_EQ(screen().transferLayoutObjectToScreenObject("typo"), nullptr);

    // The key of the box is still known at this second use, but its object is gone, which gives
    // another message than a key that never existed.
    screen().setObjTransformFromLayoutObj(placed.object(), "box", {});
    screen().setObjTransformFromLayoutObj(placed.object(), "typo", {});
    EXPECT_THAT(
        log.texts(LogLevel::Error),
        ElementsAre("#### ERROR: getLayoutObjectWidth() > failed to find a layout object nameed: typo",
                    "#### ERROR: transferLayoutObjectToScreenObject() > failed to find a layout object nameed: typo",
                    "setObjTransformFromLayoutObj > inLayoutObj has been destroyed or was never assigned",
                    "setObjTransformFromLayoutObj > _layoutObjects doesn't contain key: typo"));
}

TEST_F(Menus, BadgesSitOnACorner) {
    struct Badge : RVBaseObject {
        void InitNotificationCircle(RVBaseObject& marked, int number) {
            object().setParent(&marked.object());
            shown = number;
        }
        int shown = 0;
    };
    RVBaseObject& portrait = *screen().createCustomObject<RVBaseObject>("portrait");
    portrait.object().setPosition({100, 100, -10});
    portrait.setW(60);
    portrait.setH(40);
    const Badge& badge = *screen().setNotificationOnObject<Badge>(portrait, 3, false, true);
    EXPECT_EQ(badge.shown, 3);
    // The lower right corner of the portrait is at 100 + 30 and 100 - 20. The badge sits 5 units
    // inside it both ways, at 125 and 85, and 25 nearer than the portrait. Though the badge is a
    // child, position() doesn't count from its parent.
    EXPECT_EQ(badge.object().position(), Vec3(125, 85, -35));
}

TEST_F(Menus, ButtonsAreAsLargeAsToldAndLabelledInTheMiddle) {
    RVBaseObject& panel = *screen().createCustomObject<RVBaseObject>("panel");
    panel.setW(400);
    const RVBaseObject& half = *screen().createFittedLabeledRectangularBtn("BUY", panel, {.isHalf = true, .inset = 20});
    // Half of the panel's 400 less the inset of 20.
    EXPECT_NEAR(half.w(), 180, 0.01f);
    EXPECT_EQ(half.object().parent(), &panel.object());
    const RVBaseObject& label = *half.object().find("customObj_btnLabel")->get<RVBaseObject>();
    // The borders add up to twice the middle of the label, so the middles can be compared without
    // knowing how wide the text is.
    EXPECT_NEAR(label.borderLeft() + label.borderRight(), 2 * half.x(), 0.01f);
}

class MenusOnAPhone : public Menus {
protected:
    // Leaves 100 pixels free on the left and right, and 40 of the height.
    MenusOnAPhone() : Menus({.width = 1200, .height = 540, .safeArea = Rect{100, 0, 1000, 500}}) {}
};

TEST_F(MenusOnAPhone, MeasureWhatIsFreeOfNotches) {
    constexpr float scale = 540 / 768.0f;
    EXPECT_FLOAT_EQ(UI_MenuSystem::UIScale(), scale);
    // The plain measures are those of the safe area, in units: 1000 pixels are about 1422, and the
    // borders are half its size away from the middle. The real ones take the whole screen, so its
    // right border is at 600 pixels, about 853 units, and its height is the full 768.
    EXPECT_FLOAT_EQ(screen().width(), 1000 / scale);
    EXPECT_FLOAT_EQ(screen().leftBorder(), -500 / scale);
    EXPECT_FLOAT_EQ(screen().topBorder(), 250 / scale);
    EXPECT_FLOAT_EQ(screen().realRightBorder(), 600 / scale);
    EXPECT_FLOAT_EQ(screen().realHeight(), 768);
}

}  // namespace
