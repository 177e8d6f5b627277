// Sounds, tunes and voices, heard through the game's own reader.
#include <cmath>
#include <gmock/gmock.h>
#include <map>
#include <numbers>
#include <set>

#include "Workshop.h"
#include "engine/audio/ClipReader.h"

using namespace bake;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::SizeIs;

namespace {

// Holds a whole clip in memory with its channels interleaved. The reader counts in frames, one
// sample for each channel, so its counts are multiplied by the channels to get the size of the
// buffer.
struct Recording {
    explicit Recording(const Path& file) {
        ClipReader reader(file);
        channels = reader.channels();
        rate = reader.samplesPerSecond();
        samples.resize(static_cast<size_t>(reader.sampleCount() * channels));
        // The buffer was sized by what the clip announces; this cuts it to what was really read,
        // so that no zeros at the end pass for sound.
        samples.resize(static_cast<size_t>(reader.read(samples) * channels));
    }

    double seconds() const { return static_cast<double>(samples.size()) / channels / rate; }
    // Needs a recording with at least one sample, as last() does.
    int16_t first() const { return samples.front(); }
    int16_t last() const { return samples.back(); }

    // How strong a pitch is in a part of the recording.
    double strength(double frequency, double from, double to) const {
        // Compares the sound with a cosine and a sine of the wanted pitch and joins both sums, so
        // the result doesn't depend on where in its swing the wave begins. A steady sine of height
        // 1000 gives about 500. The part must not be empty, because the sum is divided by its
        // length.
        double real = 0, imaginary = 0;
        const auto begin = static_cast<size_t>(from * rate), end = static_cast<size_t>(to * rate);
        // Steps by frames and hears the first channel alone. A part that reaches past the end
        // stops there but is still divided by its full length, so it comes out weaker.
        for (size_t index = begin; index < end && index * channels < samples.size(); ++index) {
            const double angle = 2 * std::numbers::pi * frequency * static_cast<double>(index) / rate;
            real += samples[index * channels] * std::cos(angle);
            imaginary += samples[index * channels] * std::sin(angle);
        }
        return std::hypot(real, imaginary) / static_cast<double>(end - begin);
    }

