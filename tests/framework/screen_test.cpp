// One screen with a piece of everything that the framework draws.
#include <fstream>
#include <gmock/gmock.h>

#include "framework/MenuStage.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sprites/UIO_FilledSprite.h"
#include "framework/tools/RVTools.h"
#include "framework/widgets/UIO_TipBox.h"

namespace {

// The screen builds its content in createScreenArrangement and keeps a Ref to the frame and to the
// tip. The tests use it in two ways: they draw it and compare colours at fixed places, and they
// play touches on its buttons and watch the tip come and go. Places in the tests are tied to the
// positions set here, so the two have to change together.
struct BriefingScreen : RVUIScreenBase {
    void createScreenArrangement() override {
        UI_MenuSystem::instance()->CreateBG();

        frame = createCustomObject<UIO_SlicedPanel>("frame");
        frame->initObject("gFrameWithTitle", "BRIEFING", 560, 560, Palette::gcol_btnBlue, 0, 0, Palette::font_heading);

        auto* text = createCustomObject<RVSpriteString>("text");
        text->lineWidth = 300;
        text->setString(
            "The horde is on its way to the keep. Build towers, send heroes, and mind the crabs.\n"
            "REVURIZA wishes you a pleasant war!",
            Palette::font_body, Palette::gcol_btnBlue);
        // The parent comes first, then the position, because the position is meant relative to the
        // frame. The dial and the buttons follow the same order.
        text->object().setParent(&frame->object());
        text->object().setLocalPosition({-240, 150, -5});

        auto* dial = createCustomSprite<UIO_FilledSprite>("gIconEnergy");
        dial->object().setParent(&frame->object());
        dial->object().setLocalPosition({180, 100, -5});
        dial->object().setLocalScale(3);
        // The dial is filled to 0.7, so that both a filled and an empty part can be found near its
        // centre at (180, 100).
        dial->Fill(FillType::Radial360, 0.7f, true);

        addButton("UNLOCK", -130, Palette::gcol_btnOrange, [this] { openTip(); });
        addButton("LEAVE", 130, Palette::gcol_btnBlue, [] { UI_MenuSystem::instance()->openUIScreen("empty"); });

        UI_Transition_Item::TemplatePanel({&frame->object()});
        UI_Transition_Item::TemplateTextSlide(text->object());
    }

    // The button is placed within the frame, whose centre is the middle of the screen, so x and
    // -230 are also the places that the list of touches taps.
    void addButton(std::string_view label, float x, const Color& color, std::function<void()> act) {
        RVBaseObject* button = createLabeledRectangularBtn(label, {.color = color});
        button->object().setParent(&frame->object());
        button->object().setLocalPosition({x, -230, -10});
        onClick(*button, std::move(act), {.growth = 1.1f});
        UI_Transition_Item::TemplateButton(button->object(), true, 0.3f);
    }

    void openTip() {
        tip = createCustomObject<UIO_TipBox>("tip");
        // A smaller z is nearer to the viewer. At -350 the tip lies in front of the buttons at -10
        // and catches taps meant for LEAVE.
        tip->object().setLocalPosition({0, 0, -350});
        tip->setTip("NEW TOWER", "DEATHBEAMER",
                    "Turns whatever looks at it into a fond memory. Needs a nap after each shot.", "gIconEnergy");
        // This comes after setTip because the change can reach only those parts that exist when it
        // runs.
        RVTools::recursiveLayerChange(tip->object(), "RVUIMask");  // above the texts as well
    }

