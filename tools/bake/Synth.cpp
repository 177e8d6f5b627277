/*
 * Computes the samples of single notes. The layers of a patch are added into one signal:
 * oscillators, noise or a plucked string go through the filter, the envelope and the drive. Pitch,
 * modulation, tremolo and filter are looked up only once per block of samples. Chance is seeded by
 * the layer's place and the side, so the same call gives the same samples again.
 */
#include "Synth.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

namespace bake {
namespace {

constexpr float rate = samplesPerSecond;
constexpr float silence = 0.0003f;  // of full scale: nobody hears what is below
constexpr size_t block = 16;        // samples between two looks at the curves

// After the given seconds a thousandth is left, since exp(-6.9078) is about 0.001. Zero seconds
// fall at once, without a division by zero.
float fallPerSample(float seconds) {
    return seconds <= 0.0f ? 0.0f : static_cast<float>(std::exp(-6.9078 / (seconds * samplesPerSecond)));
}

// Loudness of one note over time.
class Envelope {
public:
    // A negative release means that the note is never let go. The attack takes at least one
    // sample, so with an attack of 0 the first sample already has the full level.
    Envelope(const Layer& layer, float seconds)
        : layer(layer),
          end(layer.release < 0.0f ? ~size_t{0} : static_cast<size_t>(seconds * rate)),
          attackStep(1.0f / std::max(1.0f, layer.attack * rate)),
          decayFall(fallPerSample(layer.decay)),
          releaseFall(fallPerSample(layer.release)) {}

    float next() {
        if (position++ >= end) return level *= releaseFall;
        if (isRising) {
            level = std::min(1.0f, level + attackStep);
            isRising = level < 1.0f;
        } else if (layer.decay > 0.0f) {
            level = layer.sustain + (level - layer.sustain) * decayFall;
        }
        return level;
    }
    // The level starts at 0, so the attack must not count as silence. With an inaudible sustain,
    // the decay alone can end a note.
    bool isOver() const { return !isRising && level < silence && (position >= end || layer.sustain < silence); }

private:
    const Layer& layer;
    size_t end, position = 0;
    float attackStep, decayFall, releaseFall;
    float level = 0.0f;
    bool isRising = true;
};

// A filter that stays calm while its frequency moves.
class StateFilter {
public:
    void tune(const Layer::Filter& filter, float frequency) {
        // The tangent grows without limit towards half the sample rate, so the frequency stops at
        // 0.45 of the rate.
        const double angle = 3.14159265 * std::clamp(frequency, 10.0f, 0.45f * rate) / samplesPerSecond;
        gain = static_cast<float>(std::tan(angle));
        damping = 2.0f - 1.95f * filter.resonance;
        scale = 1.0f / (1.0f + gain * (gain + damping));
    }
    float next(Layer::Filter::Kind kind, float input) {
        const float high = (input - (gain + damping) * first - second) * scale;
        const float band = gain * high + first;
        const float low = gain * band + second;
        first = gain * high + band;
        second = gain * band + low;
        if (kind == Layer::Filter::Kind::Low) return low;
        return kind == Layer::Filter::Kind::High ? high : band * damping;
    }

private:
    float gain = 0.0f, damping = 2.0f, scale = 1.0f;
    float first = 0.0f, second = 0.0f;
};

// Rounds the corner of a saw or square wave, which would ring in wrong pitches.
float corner(float phase, float step) {
    // The step must be above 0 and below 0.5, so that the two ranges stay apart. The result nears
    // 1 just before the jump and is -1 just after it; taken from a saw, that leaves 0 on both
    // sides.
    if (phase < step) {
        const float x = phase / step;
        return x + x - x * x - 1.0f;
    }
    if (phase > 1.0f - step) {
        const float x = (phase - 1.0f) / step;
        return x * x + x + x + 1.0f;
    }
    return 0.0f;
}

struct Oscillator {
    float phase = 0.0f;
    float modulatorPhase = 0.0f;
    float tuning = 1.0f;

