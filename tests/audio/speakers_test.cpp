// Cues by ear: each has a tone of its own.
#include "SoundStage.h"
#include "engine/audio/Microphone.h"

namespace {

TEST_F(SoundStage, IsHeardAsItsCuesSay) {
    // Each recording is named after its frequency, which is how the cues refer to it.
    for (const int tone : {400, 600, 800, 1000}) recordings.write(fmt::format("{}", tone), 20.0, tone);
    describe(R"(<group name="quiet" volume="0.5"/>
                <cue name="left" volume="0.4" stereoPan="-1"><element sound="400"/></cue>
                <cue name="right" volume="0.4" stereoPan="1" mixerGroup="quiet"><element sound="600"/></cue>
                <cue name="stopped"><element sound="800"/></cue>
                <cue name="later" playbackType="PlayAll"><element sound="1000" delay="3000"/></cue>)");
    Microphone microphone(recordings);
    play("left");
    play("right");
    // Stopped before the microphone listens, so not even its beginning may be heard.
    play("stopped")->StopPlayback();
    play("later");
    microphone.listen([&] { engine.runFrame(); });

    // The other levels are measured against this one. Both cues have volume 0.4, but the group
    // halves "right" to 0.2, hence the ratio of 0.5.
    const double left = microphone.tone(400).left;
    EXPECT_GT(left, 500);
    EXPECT_LT(microphone.tone(400).right, 0.1 * left);
    EXPECT_NEAR(microphone.tone(600).right / left, 0.5, 0.05);
    for (const double silent : {800.0, 1000.0}) EXPECT_LT(microphone.tone(silent).left, 0.05 * left) << silent;
}

}  // namespace
