/*
 * Feeds faulty sound descriptions to the table and expects an error that names the mistake, then
 * loads the game's own content and expects no error at all. Both tests drop the table before they
 * look up a sound, so that nothing known from earlier can answer for it.
 */
#include "SoundStage.h"

namespace {

TEST_F(SoundStage, TellsWhereAMistakeStands) {
    const struct {
        const char *sounds, *message;
    } cases[] = {
        {R"(<cue name="x"><element sound="zap"/></cue>)", "data/cues:1: sound of element is \"zap\"; expected a sound"},
        {R"(<cue name="x" volume="0.5 2"><element sound="a"/></cue>)", "volume of cue is \"0.5 2\"; expected 0 to 1"},
        {R"(<cue name="x" loud="2"><element sound="a"/></cue>)", "a cue has no field 'loud'"},
        {R"(<cue name="x"/>)", "cue 'x' plays nothing"},
        {"<cue name='x'><element sound='y'/></cue>\n<cue name='y'><element sound='x'/></cue>",
         "data/cues:2: cue 'y' plays itself, by way of 'x'"},
        {R"(<clip name="x" clip="a"/><cue name="x"/>)", "there are two sounds 'x'"},
        {R"(<clip name="x"/>)", "'x' names no clip"},
        {R"(<music name="x" clip="a" firstStart="5000"/>)", "'x' has only 4000 samples"},
        {R"(<playlist name="x" tracks="a"/>)", "expected a piece of music"},
        {R"(<cue name="x" mixerGroup="y"><element sound="a"/></cue>)", "expected a group"},
        {R"(<tune name="x"/>)", "a tune is none of"},
        {R"(<clip clip="a"/>)", "a clip needs a name"},
    };
    for (const auto& mistake : cases) {
        describe(mistake.sounds);
        SoundTable::forgetAll();
        // A new capture for each case keeps the message of an earlier mistake from satisfying a
        // later one.
        LogCapture log;
        play("x");
        EXPECT_TRUE(log.has(mistake.message)) << mistake.sounds << "\n"
                                              << testing::PrintToString(log.texts(LogLevel::Error));
    }
}

TEST(GameCues, HaveNoMistakes) {
    SoundTable::forgetAll();
    LogCapture log;
    // The engine is made after the capture, so errors logged during its start count too. The last
    // forgetAll() keeps the game's sounds out of later tests.
    const Engine engine({.contentFolder = CONTENT_DIR, .fixedStep = true});
    EXPECT_TRUE(ISound::named("buttonGeneric"));
    EXPECT_THAT(log.texts(LogLevel::Error), testing::IsEmpty());
    SoundTable::forgetAll();
}

}  // namespace
