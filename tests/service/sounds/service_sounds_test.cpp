// The service's interface by ear: everything is asked while the game stands still.
#include "audio/SoundStage.h"
#include "engine/scene/Classes.h"
#include "engine/time/Time.h"
#include "service/sounds/CVPlusAudioCues.h"
#include "service/sounds/ControlSounds.h"
#include "service/sounds/ServiceSoundClasses.h"

using testing::ElementsAre;

namespace {

// Fixture for the service's sounds. Its constructor registers the classes before make() reads a
// template that names them, and sets the "pause" factor to 0, so every sound a test hears was
// started at time scale 0.
struct ServiceSounds : SoundStage {
    ServiceSounds() {
        registerServiceSoundClasses();
        pause.set(0.0f);
    }

    // Components come into the scene by way of a real template file, as in the game. The counter
    // gives each call a file of its own (templates/1, templates/2), and the short run lets the
    // components start before a test uses them. A component may already have removed itself by
    // then, though the object is still returned.
    SceneObject& make(std::string_view components) {
        const std::string path = fmt::format("templates/{}", ++count);
        write(path + ".xml", fmt::format("<object>{}</object>", components));
        SceneObject& made = Template::named(path).copy();
        run(0.1f);
        return made;
    }
    // Takes the names first and then lets a second pass, so that a short sound has ended before
    // the next one is asked for. Use heard() instead where the playing source is still needed.
    std::string heardOnce() {
        std::string names = heard();
        run(1.0f);
        return names;
    }

    TimeScaleFactor pause{"pause"};
    int count = 0;
};

TEST_F(ServiceSounds, ComeFromTheMainMenu) {
    SceneObject& menu = SceneObject::create("menu");
    menu.setPosition({3, 4, 5});
    make(R"(<CVPlusAudioCues buttonMail="a" buttonToggle="b"/>)");
    CVPlusAudioCues::PlayButtonMail();
    EXPECT_EQ(heardOnce(), "a");
    // From here on a cue is played at the menu's position, which the last line checks on the
    // source itself.
    CVPlusAudioCues::place = menu;
    CVPlusAudioCues::PlayButtonToggle();
    // This is heard() and not heardOnce(), because the source must still be there to be looked at.
    // The ASSERT keeps front() from being called on an empty list.
    ASSERT_EQ(heard(), "b");
    EXPECT_EQ(sources().front()->object().position(), Vec3(3, 4, 5));
}

TEST_F(ServiceSounds, TellWhichCueIsMissing) {
    make("<CVPlusAudioCues/>");
    const LogCapture log;
    CVPlusAudioCues::PlayKeyboardEnter();
    CVPlusAudioCues::PlayKeyboardGeneric();
    CVPlusAudioCues::PlayButtonNavigate();
    CVPlusAudioCues::PlayButtonToggle();
    CVPlusAudioCues::PlayButtonGeneric();
    CVPlusAudioCues::PlayButtonOpenUI();
    CVPlusAudioCues::PlayButtonCloseUI();
    CVPlusAudioCues::PlayButtonCloseBackCancelNo();
    CVPlusAudioCues::PlayButtonMail();
    // ElementsAre compares whole texts in the order of the calls, so the double space in the two
    // keyboard messages and the changing capitals are part of what is expected.
    EXPECT_THAT(log.texts(LogLevel::Error),
                ElementsAre("CVPSoundCue  missing: KeyboardEnter", "CVPSoundCue  missing: KeyboardGeneric",
                            "CVPSoundCue missing: ButtonNavigate", "CVPSoundCue missing: ButtonToggle",
                            "CVPSoundCue missing: ButtonGeneric", "CVPSoundCue missing: buttonOpenUI",
                            "CVPSoundCue missing: buttonCloseUI", "CVPSoundCue missing: buttonCloseBackCancelNo",
                            "CVPSoundCue missing: buttonMail"));
    EXPECT_EQ(heard(), "");
}

TEST_F(ServiceSounds, GiveTheKeyboardItsKeys) {
    const CVPlusAudioCues* first =
        make(R"(<CVPlusAudioCues keyboardGeneric="a" keyboardEnter="b"/>)").get<CVPlusAudioCues>();
    SceneObject& keyboard = SceneObject::create("keyboard");
    KeyboardSounds::pressKey(keyboard);
    EXPECT_EQ(heardOnce(), "a");
    KeyboardSounds::pressDone(keyboard);
    EXPECT_EQ(heardOnce(), "b");

    // The second set of cues is gone by the time make() returns, while its object stays and
    // Instance() still gives the first. Its keyboardGeneric has replaced the first one's all the
    // same, so the key now sounds "c" instead of "a".
    SceneObject& second = make(R"(<CVPlusAudioCues keyboardGeneric="c"/>)");
    EXPECT_FALSE(second.get<CVPlusAudioCues>());
    EXPECT_EQ(CVPlusAudioCues::Instance(), first);
    KeyboardSounds::pressKey(keyboard);
    EXPECT_EQ(heardOnce(), "c") << "it told the keyboard before it went";
}

TEST_F(ServiceSounds, AnswerButtonsAndToggles) {
    // The handlers are called directly, without a click. The two components without a sound are
    // there to be loaded beside the others.
    SceneObject& control = make(R"(<AudioButtonClick buttonSound="a"/><AudioCheckboxToggle toggleSound="b"/>
                                   <AudioButtonClick/><AudioCheckboxToggle/>)");
    control.get<AudioButtonClick>()->onClicked();
    EXPECT_EQ(heardOnce(), "a");
    control.get<AudioCheckboxToggle>()->onChanged();
    EXPECT_EQ(heardOnce(), "b");
}

TEST(GameServiceSounds, AreAllThere) {
    registerAudioClasses();
    registerServiceSoundClasses();
    // The sound table outlives a single engine, so it is emptied here for a fresh look at the real
    // content, and again at the end for the tests that follow.
    SoundTable::forgetAll();
    const LogCapture log;
    {
        // The block ends the engine's life before the log is read, so errors and warnings from
        // shutting down count as well.
        Engine engine({.contentFolder = CONTENT_DIR, .fixedStep = true});
        Template::named("templates/service/sounds").copy();
        engine.runFrame();
        CVPlusAudioCues::PlayButtonOpenUI();
        CVPlusAudioCues::PlayButtonMail();
        CVPlusAudioCues::PlayKeyboardGeneric();
        // All three cues were asked for within one frame, so they must play side by side and not
        // cut each other off.
        EXPECT_EQ(std::ranges::count_if(Scene::findAll<AudioSource>(), &AudioSource::isPlaying), 3);
    }
    EXPECT_THAT(log.texts(LogLevel::Error), testing::IsEmpty());
    EXPECT_THAT(log.texts(LogLevel::Warning), testing::IsEmpty());
    SoundTable::forgetAll();
}

}  // namespace
