/*
 * Rewrites sounds one effect at a time, then measures, levels and trims them. apply() hands
 * whichever effect the variant holds to the run() overload for its type, which changes the signal
 * in place; echo and reverb also lengthen it. Nothing is kept between calls, so each side of a
 * stereo sound is a call of its own, and the side number makes chorus, echo and reverb differ.
 * master() takes its gain from loudness(), which filters copies and leaves the signals as they
 * were.
 */
#include "SynthEffects.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace bake {
namespace {

// Two poles, two zeros: the usual small filter.
class Biquad {
public:
    static Biquad pass(bool high, float frequency, int rate, double quality = std::numbers::sqrt2 / 2) {
        const Angle angle(frequency, rate, quality);
        const double side = high ? 1 + angle.cosine : 1 - angle.cosine;
        return Biquad({side / 2, high ? -side : side, side / 2}, {1 + angle.alpha, -2 * angle.cosine, 1 - angle.alpha});
    }
    // The lift is in the zeros and again, inverted, in the poles, so the gain in the middle is its
    // square: hence 40 and not 20. For 6 dB, lift is about 1.41 and the middle comes out about
    // doubled.
    static Biquad peak(float frequency, float gain, float octaves, int rate) {
        const double quality = 1 / (2 * std::sinh(std::numbers::ln2 / 2 * octaves));
        const Angle angle(frequency, rate, quality);
        const double lift = std::pow(10.0, gain / 40);
        return Biquad({1 + angle.alpha * lift, -2 * angle.cosine, 1 - angle.alpha * lift},
                      {1 + angle.alpha / lift, -2 * angle.cosine, 1 - angle.alpha / lift});
    }
    // Everything above the frequency, lifted: how the head hears.
    static Biquad highShelf(float frequency, float gain, int rate) {
        const Angle angle(frequency, rate, std::numbers::sqrt2 / 2);
        const double lift = std::pow(10.0, gain / 40), root = 2 * std::sqrt(lift) * angle.alpha, c = angle.cosine;
        return Biquad(
            {lift * (lift + 1 + (lift - 1) * c + root), -2 * lift * (lift - 1 + (lift + 1) * c),
             lift * (lift + 1 + (lift - 1) * c - root)},
            {lift + 1 - (lift - 1) * c + root, 2 * (lift - 1 - (lift + 1) * c), lift + 1 - (lift - 1) * c - root});
    }

    float next(float input) {
        const double out = zeros[0] * input + first;
        first = zeros[1] * input - poles[1] * out + second;
        second = zeros[2] * input - poles[2] * out;
        return static_cast<float>(out);
    }
    void run(Signal& signal) {
        for (float& sample : signal) sample = next(sample);
    }

private:
    struct Angle {
        Angle(double frequency, int rate, double quality) {
            // Kept below half the sample rate, beyond which the sine would turn negative and the
            // filter would grow without end. At 44100 the limit is 19845 Hz.
            const double turn = 2 * std::numbers::pi * std::min(frequency, 0.45 * rate) / rate;
            cosine = std::cos(turn);
            alpha = std::sin(turn) / (2 * quality);
        }
        double cosine, alpha;
    };
    Biquad(std::array<double, 3> zeros, std::array<double, 3> poles) : zeros(zeros), poles(poles) {
        // poles[0] is the parameter, not the member, so it keeps its value while the member's own
        // first entry becomes 1. next() counts on that 1 and leaves the entry out.
        for (double& zero : this->zeros) zero /= poles[0];
        for (double& pole : this->poles) pole /= poles[0];
    }

