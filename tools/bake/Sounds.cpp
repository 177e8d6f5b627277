// Sound effects and music. content/music/<tune>.xml is a tune (SoundsTune.h); content/sounds/*.xml hold several sounds
// each, and every sound becomes a file of its own.
//
//     <sound name="gainXp" loudness="-20">
//       <sine notes="G5 C6" every="0.05" decay="0.2"/>
//       <reverb seconds="0.4" mix="0.1"/>
//     </sound>
#include <cmath>
#include <fmt/format.h>

#include "Bake.h"
#include "SoundsFile.h"
#include "SoundsTune.h"
#include "SynthSource.h"

namespace bake {
namespace {

// The same layer played at several times, each with a pitch of its own.
struct Score {
    Layer layer;
    std::vector<float> frequencies;  // 0: a rest
    float every = 0.1f;              // seconds between two notes
    float length = 0.1f;             // of each
};

struct Sound {
    std::vector<Score> scores;
    std::vector<Effect> effects;
    float loudness = -18.0f;
    bool isLoop = false;
};

Score readScore(const XmlElement& element, Layer layer) {
    Score score{.layer = std::move(layer)};
    if (element.has("notes") == element.has("pitch") && score.layer.wave != Wave::Noise)
        element.fail("expected either a pitch in Hz or notes");
    if (element.has("pitch")) score.frequencies = {static_cast<float>(element.number("pitch"))};
    if (element.has("pitch") && score.frequencies.front() <= 0.0f) element.fail("expected a pitch above 0 Hz");
    for (const std::string& word : element.words("notes")) {
        const auto frequency = word == "." ? std::optional(0.0f) : frequencyOf(word);
        if (!frequency) element.fail(fmt::format("{}, or . for a rest, not \"{}\"", expectedNote, word));
        score.frequencies.push_back(*frequency);
    }
    if (score.frequencies.empty()) score.frequencies = {440.0f};  // noise has no pitch
    score.every = readSeconds(element, "every", 0.1f);
    score.length = readSeconds(element, "length", score.every);
    return score;
}

Sound readSound(const XmlElement& element) {
    Sound sound;
    sound.loudness = static_cast<float>(element.number("loudness", -18));
    sound.isLoop = element.yes("loop");
    for (const XmlElement& child : element.children()) {
        if (auto layer = readLayer(child))
            sound.scores.push_back(readScore(child, std::move(*layer)));
        else if (const auto effect = readEffect(child))
            sound.effects.push_back(*effect);
        else
            child.fail(fmt::format("expected a wave or an effect, not <{}>", child.name()));
    }
    if (sound.scores.empty()) element.fail("expected at least one wave");
    return sound;
}

// Puts the end of a loop under its beginning, so that the one glides into the other.
void closeLoop(Signal& signal) {
    const size_t overlap = std::min<size_t>(signal.size() / 3, samplesPerSecond / 4);
    const size_t length = signal.size() - overlap;
    for (size_t index = 0; index < overlap; ++index) {
        const float share = static_cast<float>(index) / static_cast<float>(overlap);
        signal[index] = signal[index] * std::sqrt(share) + signal[length + index] * std::sqrt(1.0f - share);
    }
    signal.resize(length);
}

Signal render(const Sound& sound) {
    Signal signal;
    for (const Score& score : sound.scores)
        for (size_t index = 0; index < score.frequencies.size(); ++index) {
            if (score.frequencies[index] == 0.0f) continue;
            const auto from = static_cast<size_t>(static_cast<float>(index) * score.every * samplesPerSecond);
            mix(signal, play({{score.layer}}, score.frequencies[index], score.length), from);
        }
    for (const Effect& effect : sound.effects) apply(effect, signal);
    bake::apply(Equalizer{.highpass = 20.0f}, signal);  // the rest only moves the speaker
    if (sound.isLoop) closeLoop(signal);
    constexpr float blink = 0.15f;  // seconds: the ear takes less than this as one event
    master({&signal}, {.loudness = sound.loudness, .window = blink});
    if (!sound.isLoop) trim(signal);
    return signal;
}

void planEffects(Plan& plan) {
    for (const Path& file : filesBelow(plan.sourceDir / "sounds", {".xml"})) {
        const XmlSource xml(file, "sounds");
        for (const XmlElement& element : xml.root().children("sound")) {
            const std::string name = element.text("name");
            const Path output = plan.outputDir / "Sound" / (name + ".wav");
            const Sound sound = readSound(element);
            // What it says is its input: changing one sound of a file leaves the others alone.
            plan.add({.name = "sound " + name, .outputs = {output}, .recipe = element.source(), .run = [=] {
                          writeWave(output, render(sound));
                      }});
        }
        xml.expectNothingElse();
    }
}

void planMusic(Plan& plan) {
    const Path bandFile = plan.sourceDir / "music" / "band.xml";
    for (const Path& file : filesBelow(plan.sourceDir / "music", {".xml"})) {
        if (file == bandFile) continue;
        const std::string name = file.stem().string();
        const Path output = plan.outputDir / "Music" / (name + ".ogg");
        plan.add({.name = "tune " + name, .inputs = {file, bandFile}, .outputs = {output}, .run = [=] {
                      const Tune tune = readTune(file, readBand(bandFile));
                      writeOgg(output, perform(tune), 0.35f);
                  }});
    }
}

}  // namespace

void planSounds(Plan& plan) {
    planEffects(plan);
    planMusic(plan);
}

}  // namespace bake
