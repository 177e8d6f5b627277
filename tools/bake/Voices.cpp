// What the heroes say: content/voices/<class>.xml has a voice and its lines, by occasion.
//
//     <voice speaker="en-us+m3" speed="160" pitch="20" range="40" size="1.1">
//       <drive amount="2"/>
//       <greeting>
//         One line of text is one recording.
//       </greeting>
//       ...
#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <set>

#include "Bake.h"
#include "SoundsFile.h"
#include "SynthSource.h"
#include "VoicesSpeech.h"

namespace bake {
namespace {

// These are element names, directory names and parts of the clips' names at once, and readVoice
// demands each of them exactly once.
const std::vector<std::string> occasions = {"afterkilling", "awaitOrder", "death",   "defeat",
                                            "fallenAlly",   "greeting",   "hurt",    "idle",
                                            "receiveOrder", "taunt",      "victory", "usePower"};
// Not among the occasions, so it may be missing or stand several times, with one line each time.
constexpr char onlyByName[] = "specialCase";  // lines that the game asks for by their clips' names

struct Line {
    std::string text;
    Path output;
};

struct Voice {
    Speaker speaker;
    float size = 1.0f;  // of the body it comes from: larger is deeper all over
    float loudness = -14.0f;
    // In the order of the file, which is the order in which record applies them.
    std::vector<Effect> effects;
    std::vector<Line> lines;
};

// The name of the file, without its ending, becomes the class name in all output paths.
Voice readVoice(const Path& file, const Path& outputDir) {
    const XmlSource xml(file, "voice");
    const XmlElement root = xml.root();
    const std::string className = file.stem().string();
    Voice voice{.speaker = {.name = root.text("speaker"),
                            .speed = root.whole("speed", 165),
                            .pitch = root.whole("pitch", 50),
                            .range = root.whole("range", 50)},
                .size = static_cast<float>(root.number("size", 1)),
                .loudness = static_cast<float>(root.number("loudness", -14))};
    // resized divides by the size, so this also keeps zero away from it.
    if (voice.size < 0.5f || voice.size > 2.0f) root.fail("expected a size from 0.5 to 2");

    // Occasions still to come. Each is struck off when found, and what is left at the end is
    // reported.
    std::set<std::string> missing(occasions.begin(), occasions.end());
    for (const XmlElement& element : root.children()) {
        const std::string occasion = element.name();
        // Effects are tried first, so they may stand anywhere between the occasions and count for
        // all lines.
        if (const auto effect = readEffect(element)) {
            voice.effects.push_back(*effect);
            continue;
        }
        // Nothing is erased for an unknown name or for an occasion that was there before, so one
        // test catches both.
        if (occasion != onlyByName && missing.erase(occasion) == 0)
            element.fail(fmt::format("expected an effect or {}, once each", listed(occasions)));
        const std::vector<XmlElement::Line> lines = element.lines();
        if (lines.empty() || (occasion == onlyByName && lines.size() != 1))
            element.fail(occasion == onlyByName ? "expected one line" : "expected lines");
        for (const XmlElement::Line& line : lines) {
            // The position in the list gives the number, counted from 1, which is why the loop
            // must hold a reference and not a copy. The second greeting in knight.xml becomes
            // hero_voices/knight/greeting/knight_greeting2.ogg. Inserting a line renames those
            // after it.
            const std::string name = occasion == onlyByName
                                         ? element.text("name")
                                         : fmt::format("{}_{}{}", className, occasion, &line - lines.data() + 1);
            voice.lines.push_back({line.text, outputDir / "hero_voices" / className / occasion / (name + ".ogg")});
        }
    }
    if (!missing.empty()) root.fail(fmt::format("expected lines for {}", listed({missing.begin(), missing.end()})));
    xml.expectNothingElse();
    return voice;
}

// A hero answers at once.
void cutBreathBefore(Signal& signal) {
    // Drops everything before the first sample louder than 0.004. A signal without such a sample
    // ends up empty.
    signal.erase(signal.begin(), std::ranges::find_if(signal, [](float sample) { return std::abs(sample) > 0.004f; }));
}

// Played slower, a voice comes from a larger body.
Signal resized(const Signal& signal, float size) {
    // Without this, size() - 1 below would wrap around.
    if (signal.empty()) return {};
    Signal result(static_cast<size_t>(static_cast<float>(signal.size()) * size));
    for (size_t index = 0; index < result.size(); ++index) {
        // Where the new sample falls in the old signal. At size 1.25, index 6 falls on 4.8, which
        // is a mix of samples 4 and 5 with 0.8 of the latter.
        const float place = static_cast<float>(index) / size;
        const auto whole = std::min(static_cast<size_t>(place), signal.size() - 1);
        const float next = signal[std::min(whole + 1, signal.size() - 1)];
        result[index] = std::lerp(signal[whole], next, place - static_cast<float>(whole));
    }
    return result;
}

void record(const Path& file, const Voice& voice) {
    Speaker speaker = voice.speaker;
    // Speaks faster by as much as resized slows it down later. At size 1.25, a speed of 160
    // becomes 200 and sounds like 160 again, only deeper.
    speaker.speed = static_cast<int>(static_cast<float>(speaker.speed) * voice.size);
    std::vector<std::string> texts;
    for (const Line& line : voice.lines) texts.push_back(line.text);
    std::vector<Signal> signals = speak(speaker, texts);
    // speak returns nothing for an unknown speaker, and the loop below needs a signal for every
    // line.
    if (signals.size() != texts.size())
        throw SourceError(file, 0, fmt::format("nobody is called \"{}\"", speaker.name));

    constexpr float syllable = 0.3f;
    for (size_t index = 0; index < signals.size(); ++index) {
        cutBreathBefore(signals[index]);
        // Comes before the effects, so that they are not stretched along with the voice, and the
        // loudness is set only after them, since they may change it.
        Signal signal = resized(signals[index], voice.size);
        for (const Effect& effect : voice.effects) apply(effect, signal, 0, speechRate);
        master({&signal}, {.loudness = voice.loudness, .window = syllable}, speechRate);
        trim(signal, speechRate);
        writeOgg(voice.lines[index].output, {signal}, 0.3f, speechRate);
    }
}

}  // namespace

// Voice files are read while planning, because the outputs of a step depend on the lines in them.
// A mistake in one thus shows before anything is recorded.
void planVoices(Plan& plan) {
    for (const Path& file : filesBelow(plan.sourceDir / "voices", {".xml"})) {
        const Voice voice = readVoice(file, plan.outputDir);
        std::vector<Path> outputs;
        for (const Line& line : voice.lines) outputs.push_back(line.output);
        plan.add(
            {.name = "voice " + file.stem().string(), .inputs = {file, SPEAK_PROGRAM}, .outputs = outputs, .run = [=] {
                 record(file, voice);
             }});
    }
}

}  // namespace bake