    std::array<double, 3> zeros, poles;
    double first = 0, second = 0;
};

size_t samplesIn(float seconds, int rate) {
    return static_cast<size_t>(std::max(0.0f, seconds * static_cast<float>(rate)));
}

void run(const Drive& drive, Signal& signal, int, int) {
    for (float& sample : signal) {
        const float driven = sample * (1.0f + drive.amount);
        sample = driven / (1.0f + std::abs(driven));
    }
}

void run(const Crush& crush, Signal& signal, int, int rate) {
    const float steps = std::exp2(crush.bits - 1.0f);
    const float stride = std::max(1.0f, static_cast<float>(rate) / crush.rate);
    float held = 0.0f, due = 0.0f;
    for (float& sample : signal) {
        // Adding the stride, rather than setting it, keeps its fraction: for a rate of 8000 at
        // 44100 it is 5.5125, so a value is held for 5 or 6 samples.
        if ((due -= 1.0f) <= 0.0f) {
            held = std::round(sample * steps) / steps;
            due += stride;
        }
        sample = held;
    }
}

void run(const Equalizer& equalizer, Signal& signal, int, int rate) {
    if (equalizer.highpass > 0.0f) Biquad::pass(true, equalizer.highpass, rate).run(signal);
    if (equalizer.lowpass > 0.0f) Biquad::pass(false, equalizer.lowpass, rate).run(signal);
}

void run(const Peak& peak, Signal& signal, int, int rate) {
    Biquad::peak(peak.frequency, peak.gain, peak.width, rate).run(signal);
}

void run(const Ring& ring, Signal& signal, int, int rate) {
    for (size_t index = 0; index < signal.size(); ++index) {
        // Whole turns are dropped while still in double, as a float loses the fraction once the
        // count gets large.
        const double turns = static_cast<double>(ring.frequency) * static_cast<double>(index) / rate;
        const float sine = sineOf(static_cast<float>(turns - std::floor(turns)));
        signal[index] *= 1.0f - ring.mix + ring.mix * sine;
    }
}

void run(const Chorus& chorus, Signal& signal, int side, int rate) {
    // Late samples must come from the untouched sound; reading the signal itself would feed the
    // chorus back into itself.
    const Signal dry = signal;
    const float middle = static_cast<float>(rate) * 0.012f, swing = static_cast<float>(rate) * chorus.depth;
    for (size_t index = 0; index < signal.size(); ++index) {
        const float turns =
            static_cast<float>(index) / static_cast<float>(rate) * chorus.speed + (side == 0 ? 0.0f : 0.25f);
        const float delay = middle + swing * sineOf(turns);
        const auto whole = static_cast<size_t>(delay);
        if (index < whole + 1) continue;
        const float share = delay - static_cast<float>(whole);
        const float late = dry[index - whole] * (1.0f - share) + dry[index - whole - 1] * share;
        signal[index] = dry[index] * (1.0f - 0.5f * chorus.mix) + late * chorus.mix;
    }
}

void run(const Echo& echo, Signal& signal, int side, int rate) {
    // The echo comes from one side, then from the other.
    const size_t delay = std::max<size_t>(1, samplesIn(echo.seconds * (side == 0 ? 1.0f : 1.5f), rate));
    size_t repeats = 0;
    // Counts the copies above 0.003, 12 at most, so that a feedback of 1 or more ends too. The
    // defaults give 0.3, 0.12, 0.048, 0.0192, 0.0077 and 0.0031: six, or 1.5 seconds more on side
    // 0.
    for (float gain = echo.mix; gain > 0.003f && repeats < 12; gain *= echo.feedback) ++repeats;
    const Signal dry = signal;
    signal.resize(signal.size() + delay * repeats);
    float gain = echo.mix;
    for (size_t from = delay; from < signal.size(); from += delay) {
        for (size_t index = 0; index < dry.size() && from + index < signal.size(); ++index)
            signal[from + index] += dry[index] * gain;
        gain *= echo.feedback;
    }
}

// Eight lines of different length, mixed into one another each time round.
void run(const Reverb& reverb, Signal& signal, int side, int rate) {
    constexpr std::array<float, 8> lengths = {0.0297f, 0.0371f, 0.0411f, 0.0437f, 0.0533f, 0.0597f, 0.0671f, 0.0739f};
    struct Line {
        Signal samples;
        size_t at = 0;
        float feedback = 0.0f, worn = 0.0f;
    };
    std::array<Line, lengths.size()> lines;
    for (size_t index = 0; index < lines.size(); ++index) {
        const float seconds = lengths[index] * (side == 0 ? 1.0f : 1.037f);
        lines[index].samples.resize(samplesIn(seconds, rate) + 1);
        // Chosen so that each line is down to a thousandth after the same time, whatever its
        // length: 0.0411 seconds in a reverb of 1 second give 0.75 per pass, and about 24 passes
        // fit in.
        lines[index].feedback = static_cast<float>(std::pow(0.001, seconds / std::max(0.05f, reverb.seconds)));
    }
    // The tail is added before dry is copied, so both have the same length and every index below
    // fits both.
    signal.resize(signal.size() + samplesIn(reverb.seconds, rate));
    const size_t early = samplesIn(0.012f, rate);
    const Signal dry = signal;
    for (size_t index = 0; index < signal.size(); ++index) {
        float sum = 0.0f, room = 0.0f;
        std::array<float, lengths.size()> outs;
        for (size_t line = 0; line < lines.size(); ++line) {
            Line& at = lines[line];
            at.worn += (at.samples[at.at] - at.worn) * (1.0f - reverb.damping);
            outs[line] = at.worn * at.feedback;
            sum += outs[line];
            room += line % 2 == 0 ? outs[line] : -outs[line];
        }
        const float input = index >= early ? dry[index - early] : 0.0f;
        // Needs the outputs of all lines, so it can't join the loop above. Taking a quarter of the
        // sum from each output mixes the lines without adding energy, so only feedback and damping
        // make the room fade.
        for (size_t line = 0; line < lines.size(); ++line) {
            Line& at = lines[line];
            at.samples[at.at] = input + outs[line] - sum * (2.0f / static_cast<float>(lines.size()));
            at.at = (at.at + 1) % at.samples.size();
        }
        signal[index] = dry[index] + room * reverb.mix;
    }
}

void run(const Compress& compress, Signal& signal, int, int rate) {
    const float attack = 1.0f / (0.003f * static_cast<float>(rate)),
                release = 1.0f / (0.08f * static_cast<float>(rate));
    float level = 0.0f, peak = 0.0f;
    for (const float sample : signal) peak = std::max(peak, std::abs(sample));
    if (peak <= 0.0f) return;
    for (float& sample : signal) {
        // Measured against the sound's own peak, so that amount works alike on quiet and loud
        // sounds. At the default amount a level of 0.25 is doubled, and the floor of 0.05 limits
        // the lift to about 4.5 times.
        const float now = std::abs(sample) / peak;
        level += (now - level) * (now > level ? attack : release);
        sample *= std::pow(std::max(level, 0.05f), -compress.amount);
    }
}

}  // namespace