    // A Ref turns false when its object ends, which is how the touch test sees that the tip was
    // closed.
    Ref<UIO_SlicedPanel> frame;
    Ref<UIO_TipBox> tip;
};

// The second entry is a bare screen without content of its own. It gives LEAVE somewhere to go.
const std::vector<ScreenEntry> screens = {MenuStage::entry<BriefingScreen>("briefing"),
                                          MenuStage::entry<RVUIScreenBase>("empty")};

TEST(Screen, LooksTheSameOnAllDevices) {
    // The widths and heights stand for 4:3, 16:9 and 20:9, each with another density. The places
    // below are the same for all of them, so the layout must not depend on either.
    const struct {
        int width, height;
        float density;
    } devices[] = {{1024, 768, 72}, {1920, 1080, 400}, {2400, 1080, 420}};
    // The frame is 560 wide, so -279 lies one unit inside its left edge. The button places lie
    // beside the middle of each button, and the two dial places lie on either side of the cut.
    const struct {
        std::string_view what;
        Vec2 place;
        Color color;
    } views[] = {
        {"the frame's edge", {-279, 0}, Palette::gcol_btnBlue},
        {"its inside", {0, 0}, Color::fromBytes(6, 21, 53)},
        {"the orange button", {-200, -220}, Palette::gcol_btnOrange},
        {"the blue button", {60, -220}, Palette::gcol_btnBlue},
        {"the filled part of the dial", {183, 95}, Color::fromBytes(0, 255, 240)},
        {"its empty part", {176, 120}, Color::fromBytes(6, 21, 53)},
    };
    for (const auto& [width, height, density] : devices) {
        MenuStage stage({.display = Display::Offscreen, .width = width, .height = height, .density = density}, screens);
        auto& briefing = dynamic_cast<BriefingScreen&>(stage.open("briefing"));
        const Image picture = stage.draw(fmt::format("briefing_{}x{}", width, height));
        for (const auto& [what, place, color] : views) {
            const Color seen = MenuStage::colorAt(picture, place);
            // Alpha is left out. A distance of 0.1 allows one channel to be off by about 25 of 255
            // steps, or several channels by less each.
            const float difference = glm::distance(Vec3(seen.r, seen.g, seen.b), Vec3(color.r, color.g, color.b));
            EXPECT_LT(difference, 0.1f) << what << " at " << width << "x" << height << ": " << seen.r * 255 << " "
                                        << seen.g * 255 << " " << seen.b * 255;
        }
        // The tip is only drawn here; no colours are compared.
        briefing.openTip();
        stage.run(2);
        stage.draw(fmt::format("tip_{}x{}", width, height));
    }
}

TEST(Screen, IsPlayedFromAListOfTouches) {
    const std::string list = testing::TempDir() + "briefing.touches";
    // The first number of each line is a frame that also counts those used by open(). The runs of
    // 60, 110, 50 and 50 frames are cut so that each check falls between two entries. A longer or
    // shorter opening would move the checks, so the list and the runs belong together.
    std::ofstream(list) << "150  tap -130 -230                          # UNLOCK\n"
                           "200  tap 130 -230                           # LEAVE lies behind the tip\n"
                           "250  drag 0 -103 to 0 300 over 10           # off CLOSE again\n"
                           "300  tap 0 -103                             # CLOSE\n"
                           "350  tap 130 -230                           # LEAVE\n";
    MenuStage stage({.width = 1920, .height = 1080, .touches = list}, screens);
    int resumed = 0;
    gameHooks().resumeGame = [&] { ++resumed; };

    auto& briefing = dynamic_cast<BriefingScreen&>(stage.open("briefing"));
    EXPECT_FALSE(briefing.tip);
    stage.run(60);
    EXPECT_TRUE(briefing.tip);
    stage.run(110);
    EXPECT_TRUE(briefing.tip);
    // The drag starts on CLOSE but lets go elsewhere, so it must not count as a press. Only the
    // later tap closes the tip and resumes the game, once.
    EXPECT_EQ(resumed, 0);
    stage.run(50);
    EXPECT_FALSE(briefing.tip);
    EXPECT_EQ(resumed, 1);
    EXPECT_EQ(stage.menus.getCurrentScreen(), &briefing);
    stage.run(50);
    EXPECT_EQ(stage.menus.getCurrentScreen()->screenKey, "empty");
    EXPECT_FALSE(briefing.ScreenOpen());
    // The screen object itself outlives the change, but its content has to be gone. Inactive
    // objects are searched too, so parts that were merely hidden would fail the check.
    EXPECT_THAT(briefing.object().getAllBelow<RVBaseObject>(Search::InactiveToo), testing::IsEmpty());
}

}  // namespace
