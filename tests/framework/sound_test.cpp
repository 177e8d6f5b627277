/*
 * Tests the sound manager with recordings of known length that are written to a folder and loaded
 * from there. The engine takes fixed steps, so running 60 frames moves the sounds by one second
 * and the tests can say when each has to be over. They start sounds through the manager and then
 * read the audio source behind a name: whether it plays, where it stands and how loud it is. The
 * settings are static and outlive a test, and the fixture calls resetFramework before anything
 * else.
 */
#include <gmock/gmock.h>

#include "engine/audio/Recordings.h"
#include "engine/frame/Engine.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "framework/ResetFramework.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/storage/GE_Settings.h"

using testing::ElementsAre;

namespace {

constexpr int second = 60;  // in frames

class Sounds : public testing::Test {
protected:
    // The files have to be written before their folders are loaded. At 60 frames a second the thud
    // lasts 30 frames and the hum 15, while the tunes are longer than any test.
    Sounds() {
        resetFramework();
        recordings.write("Sound/thud", 0.5);
        recordings.write("Sound/hum", 0.25);
        recordings.write("Music/march", 30);
        recordings.write("Music/waltz", 30);
        manager.loadSoundsInFolder("Sound");
        manager.loadSoundsInFolder("Music");
        run(2);
    }
    void run(int frames) {
        while (frames-- > 0) engine.runFrame();
    }
    AudioSource& sourceOf(std::string_view name) { return *manager.getSoundObjByName(name)->aSource; }
    RVBaseObject& addObject() { return SceneObject::create("object").add<RVBaseObject>(); }