    float next(const Layer& layer, float step, float modulation) {
        step = std::min(step * tuning, 0.45f);
        phase += step;
        phase -= std::floor(phase);
        switch (layer.wave) {
            case Wave::Saw:
                return 2.0f * phase - 1.0f - corner(phase, step);
            case Wave::Square: {
                float other = phase + 1.0f - layer.width;
                other -= std::floor(other);
                return (phase < layer.width ? 1.0f : -1.0f) + corner(phase, step) - corner(other, step);
            }
            case Wave::Triangle:
                return 4.0f * std::abs(phase - 0.5f) - 1.0f;
            default:
                break;
        }
        if (modulation == 0.0f) return sineOf(phase);
        modulatorPhase += step * layer.modulatorRatio;
        modulatorPhase -= std::floor(modulatorPhase);
        // The factor is 1 / (2 * pi) and turns radians into turns: a modulation of 2 shifts the
        // phase by up to 0.318.
        return sineOf(phase + modulation * 0.15915494f * sineOf(modulatorPhase));
    }
};

// A plucked string: a burst of noise goes round and is worn off each time.
class String {
public:
    String(float frequency, float damping, Dice& dice) : wear(0.1f + 0.4f * damping), loss(0.9995f - 0.01f * damping) {
        // The line's length is a whole number; a filter that only delays adds the rest of the pitch.
        const float length = rate / frequency + wear;
        // Above the shortest line of 2, this leaves a rest of 0.1 to 1.1 samples to the delaying
        // filter; a rest near 0 would bring its share near 1, where it hardly settles. A length of
        // 100.5 gives 100 samples, a rest of 0.5 and a share of 1/3.
        line.resize(std::max<size_t>(2, static_cast<size_t>(length - 0.1f)));
        const float rest = length - static_cast<float>(line.size());
        share = (1.0f - rest) / (1.0f + rest);
        float last = 0.0f;
        for (float& sample : line) sample = last = 0.4f * last + 0.6f * dice.between(-1.0f, 1.0f);
    }
    float next() {
        const float out = line[at];
        const float worn = out + (line[(at + 1) % line.size()] - out) * wear;
        tuned = share * (worn - tuned) + std::exchange(before, worn);
        line[at] = tuned * loss;
        at = (at + 1) % line.size();
        return out;
    }

private:
    Signal line;
    float wear, loss, share;
    float before = 0.0f, tuned = 0.0f;
    size_t at = 0;
};

void playLayer(const Layer& layer, float frequency, float seconds, int side, uint32_t seed, Signal& out) {
    Dice dice(seed * 2 + static_cast<uint32_t>(side));
    std::vector<Oscillator> oscillators(static_cast<size_t>(layer.voices));
    for (size_t index = 0; index < oscillators.size(); ++index) {
        // One voice stays in tune and starts at phase 0; the division below would be by zero.
        if (layer.voices == 1) break;
        // Three voices get -0.5, 0 and 0.5, so detune is the distance in semitones from the lowest
        // to the highest. The other side has them in reverse, which spreads the voices.
        const float place = static_cast<float>(index) / static_cast<float>(layer.voices - 1) - 0.5f;
        oscillators[index].tuning = std::exp2((side == 0 ? place : -place) * layer.detune / 12.0f);
        oscillators[index].phase = dice.between(0.0f, 1.0f);
    }
    std::optional<String> string;
    // The string's pitch is fixed here: bend and vibrato do not reach it.
    if (layer.wave == Wave::Pluck) string.emplace(frequency, layer.damping, dice);
    Envelope envelope(layer, seconds);
    StateFilter filter;
    const bool filters = layer.filter.kind != Layer::Filter::Kind::None;
    // Voices at random phases add up by their power, so each of four is halved.
    const float loudness = layer.level / std::sqrt(static_cast<float>(layer.voices));
    const size_t first = static_cast<size_t>(layer.start * rate);
    // A layer that is never released and has an audible sustain would not end by itself.
    constexpr size_t longest = static_cast<size_t>(30.0f * rate);

    float step = 0.0f, modulation = 0.0f, tremolo = 1.0f;
    for (size_t index = 0; index < longest && !envelope.isOver(); ++index) {
        if (index % block == 0) {
            if (out.size() < first + index + block) out.resize(first + index + block);
            const float time = static_cast<float>(index) / rate;
            float bend = layer.bend.at(time);
            if (time > layer.vibratoDelay)
                bend += layer.vibratoDepth * sineOf((time - layer.vibratoDelay) * layer.vibratoRate);
            const float pitch = frequency * std::exp2(bend / 12.0f);
            step = pitch / rate;
            modulation = layer.modulation.at(time);
            tremolo = 1.0f - layer.tremoloDepth * (0.5f + 0.5f * sineOf(time * layer.tremoloRate));
            if (filters)
                filter.tune(layer.filter, layer.filter.frequency.at(time) * (layer.filter.followsNote ? pitch : 1.0f));
        }
        float sample = 0.0f;
        if (layer.wave == Wave::Noise)
            sample = dice.between(-1.0f, 1.0f);
        else if (layer.wave == Wave::Pluck)
            sample = string->next();
        else
            for (Oscillator& oscillator : oscillators) sample += oscillator.next(layer, step, modulation);

        if (filters) sample = filter.next(layer.filter.kind, sample);
        sample *= envelope.next();
        if (layer.drive > 0.0f) {
            // Comes after the envelope, so loud moments are bent more than quiet ones. The result
            // stays between -1 and 1: a sample of 1 with a drive of 3 gives 4 / 5.
            const float driven = sample * (1.0f + layer.drive);
            sample = driven / (1.0f + std::abs(driven));
        }
        out[first + index] += sample * loudness * tremolo;
    }
}

}  // namespace

// Needs at least one point, and the points in order of time. Two points at the same time make a
// jump: the loop passes over the pair before it could divide by zero.
float Curve::at(float seconds) const {
    if (seconds <= points.front().seconds) return points.front().value;
    for (size_t index = 1; index < points.size(); ++index) {
        const Point &from = points[index - 1], &to = points[index];
        if (seconds >= to.seconds) continue;
        const float share = (seconds - from.seconds) / (to.seconds - from.seconds);
        // Equal ratios suit frequencies: halfway from 200 to 800 is 400. With a value of 0 or
        // below there is no such ratio, so the line is straight.
        if (from.value > 0.0f && to.value > 0.0f) return from.value * std::pow(to.value / from.value, share);
        return from.value + (to.value - from.value) * share;
    }
    return last();
}

float Dice::between(float low, float high) {
    // A state of 0 would stay 0 for ever. The upper 24 bits are used, which a float holds exactly,
    // so the share stays below 1.
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    return low + (high - low) * static_cast<float>(state >> 8) * (1.0f / 16777216.0f);
}

float sineOf(float turns) {
    turns -= std::floor(turns + 0.5f);                            // -0.5 to 0.5
    // An eighth of a turn gives 0.75 here and 0.708 in the end; the true sine is 0.707.
    const float half = turns * (8.0f - 16.0f * std::abs(turns));  // a parabola, then bent into shape
    return half * (0.775f + 0.225f * std::abs(half));
}

float decibels(float value) { return static_cast<float>(std::pow(10.0, value / 20.0)); }

Signal play(const Patch& patch, float frequency, float seconds, int side) {
    Signal signal;
    uint32_t seed = 1;
    for (const Layer& layer : patch.layers) playLayer(layer, frequency, seconds, side, seed++, signal);
    return signal;
}

void mix(Signal& target, const Signal& added, size_t from, float level) {
    // The target grows to hold the whole of the added sound; from counts samples.
    if (target.size() < from + added.size()) target.resize(from + added.size());
    for (size_t index = 0; index < added.size(); ++index) target[from + index] += added[index] * level;
}

}  // namespace bake
