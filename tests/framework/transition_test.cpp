/*
 * Plays UI_Transition_Item on a real Stage and compares an element's place, scale and colour with
 * what they should be at chosen moments. The fixture writes a sheet with one sprite, loads it and
 * hands out red elements made from it. A test gives such an element a transition, triggers it and
 * then lets the engine run frame by frame, so time passes only through those frames. The tests
 * count on a frame lasting a sixtieth of a second, and they pick their moments between the edges
 * of a delay or a movement, not on them.
 */
#include <gmock/gmock.h>

#include "framework/Stage.h"
#include "framework/screens/UI_Transition_Item.h"

using testing::ElementsAre;

namespace {

constexpr int second = 60;  // in frames

class Transitions : public testing::Test {
protected:
    // The sheet has to be written before the stage starts and loaded before a sprite is made from
    // it. withSprite writes it while the stage's argument is evaluated, and the body loads it once
    // the stage stands.
    Transitions() : stage(withSprite(content)) { RVAtlasLoader::loadSheet("spritesheets/", "sheet", false); }

    SceneObject& addElement(Vec3 place = {}) {
        RVBaseObject& sprite = *stage.root.createSpriteNamed("icon");
        sprite.object().setLocalPosition(place);
        sprite.meshRenderer()->mesh->setColor(red);
        return sprite.object();
    }
    void run(float seconds) {
        // Rounds to whole frames, since a float product may fall just short of one: 0.55 s has to
        // give 33 frames, and cutting off could give 32.
        for (int frame = 0; frame < std::lround(seconds * second); ++frame) stage.engine.runFrame();
    }
    static Color colorOf(const SceneObject& element) { return element.get<MeshRenderer>()->mesh->colors()[0]; }
    static void trigger(const SceneObject& element) { UI_Transition_Item::Trigger(element, eTriggerType::intro); }