    std::vector<int16_t> samples;
    size_t channels = 1;
    int rate = 1;
};

// The players for the tunes below. A part can name just these two; "kazoo" is the mistake in
// AMistakeNamesItsLine.
constexpr char band[] =
    "<band><instrument name='flute'><sine/></instrument>"
    "<instrument name='drum' pitch='80'><sine decay='0.1'/></instrument></band>";

TEST(Sounds, PlayTheirNotesInOrder) {
    const Workshop workshop;
    workshop.write("sounds/test.xml", "<sounds><sound name='two'><sine notes='A4 . A5' every='0.2'/></sound></sounds>");
    ASSERT_EQ(workshop.bakeKind(planSounds), "");
    const Recording sound(workshop.output() / "Sound/two.wav");
    // With 0.2 s a step, A4 sounds from 0 to 0.2, the dot is a rest until 0.4, and A5 follows
    // until 0.6. The parts measured stay 0.02 s clear of these borders, where notes fade in and
    // out.
    EXPECT_GT(sound.strength(440, 0.02, 0.18), 50 * sound.strength(880, 0.02, 0.18));
    EXPECT_GT(sound.strength(880, 0.42, 0.58), 50 * sound.strength(440, 0.42, 0.58));
    // Starts 0.1 s into the rest to leave the first note time to die away.
    EXPECT_LT(sound.strength(440, 0.3, 0.38), 10);
    // A clip that began or ended away from zero would click.
    EXPECT_EQ(sound.first(), 0);
    EXPECT_EQ(sound.last(), 0);
}

// At 97 Hz one second holds 97 whole swings, so the wave can meet its own beginning.
TEST(Sounds, ALoopHasNoSeam) {
    const Workshop workshop;
    workshop.write("sounds/test.xml",
                   "<sounds><sound name='hum' loop='yes'><sine pitch='97' length='1'/></sound></sounds>");
    ASSERT_EQ(workshop.bakeKind(planSounds), "");
    const Recording hum(workshop.output() / "Sound/hum.wav");
    // The steepest step inside the hum is the measure for the seam: the jump from the last sample
    // back to the first may not be larger, or it would be heard on each round.
    int largestStep = 0;
    for (size_t index = 1; index < hum.samples.size(); ++index)
        largestStep = std::max(largestStep, std::abs(hum.samples[index] - hum.samples[index - 1]));
    EXPECT_LE(std::abs(hum.first() - hum.last()), largestStep);
}

TEST(Tunes, FollowTheirChordsAndLastExactlyTheirBars) {
    const Workshop workshop;
    workshop.write("music/band.xml", band);
    // Four beats at tempo 120 last 2 s, so each of the two bars takes 2 s. The part has eight
    // steps of 0.25 s and is repeated for the second bar; there the comma splits the chords, C/E
    // for the first half and G for the second.
    workshop.write("music/song.xml",
                   "<tune tempo='120' loop='yes' order='a a'><section name='a' chords='Am C/E,G'>"
                   "<part play='flute'>1 - - - 5 - - -</part></section></tune>");
    ASSERT_EQ(workshop.bakeKind(planSounds), "");
    const Recording song(workshop.output() / "Music/song.ogg");
    EXPECT_EQ(song.channels, 2u);
    // Two samples make a frame in stereo. Two bars of 2 s, played twice by the order "a a", are 8
    // s, and not a frame more, as a tail would break the loop.
    EXPECT_EQ(song.samples.size() / 2, 8u * 44100u);
    constexpr double A4 = 440.00, E5 = 659.26, E4 = 329.63, D5 = 587.33;
    const std::vector<double> expected = {A4, E5, E4, D5, A4, E5, E4, D5};  // C/E has E as its 1, G has D as its 5
    // One note a second: 1 and 5 of Am are A4 and E5. The second bar gives E4 and D5, then the
    // section starts over.
    for (size_t second = 0; second < expected.size(); ++second)
        for (const double pitch : {A4, E5, E4, D5}) {
            // Leaves out 0.2 s at both ends of each second, where neighbouring notes could
            // overlap.
            const double strength =
                song.strength(pitch, static_cast<double>(second) + 0.2, static_cast<double>(second) + 0.8);
            // Tests both ways: the expected pitch must be strong and the other three weak.
            // Comparing doubles with == works because both lists take their values from the same
            // constants.
            EXPECT_EQ(strength > 500, pitch == expected[second])
                << pitch << " Hz after " << second << " s: " << strength;
        }
}

// The game reads music while it plays, round and round.
TEST(Tunes, GoRoundWithoutAGap) {
    const Workshop workshop;
    workshop.write("music/band.xml", band);
    // Two bars at tempo 170 last 480 / 170 s, about 124517.6 frames at 44100 a second. The tune
    // can't end on a whole frame by itself, which makes this a harder test of the seam than tempo
    // 120.
    workshop.write("music/song.xml",
                   "<tune tempo='170' loop='yes' order='a'><section name='a' chords='Am C'>"
                   "<part play='flute'>1 - 5 - 3 - 5 -</part></section></tune>");
    ASSERT_EQ(workshop.bakeKind(planSounds), "");
    ClipReader reader(workshop.output() / "Music/song.ogg");
    const auto length = static_cast<size_t>(reader.sampleCount() * reader.channels());
    // Room for three rounds in samples, while the reader is asked for and answers in frames.
    std::vector<int16_t> rounds(length * 3);
    ASSERT_EQ(reader.read(rounds, true), reader.sampleCount() * 3);
    // The later rounds must repeat the first sample for sample. Silence at the seam or a decoder
    // that starts differently would shift or change them.
    EXPECT_TRUE(std::equal(rounds.begin(), rounds.begin() + length, rounds.begin() + length));
    EXPECT_TRUE(std::equal(rounds.begin(), rounds.begin() + length, rounds.begin() + 2 * length));
}

TEST(Voices, SpeakEveryLine) {
    const Workshop workshop;
    std::string lines;
    // A voice with nothing but a greeting is refused, so this one gets lines for all these
    // occasions. The line break inside each element separates two lines to speak.
    for (const char* occasion : {"afterkilling", "awaitOrder", "death", "defeat", "fallenAlly", "greeting", "hurt",
                                 "idle", "receiveOrder", "taunt", "victory", "usePower"})
        lines += "<" + std::string(occasion) + ">Yes.\nOh no, not again.</" + occasion + ">";
    workshop.write("voices/clerk.xml",
                   "<voice speaker='en-us'>" + lines + "<specialCase name='clerk_stamp'>Stamp!</specialCase></voice>");
    ASSERT_EQ(workshop.bakeKind(planVoices), "");
    const Path folder = workshop.output() / "hero_voices/clerk";
    // Lines are numbered from 1 in the order they are written, so taunt1 is "Yes." and taunt2 the
    // longer sentence. A special case keeps its own name without a number.
    const Recording yes(folder / "taunt/clerk_taunt1.ogg"), again(folder / "taunt/clerk_taunt2.ogg");
    EXPECT_GT(yes.seconds(), 0.2);
    // The second text is much longer, so a clip of similar length would mean that both files hold
    // the same line or that one was cut off.
    EXPECT_GT(again.seconds(), yes.seconds() * 1.5);
    EXPECT_GT(Recording(folder / "specialCase/clerk_stamp.ogg").seconds(), 0.2);
}

TEST(Sounds, TheSameDescriptionsGiveTheSameBytes) {
    // Fills a map given by reference because ASSERT_EQ can leave only a function that returns
    // nothing. Each call has a workshop of its own, so the second bake can't reuse what the first
    // one left.
    const auto bakeOnce = [](std::map<Path, std::string>& files) {
        const Workshop workshop;
        // Noise is included because random numbers that aren't the same on each run would show up
        // here.
        workshop.write("sounds/test.xml", "<sounds><sound name='hiss'><noise decay='0.2'/><reverb/></sound></sounds>");
        workshop.write("music/band.xml", band);
        workshop.write("music/song.xml",
                       "<tune tempo='200' order='a'><section name='a' chords='C'><part "
                       "play='drum'>x...............</part></section></tune>");
        ASSERT_EQ(workshop.bakeKind(planSounds), "");
        // The key is the bare file name, which stays the same whatever folder the workshop uses.
        for (const Path& file : filesBelow(workshop.output(), {".wav", ".ogg"}))
            files[file.filename()] = readFile(file);
    };
    std::map<Path, std::string> once, again;
    bakeOnce(once), bakeOnce(again);
    // Two empty maps would be equal as well, so the count makes sure that the sound and the tune
    // were both found.
    EXPECT_THAT(once, SizeIs(2));
    EXPECT_EQ(once, again);
}

TEST(Sounds, AMistakeNamesItsLine) {
    const struct {
        const char *file, *text, *message;
    } mistakes[] = {
        {"sounds/a.xml", "<sounds>\n<sound name='x'>\n<sine notes='H4'/></sound></sounds>",
         "sounds/a.xml:3: expected a note"},
        {"sounds/a.xml", "<sounds>\n<sound name='x'><sin pitch='1'/></sound></sounds>",
         "sounds/a.xml:2: expected a wave or an effect"},
        {"sounds/a.xml", "<sounds><sound name='x'>\n<sine pitch='90' bend='1 2@0.5 3@0.2'/></sound></sounds>",
         "sounds/a.xml:2: expected a value, then"},
        {"sounds/a.xml", "<sounds><sound name='x'>\n<sine pitch='90' loud='1'/></sound></sounds>",
         "sounds/a.xml:2: <sine> has no attribute \"loud\""},
        {"sounds/a.xml", "<sounds><sound name='x'>\n<sine notes='C4 C5' every='-1'/></sound></sounds>",
         "sounds/a.xml:2: expected 0 to 30 seconds in every"},
        {"sounds/a.xml", "<sounds><sound name='x'>\n<pluck pitch='-440'/></sound></sounds>",
         "sounds/a.xml:2: expected a pitch above 0"},
        {"music/a.xml",
         "<tune tempo='90' order='a'><section name='a' chords='C'>\n<part play='kazoo'>1</part></section></tune>",
         "music/a.xml:2: nobody in the band plays \"kazoo\""},
        {"music/a.xml",
         "<tune tempo='90' order='a'><section name='a' chords='C C'><part play='flute'>\n1 . . . . . . . |\n1 . . "
         "|</part></section></tune>",
         "music/a.xml:3: expected 8 steps in this bar, not 3"},
        {"music/a.xml", "<tune tempo='90' order='a'>\n<section name='a' chords='C Q'/></tune>",
         "music/a.xml:2: expected a chord"},
        {"voices/a.xml", "<voice speaker='en'>\n<greeting>Hi.</greeting></voice>",
         "voices/a.xml:1: expected lines for"},
        {"voices/a.xml", "<voice speaker='en'>\n<gretting>Hi.</gretting></voice>",
         "voices/a.xml:2: expected an effect or"},
    };
    for (const auto& mistake : mistakes) {
        // A new workshop for each case, since several write the same file name and an earlier
        // mistake would otherwise be reported again.
        const Workshop workshop;
        workshop.write("music/band.xml", band);
        workshop.write(mistake.file, mistake.text);
        // The first letter of the path picks the plan: "voices/" goes to planVoices, "sounds/" and
        // "music/" to planSounds.
        EXPECT_THAT(workshop.bakeKind(mistake.file[0] == 'v' ? planVoices : planSounds), HasSubstr(mistake.message));
    }
}

// The game finds clips by name alone, wherever their folder is.
TEST(Sounds, ClipsOfTheGameHaveNamesOfTheirOwn) {
    // The jobs are planned but not run, so this reads the names of the outputs without baking the
    // real content.
    Plan plan(SOURCE_DIR "/content", "baked");
    planSounds(plan);
    planVoices(plan);
    // stem() drops folder and ending, so a .wav and an .ogg of the same name clash too. insert()
    // reports false for a name already in the set.
    std::set<std::string> names;
    for (const Job& job : plan.jobs)
        for (const Path& file : job.outputs) EXPECT_TRUE(names.insert(file.stem().string()).second) << file;
    // Further clips are welcome; a missing one fails the test.
    EXPECT_THAT(names, IsSupersetOf({"UI Sounds_1",
                                     "UI Sounds_2",
                                     "abilityReadyC",
                                     "assault_shockwave",
                                     "callDrone",
                                     "clone_on",
                                     "engineer_attackBoosted2",
                                     "firebombs_lockon",
                                     "heroThud",
                                     "hero_death",
                                     "hqThud",
                                     "hqdeath",
                                     "installPointOpen",
                                     "invisi_on",
                                     "jetpack_start",
                                     "mine",
                                     "music_aftermath",
                                     "music_fail",
                                     "music_horror",
                                     "music_intro",
                                     "music_menu",
                                     "music_win",
                                     "repair_gun",
                                     "satcannon",
                                     "shieldUp",
                                     "splat",
                                     "splat2",
                                     "towerThud",
                                     "tower_broken",
                                     "ultratower"}))
        << "the game's code plays these";
}

}  // namespace