void apply(const Effect& effect, Signal& signal, int side, int rate) {
    std::visit([&](const auto& kind) { run(kind, signal, side, rate); }, effect);
}

float loudness(const std::vector<const Signal*>& sides, float seconds, int rate) {
    std::vector<double> energy;
    for (const Signal* side : sides) {
        Signal heard = *side;
        Biquad::highShelf(1500.0f, 4.0f, rate).run(heard);
        Biquad::pass(true, 130.0f, rate).run(heard);  // small speakers give little below
        energy.resize(std::max(energy.size(), heard.size()));
        for (size_t index = 0; index < heard.size(); ++index)
            energy[index] += static_cast<double>(heard[index]) * heard[index];
    }
    const size_t window = std::max<size_t>(1, samplesIn(seconds, rate));
    double sum = 0, loudest = 1e-12;
    for (size_t index = 0; index < energy.size(); ++index) {
        sum += energy[index];
        if (index >= window) sum -= energy[index - window];
        loudest = std::max(loudest, sum);
    }
    // Divided by the full window even if the sound is shorter, so one that fills half of it counts
    // 3 dB less than the same level held throughout. The sides are added up, not averaged.
    return static_cast<float>(10 * std::log10(loudest / static_cast<double>(window)));
}

void master(const std::vector<Signal*>& sides, const Mastering& wanted, int rate) {
    const float ceiling = wanted.ceiling, knee = 0.75f * ceiling;
    // One gain for all sides keeps the balance between them. It is worked out before the peaks are
    // held back.
    const float gain = decibels(wanted.loudness - loudness({sides.begin(), sides.end()}, wanted.window, rate));
    for (Signal* side : sides) {
        for (float& sample : *side) {
            sample *= gain;
            const float over = std::abs(sample) - knee;
            if (over <= 0.0f) continue;
            // Leaves the straight part at the knee with the same slope and closes in on the
            // ceiling: for a ceiling of 0.5 the knee is 0.375, and a sample of 0.8 comes out at
            // about 0.47.
            const float held = knee + (ceiling - knee) * over / (over + ceiling - knee);
            sample = std::copysign(held, sample);
        }
    }
}

void trim(Signal& signal, int rate) {
    // The cut has to come first, since it leaves a new last sample for the fade to bring to zero.
    // The fade-out takes at most half of the sound, so a very short one isn't faded from end to
    // end.
    constexpr float quiet = 0.0008f;
    while (!signal.empty() && std::abs(signal.back()) < quiet) signal.pop_back();
    const size_t fadeIn = std::min(signal.size(), samplesIn(0.0005f, rate));
    const size_t fadeOut = std::min(signal.size() / 2, samplesIn(0.01f, rate));
    for (size_t index = 0; index < fadeIn; ++index)
        signal[index] *= static_cast<float>(index) / static_cast<float>(fadeIn);
    for (size_t index = 0; index < fadeOut; ++index)
        signal[signal.size() - 1 - index] *= static_cast<float>(index) / static_cast<float>(fadeOut);
}

}  // namespace bake