    static constexpr Color red{1, 0, 0, 1}, white{};
    // Has to stay above the stage: members are made in this order, and the stage's initializer
    // already uses the content.
    TestContent content;
    Stage stage;

private:
    static const std::filesystem::path& withSprite(const TestContent& content) {
        content.writeSheet("sheet", "<SubTexture name=\"icon\" x=\"0\" y=\"0\" width=\"20\" height=\"10\"/>");
        return content.folder();
    }
};

TEST_F(Transitions, SlideAndFadeIn) {
    SceneObject& element = addElement({100, 50, -3});
    // Waits 0.5 s, then takes 0.2 s to come from 8 units to the left and from half its size, so it
    // is there at 0.7 s. The checks fall at the start, at 0.4 s in the wait, at 0.6 s on the way
    // and at 0.8 s.
    element.add<UI_Transition_Item>().SetFadeMove(0.5f, {8, 0}, 0.5f, 0.2f);
    trigger(element);
    EXPECT_EQ(element.localPosition(), Vec3(92, 50, -3));
    EXPECT_EQ(element.localScale(), Vec3(0.5f));
    EXPECT_EQ(colorOf(element).a, 0);
    run(0.4f);
    EXPECT_EQ(colorOf(element).a, 0);
    run(0.2f);
    EXPECT_GT(colorOf(element).a, 0.1f);
    EXPECT_LT(element.localScale().x, 1);
    run(0.2f);
    EXPECT_EQ(element.localPosition(), Vec3(100, 50, -3));
    EXPECT_EQ(element.localScale(), Vec3(1));
    EXPECT_EQ(colorOf(element), red);

    UI_Transition_Item::Trigger(element, eTriggerType::outro);
    // The outro ends where the intro began. It doesn't serve the intro's whole wait of 0.5 s
    // again, or it would not be over by now.
    run(0.4f);
    EXPECT_EQ(element.localPosition(), Vec3(92, 50, -3));
    EXPECT_EQ(colorOf(element).a, 0);
}

TEST_F(Transitions, TellHowLongTheyTake) {
    UI_Transition_Item& item = addElement().add<UI_Transition_Item>();
    item.SetFadeMove(0.1f, {}, 1, 0.2f);
    // The answer has to cover the move that ends later: the first is over after 0.1 + 0.2 = 0.3 s,
    // this one after 0.4 + 0.2 = 0.6 s.
    item.SetFadeMove(0.4f, {}, 1, 0.2f);
    EXPECT_FLOAT_EQ(item.Trigger(eTriggerType::intro), 0.6f);
    EXPECT_FLOAT_EQ(item.Trigger(eTriggerType::outro), 0.25f);
    UI_Transition_Item::triggerTransitions = false;
    EXPECT_EQ(item.Trigger(eTriggerType::intro), 0);
}

TEST_F(Transitions, LeaveNothingHalfDone) {
    const float moments[] = {0.1f, 0.55f, 0.75f};  // before, while and after it moves
    for (const float moment : moments) {
        SceneObject& sliding = addElement({100, 50, 0});
        // On its way from 0.5 s to 0.71 s, which the three moments are chosen around.
        sliding.add<UI_Transition_Item>().SetFadeMove(0.5f, {0, 42}, 0, 0.21f);
        SceneObject& pulsing = addElement();
        pulsing.add<UI_Transition_Item>().SetPulse(0, 2, 1, 0.1f, true);
        trigger(sliding);
        trigger(pulsing);
        run(moment);
        // Somebody else moves the element while it pulses. A pulse changes only the scale, so
        // ending it must restore the scale and leave this new place alone.
        pulsing.setLocalPosition({0, 7, 0});
        for (const SceneObject* element : {&sliding, &pulsing}) UI_Transition_Item::Destroy(*element);
        // Anything that still animated the elements after Destroy would show within this second.
        run(1);
        EXPECT_EQ(sliding.localPosition(), Vec3(100, 50, 0)) << moment;
        EXPECT_EQ(pulsing.localPosition(), Vec3(0, 7, 0)) << moment;
        for (const SceneObject* element : {&sliding, &pulsing}) {
            EXPECT_EQ(element->localScale(), Vec3(1)) << moment;
            EXPECT_EQ(colorOf(*element), red) << moment;
            EXPECT_FALSE(element->get<UI_Transition_Item>());
        }
    }
}

TEST_F(Transitions, ShowAnElementThatWasHiddenOnItsWay) {
    SceneObject& element = addElement({100, 50, 0});
    element.add<UI_Transition_Item>().SetFadeMove(0.5f, {0, 42}, 0, 0.21f);
    trigger(element);
    run(0.1f);
    // Hidden after 0.1 s, still in its wait. Once shown again it gets only another 0.1 s, far less
    // than the 0.71 s of the whole move, so it has to be at its end instead of taking up the move
    // where it stopped.
    element.setActive(false);
    run(1);
    element.setActive(true);
    run(0.1f);
    EXPECT_EQ(element.localPosition(), Vec3(100, 50, 0));
    EXPECT_EQ(element.localScale(), Vec3(1));
    EXPECT_EQ(colorOf(element), red);
}

TEST_F(Transitions, PulseForGood) {
    SceneObject& element = addElement();
    // The first peak comes after the delay, one wait and half a pulse: 0.5 + 1 + 0.1 = 1.6 s, and
    // a little more for whole frames. The next follow 1.2 s apart, near 2.8 s and 4 s, and a
    // fourth would come after the 5 s that are watched.
    element.add<UI_Transition_Item>().SetPulse(0.5f, 1.5f, 0.2f, 1, true);
    trigger(element);
    float last = 1;
    bool wasGrowing = false;
    std::vector<float> peaks;  // in seconds
    for (int frame = 1; frame <= 5 * second; ++frame) {
        if (frame == 2 * second) trigger(element);  // which it need not hear
        stage.engine.runFrame();
        const float scale = element.localScale().x;
        if (wasGrowing && scale < last) peaks.push_back(static_cast<float>(frame) / second);
        // Frames in which the scale stands still leave the flag as it was, so a top that lasts
        // several frames still counts once, when the scale first falls.
        if (scale != last) wasGrowing = scale > last;
        last = scale;
    }
    ASSERT_EQ(peaks.size(), 3);
    EXPECT_NEAR(peaks[0], 1.64f, 0.05f);
    EXPECT_NEAR(peaks[2] - peaks[1], 1.2f, 0.05f);  // each wait ends with a frame
}

TEST_F(Transitions, FlashOnce) {
    SceneObject& element = addElement();
    element.add<UI_Transition_Item>().SetFadeMove(0, {}, 1, 0);  // a second one, as buttons in a header have it
    // The flash is due after 0.6 s, so the looks at 0.5 s, 0.7 s and 1 s fall before, into and
    // after it.
    UI_Transition_Item::TemplateButton(element, true, 0.6f);
    trigger(element);
    run(0.5f);
    EXPECT_EQ(colorOf(element), red);
    run(0.2f);
    EXPECT_EQ(colorOf(element), white);
    EXPECT_GT(element.localScale().x, 1);
    run(0.3f);
    EXPECT_EQ(colorOf(element), red);
    EXPECT_EQ(element.localScale(), Vec3(1));
}

// The order in which elements arrive, as the times at which they are half there.
TEST_F(Transitions, GroupsComeFromTheTopOrTheLeft) {
    // The longer side decides the direction. The row is 200 wide and 20 high, so it goes by x. The
    // square is 100 both ways and goes from the top, as from the left its order would be 0, 2, 1.
    const struct {
        std::string_view what;
        std::vector<Vec3> places;
        std::vector<size_t> order;
    } cases[] = {
        {"a column", {{0, -100, 0}, {0, 100, 0}, {50, 0, 0}}, {1, 2, 0}},
        {"a row", {{100, 0, 0}, {-100, 10, 0}, {0, 20, 0}}, {1, 2, 0}},
        {"a square", {{0, 0, 0}, {100, 100, 0}, {50, 50, 0}}, {1, 2, 0}},
    };
    for (const auto& [what, places, order] : cases) {
        UI_Transition_Item::Elements group;
        for (const Vec3& place : places) group.push_back(&addElement(place));
        UI_Transition_Item::SetGroupFadeMove(group, 0.1f, 0.5f, {}, 0, 0.1f);
        for (const SceneObject* element : group) trigger(*element);
        std::vector<size_t> arrived;
        for (int frame = 0; frame < 2 * second; ++frame) {
            run(1.0f / second);
            for (size_t index = 0; index < group.size(); ++index)
                if (group[index]->localScale().x > 0.5f && std::ranges::find(arrived, index) == arrived.end())
                    arrived.push_back(index);
        }
        EXPECT_EQ(arrived, order) << what;
    }
}

TEST_F(Transitions, ElementsComeInFromTheNearestEdge) {
    const struct {
        Vec3 place;
        Vec2 start;
    } cases[] = {
        {{0, -300, 0}, {0, -324}}, {{0, 300, 0}, {0, 324}}, {{-500, 0, 0}, {-476, 0}}, {{500, 0, 0}, {476, 0}}};
    for (const auto& [place, start] : cases) {
        SceneObject& element = addElement(place);
        element.add<UI_Transition_Item>().SetFadeMove();
        trigger(element);
        // The start is 24 units from the place, but its side differs by axis: -300 in y starts
        // farther out at -324, -500 in x farther in at -476.
        EXPECT_EQ(Vec2(element.localPosition()), start);
    }
    SceneObject& content = addElement();
    UI_Transition_Item::TemplatePanelContent(eDir::lt, {&content});
    trigger(content);
    EXPECT_EQ(content.localPosition(), Vec3(40, 0, 0));
}

}  // namespace
