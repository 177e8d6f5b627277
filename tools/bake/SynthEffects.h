// What happens to a sound after it was played: rooms, echoes, dirt, and how loud it is in the end.
#pragma once

#include <variant>
#include <vector>

#include "Synth.h"

namespace bake {

// Each is named in descriptions as here, and so are its values.
struct Drive {
    static constexpr char name[] = "drive";
    float amount = 4.0f;
    void fields(auto& f) { f("amount", amount); }
};
struct Crush {  // the sound of a very cheap chip
    static constexpr char name[] = "crush";
    float bits = 8.0f;
    float rate = 11025.0f;
    void fields(auto& f) { f("bits", bits), f("rate", rate); }
};
struct Equalizer {
    static constexpr char name[] = "equalizer";
    float highpass = 0.0f, lowpass = 0.0f;  // in Hz; 0: none
    void fields(auto& f) { f("highpass", highpass), f("lowpass", lowpass); }
};
struct Peak {  // lifts or lowers what is around a frequency
    static constexpr char name[] = "peak";
    float frequency = 1000.0f;
    float gain = 6.0f;   // decibels
    float width = 1.0f;  // octaves
    void fields(auto& f) { f("frequency", frequency), f("gain", gain), f("width", width); }
};
struct Ring {  // multiplied with a sine: a robot's throat
    static constexpr char name[] = "ring";
    float frequency = 60.0f;
    float mix = 1.0f;
    void fields(auto& f) { f("frequency", frequency), f("mix", mix); }
};
struct Chorus {
    static constexpr char name[] = "chorus";
    float depth = 0.003f;  // seconds
    float speed = 0.8f;
    float mix = 0.5f;
    void fields(auto& f) { f("depth", depth), f("speed", speed), f("mix", mix); }
};
struct Echo {
    static constexpr char name[] = "echo";
    float seconds = 0.25f;
    float feedback = 0.4f;
    float mix = 0.3f;
    void fields(auto& f) { f("seconds", seconds), f("feedback", feedback), f("mix", mix); }
};
struct Reverb {
    static constexpr char name[] = "reverb";
    float seconds = 1.0f;  // until it has died away
    float mix = 0.2f;
    float damping = 0.4f;  // of the heights
    void fields(auto& f) { f("seconds", seconds), f("mix", mix), f("damping", damping); }
};
struct Compress {  // soft passages come forward
    static constexpr char name[] = "compress";
    float amount = 0.5f;
    void fields(auto& f) { f("amount", amount); }
};
using Effect = std::variant<Drive, Crush, Equalizer, Peak, Ring, Chorus, Echo, Reverb, Compress>;

// Grows the signal where the effect rings on. The two sides of a stereo sound hear slightly different rooms.
void apply(const Effect& effect, Signal& signal, int side = 0, int rate = samplesPerSecond);

// How loud the loudest part of this length is to the ear, in decibels below full scale; both sides of a stereo sound.
float loudness(const std::vector<const Signal*>& sides, float seconds, int rate = samplesPerSecond);

// How loud a sound is in the end.
struct Mastering {
    float loudness = -18.0f;
    float window = 0.15f;  // seconds, as for loudness()
    float ceiling = 0.5f;  // peaks that would go beyond it are held back softly: other sounds play on top
};
void master(const std::vector<Signal*>& sides, const Mastering& wanted, int rate = samplesPerSecond);

// Silence at the end is cut off, and both ends start and finish at zero, so that nothing clicks.
void trim(Signal& signal, int rate = samplesPerSecond);

}  // namespace bake
