/*
 * Turns what people wrote into layers and effects, and note names into frequencies. readLayer()
 * and readEffect() go by the element's name and return nothing for one they don't know, so a
 * caller can try one after the other. A value that can't be used goes to element.fail(), and the
 * code after such a call counts on it not coming back.
 */
#include "SynthSource.h"

#include <charconv>
#include <cmath>
#include <fmt/format.h>
#include <map>

namespace bake {
namespace {

std::optional<float> numberIn(std::string_view text) {
    float value = 0.0f;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole text has to be the number, so 5a is refused, and so are inf and nan, which
    // from_chars itself accepts.
    if (text.empty() || error != std::errc() || end != text.data() + text.size() || !std::isfinite(value)) return {};
    return value;
}

// "2x 9x@0.05": sets followsNote when the values are multiples of the note's frequency.
Curve readCurve(const XmlElement& element, const char* name, bool* followsNote = nullptr) {
    Curve curve;
    // A new curve already holds a point at 0 seconds, which would stand before the first one
    // written.
    curve.points.clear();
    for (const std::string& word : element.words(name)) {
        const size_t at = word.find('@');
        std::string_view value = std::string_view(word).substr(0, at);
        // Without followsNote the x stays on and numberIn() refuses the word, so a bend can't be
        // given in multiples.
        const bool follows = followsNote && value.ends_with('x');
        if (follows) value.remove_suffix(1);
        if (follows) *followsNote = true;
        const auto number = numberIn(value);
        const auto seconds =
            at == std::string::npos ? std::optional(0.0f) : numberIn(std::string_view(word).substr(at + 1));
        const bool isLater =
            curve.points.empty() ? at == std::string::npos : seconds && *seconds > curve.points.back().seconds;
        if (!number || !seconds || !isLater)
            element.fail(fmt::format("expected a value, then value@seconds one after the other, in {}=\"{}\"", name,
                                     element.text(name)));
        curve.points.push_back({*seconds, *number});
    }
    if (curve.points.empty()) element.fail(fmt::format("expected a value in {}", name));
    return curve;
}

// "5.5 0.3": up to so many numbers, the rest stay as they are.
void readNumbers(const XmlElement& element, const char* name, std::initializer_list<float*> values) {
    const std::vector<std::string> words = element.words(name);
    auto value = values.begin();
    for (const std::string& word : words) {
        const auto number = numberIn(word);
        if (!number || value == values.end())
            element.fail(
                fmt::format("expected up to {} numbers in {}=\"{}\"", values.size(), name, element.text(name)));
        **value++ = *number;
    }
}

float numberOr(const XmlElement& element, const char* name, float otherwise) {
    return static_cast<float>(element.number(name, otherwise));
}

Layer::Filter readFilter(const XmlElement& element) {
    using Kind = Layer::Filter::Kind;
    Layer::Filter filter;
    for (const auto& [name, kind] :
         {std::pair{"lowpass", Kind::Low}, {"bandpass", Kind::Band}, {"highpass", Kind::High}}) {
        if (!element.has(name)) continue;
        if (filter.kind != Kind::None) element.fail("expected one of lowpass, bandpass or highpass");
        filter.kind = kind;
        filter.frequency = readCurve(element, name, &filter.followsNote);
    }
    if (filter.kind != Kind::None) filter.resonance = numberOr(element, "resonance", 0.0f);
    return filter;
}

}  // namespace

float readSeconds(const XmlElement& element, const char* name, float otherwise) {
    constexpr float longest = 30.0f;
    const float seconds = numberOr(element, name, otherwise);
    // Only what was written is checked: a default may lie outside, as the -1 that readLayer()
    // passes for release does.
    if (element.has(name) && (seconds < 0.0f || seconds > longest))
        element.fail(fmt::format("expected 0 to {} seconds in {}=\"{}\"", longest, name, element.text(name)));
    return seconds;
}

std::optional<Layer> readLayer(const XmlElement& element) {
    static const std::map<std::string, Wave> waves = {{"sine", Wave::Sine},   {"triangle", Wave::Triangle},
                                                      {"saw", Wave::Saw},     {"square", Wave::Square},
                                                      {"noise", Wave::Noise}, {"pluck", Wave::Pluck}};
    const auto wave = waves.find(element.name());
    if (wave == waves.end()) return {};

    Layer layer;
    layer.wave = wave->second;
    layer.level = numberOr(element, "level", 1.0f);
    layer.start = readSeconds(element, "at", 0.0f);
    if (element.has("bend")) layer.bend = readCurve(element, "bend");
    readNumbers(element, "vibrato", {&layer.vibratoRate, &layer.vibratoDepth, &layer.vibratoDelay});
    readNumbers(element, "tremolo", {&layer.tremoloRate, &layer.tremoloDepth});
    layer.voices = element.whole("voices", 1);
    if (layer.voices < 1 || layer.voices > 15) element.fail("expected 1 to 15 voices");
    layer.detune = numberOr(element, "detune", 0.0f);
    if (layer.wave == Wave::Square) layer.width = numberOr(element, "width", 0.5f);
    if (layer.wave == Wave::Pluck) layer.damping = numberOr(element, "damping", 0.5f);
    if (layer.wave == Wave::Sine && element.has("metal")) {
        layer.modulation = readCurve(element, "metal");
        layer.modulatorRatio = numberOr(element, "ratio", 1.0f);
    }

    const bool isPlucked = layer.wave == Wave::Pluck;  // dies away by itself
    layer.attack = readSeconds(element, "attack", 0.002f);
    layer.decay = readSeconds(element, "decay", 0.0f);
    // With a decay the sound falls away to nothing unless sustain says otherwise; without one it
    // holds its level. Release has to be read after this, as its default depends on it: a held
    // sound gets 0.05 seconds, one that dies away by itself -1.
    layer.sustain = numberOr(element, "sustain", element.has("decay") ? 0.0f : 1.0f);
    layer.release = readSeconds(element, "release", layer.sustain > 0.0f && !isPlucked ? 0.05f : -1.0f);
    if (isPlucked && !element.has("decay")) layer.decay = 3.0f, layer.sustain = 0.0f;
    layer.filter = readFilter(element);
    layer.drive = numberOr(element, "drive", 0.0f);
    return layer;
}

namespace {

// Tries the kinds one after the other until a name fits. fields() then passes each value by
// reference with its default still in it, and that default is what a missing attribute falls back
// to.
template <class Kind, class... Others>
std::optional<Effect> readEffectAs(const XmlElement& element) {
    if (element.name() == Kind::name) {
        Kind effect;
        const auto read = [&](const char* name, float& value) {
            const bool isTime = name == std::string_view("seconds");
            value = isTime ? readSeconds(element, name, value) : numberOr(element, name, value);
        };
        effect.fields(read);
        return effect;
    }
    if constexpr (sizeof...(Others) > 0) return readEffectAs<Others...>(element);
    return {};
}

// The pointer is never read: its type alone gives the compiler the list of kinds, so one added to
// Effect is found without a change here.
template <class... Kinds>
std::optional<Effect> readEffectAmong(const XmlElement& element, const std::variant<Kinds...>*) {
    return readEffectAs<Kinds...>(element);
}

}  // namespace

std::optional<Effect> readEffect(const XmlElement& element) {
    return readEffectAmong(element, static_cast<const Effect*>(nullptr));
}

std::optional<float> frequencyOf(const std::string& note) {
    // The place of a letter is its distance from C in semitones, as in E at 4 and F at 5. The
    // spaces fill the gaps, so a space as a note is turned away first.
    constexpr std::string_view letters = "C D EF G A B";
    const size_t letter = note.empty() || note[0] == ' ' ? std::string_view::npos : letters.find(note[0]);
    if (letter == std::string_view::npos) return {};
    std::string_view rest = std::string_view(note).substr(1);
    int semitone = static_cast<int>(letter);
    if (rest.starts_with('#')) ++semitone, rest.remove_prefix(1);
    if (rest.starts_with('b')) --semitone, rest.remove_prefix(1);
    if (rest.size() != 1 || rest[0] < '0' || rest[0] > '9') return {};
    // "C5" is 0 - 9 + 12 = 3 semitones above A4, about 523 Hz; "Bb3" is 10 - 9 - 12 = -11, about
    // 233 Hz.
    return 440.0f * std::exp2(static_cast<float>(semitone - 9 + 12 * (rest[0] - '4')) / 12.0f);
}

}  // namespace bake