    // The order is needed: the engine is made with the folder of the recordings, and the manager's
    // object is created after the engine.
    Recordings recordings;
    Engine engine{{.contentFolder = recordings.folder, .fixedStep = true}};
    RVSoundManager& manager = SceneObject::create("sounds").add<RVSoundManager>();
};

TEST_F(Sounds, AreKnownByTheirFirstName) {
    recordings.write("voices/thud", 1);
    recordings.write("voices/hello", 1);
    const LogCapture log;
    // The returned list names the second thud as well, but it is not taken: four sounds plus hello
    // make 5, and the thud still lasts 0.5 seconds instead of 1.
    EXPECT_THAT(manager.loadSoundsInFolder("voices"), ElementsAre("hello", "thud"));
    EXPECT_EQ(manager.numSoundsLoaded(), 5);
    EXPECT_EQ(sourceOf("thud").clip()->seconds(), 0.5);
    EXPECT_EQ(manager.playSoundByName("bang"), nullptr);
    // An empty item gives null without a warning, so the log holds just two lines.
    EXPECT_EQ(manager.playSoundObj(SfxItem()), nullptr);
    EXPECT_THAT(log.texts(LogLevel::Warning),
                ElementsAre("duplicate sound with the name: thud", "could not find sound named: bang"));
}

TEST_F(Sounds, OneShotsKeepADistance) {
    RVSoundObj& thud = *manager.getSoundObjByName("thud");
    for (const bool isHeard : {true, false, true}) {  // in a frame each
        manager.playSoundObj(thud, true);
        // lastOneShot keeps the game time of the last start that was let through. One frame after
        // a start is too early, two frames after it is late enough.
        EXPECT_EQ(thud.lastOneShot == Time::game(), isHeard);
        run(1);
    }
}

TEST_F(Sounds, MusicDoesNotCareWhetherEffectsAreOff) {
    GE_Settings::SoundEffects = false;
    GE_Settings::MusicVolume = 0.8f;
    EXPECT_EQ(manager.playSoundByName("thud"), nullptr);
    // With effects off the loop does not sound, although it may be attached.
    manager.startAttachedLoop(addObject(), *manager.getSoundObjByName("hum"), 1);
    EXPECT_FALSE(sourceOf("hum").isPlaying());

    manager.setMusic("march");
    EXPECT_TRUE(sourceOf("march").isPlaying());
    // Music plays at half its setting: 0.8 gives 0.4 and 0.2 gives 0.1. A tune that is already
    // playing takes a new setting when ChangeMusicVolume is called.
    EXPECT_FLOAT_EQ(sourceOf("march").volume, 0.4f);
    GE_Settings::MusicVolume = 0.2f;
    manager.ChangeMusicVolume();
    EXPECT_FLOAT_EQ(sourceOf("march").volume, 0.1f);
}

TEST_F(Sounds, ThereIsOneTuneAtATime) {
    manager.setMusic("march", false);
    run(second);
    // Setting the tune that is already playing must not start it again, so its position stays near
    // one second.
    manager.setMusic("march");
    EXPECT_GT(sourceOf("march").position(), 0.9);
    manager.pauseMusic(true);
    run(second);
    EXPECT_FALSE(sourceOf("march").isPlaying());
    manager.pauseMusic(false);
    run(second);
    // One second before the pause and one after it make 2. The second spent in the pause does not
    // count.
    EXPECT_NEAR(sourceOf("march").position(), 2, 0.1);

    manager.pauseMusic(true);
    // The tune is changed during the pause. Ending the pause has to start the new one from its
    // beginning and leave the old one silent.
    manager.setMusic("waltz");
    manager.pauseMusic(false);
    run(second / 2);
    EXPECT_FALSE(sourceOf("march").isPlaying());
    EXPECT_NEAR(sourceOf("waltz").position(), 0.5, 0.1);  // and not where the march was
    EXPECT_TRUE(sourceOf("waltz").looping);
    manager.stopMusic();
    EXPECT_FALSE(sourceOf("waltz").isPlaying());
}

TEST_F(Sounds, AreNoLouderWhenTheGameRunsFaster) {
    TimeScaleFactor speed("speed");
    // At four times the speed the volume is halved, from 0.8 to 0.4. Slower speeds and a
    // standstill leave it alone. Two frames run after each change before the sound is played.
    for (const auto& [scale, volume] : {std::pair(4.0f, 0.4f), {1.0f, 0.8f}, {0.25f, 0.8f}, {0.0f, 0.8f}}) {
        speed.set(scale);
        run(2);
        manager.playSoundByName("thud", false, 0.8f);
        EXPECT_FLOAT_EQ(sourceOf("thud").volume, volume) << scale;
    }
}

TEST_F(Sounds, LoopsLastAsLongAsSomebodyHoldsThem) {
    RVSoundObj& hum = *manager.getSoundObjByName("hum");
    RVBaseObject &first = addObject(), &last = addObject();
    manager.startAttachedLoop(first, hum, 1);
    // The first object holds the loop twice, yet its one destruct gives up both holds. Only the
    // last object then keeps the hum going.
    manager.startAttachedLoop(first, hum, 1);
    manager.startAttachedLoop(last, hum, 1);
    first.destruct();
    // A full second is four times the length of the hum, so it can still be playing only if it
    // repeats.
    run(second);
    EXPECT_TRUE(hum.aSource->isPlaying());
    last.destruct();
    run(2);
    EXPECT_FALSE(hum.aSource->isPlaying());

    // The source has just been used for a loop, and that must not stick: played alone, the hum
    // ends after a quarter of a second.
    manager.playSoundObj(hum);  // alone, it ends by itself
    run(second);
    EXPECT_FALSE(hum.aSource->isPlaying());
}

TEST_F(Sounds, LoopsPauseWithTheGame) {
    RVSoundObj& hum = *manager.getSoundObjByName("hum");
    manager.startAttachedLoop(addObject(), hum, 1);
    TimeScaleFactor pause("pause");
    pause.set(0);
    run(2);
    EXPECT_FALSE(hum.aSource->isPlaying());
    // A loop attached while time stands still has to wait. It is heard once time moves again, as
    // is the one that was interrupted.
    manager.startAttachedLoop(addObject(), hum, 1);
    EXPECT_FALSE(hum.aSource->isPlaying());
    pause.set(1);
    run(2);
    EXPECT_TRUE(hum.aSource->isPlaying());
    GE_Settings::SoundEffects = false;
    run(2);
    EXPECT_FALSE(hum.aSource->isPlaying());
}

TEST_F(Sounds, TellWhenTheyAreOver) {
    std::vector<std::string> ended;
    RVSoundObj &thud = *manager.getSoundObjByName("thud"), &hum = *manager.getSoundObjByName("hum");
    RVBaseObject &speaker = addObject(), &late = addObject();
    manager.playSoundObj(thud);
    manager.playSoundObj(hum);
    // The hum is over after 15 frames, but the object that asked is gone by then, so its callback
    // must not be called.
    manager.attachSoundCompleteCallback(hum, late, [&](std::string_view name) { ended.emplace_back(name); });
    manager.attachSoundCompleteCallback(thud, speaker, [&](std::string_view name) {
        ended.emplace_back(name);
        if (ended.size() > 1) return;
        // The callback starts the same sound again and attaches a new callback while the old one
        // is still running. Each is called once: the first thud ends after about 30 frames and the
        // second about 30 later, which adds a single "the end".
        manager.playSoundObj(thud);  // the next sentence
        manager.attachSoundCompleteCallback(thud, speaker, [&](std::string_view) { ended.emplace_back("the end"); });
    });
    late.destruct();
    run(second / 3);
    EXPECT_THAT(ended, testing::IsEmpty());
    run(second / 3);
    EXPECT_THAT(ended, ElementsAre("thud"));
    run(2 * second);
    EXPECT_THAT(ended, ElementsAre("thud", "the end"));
}

}  // namespace
