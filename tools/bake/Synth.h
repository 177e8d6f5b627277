// The synthesiser behind every sound and tune: layers of oscillators or noise, each with its envelope and filter.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace bake {

constexpr int samplesPerSecond = 44100;

using Signal = std::vector<float>;  // one channel; full scale is 1

// A value that changes with time, straight from point to point in the ear's terms: half the way is the geometric
// middle.
struct Curve {
    struct Point {
        float seconds = 0.0f;
        float value = 0.0f;
    };
    std::vector<Point> points;  // in order of time; the value stays before the first and after the last

    Curve(float value = 0.0f) : points{{0.0f, value}} {}
    float at(float seconds) const;
    float last() const { return points.back().value; }
};

enum class Wave { Sine, Triangle, Saw, Square, Noise, Pluck };

struct Layer {
    Wave wave = Wave::Sine;
    float level = 1.0f;
    float start = 0.0f;  // seconds after the note begins

    // pitch
    Curve bend;                                                          // in semitones
    float vibratoRate = 0.0f, vibratoDepth = 0.0f, vibratoDelay = 0.0f;  // depth in semitones
    int voices = 1;                                                      // several ones slightly out of tune sound wide
    float detune = 0.0f;                                                 // semitones between the outer ones
    float width = 0.5f;                                                  // share of a square wave that is up
    float modulatorRatio = 1.0f;
    Curve modulation;      // how far the modulator bends a sine, in radians; bells and metal
    float damping = 0.5f;  // of a pluck, 0 to 1

    // loudness over time: rises, falls to the sustained part of it, and dies away after the note has ended
    float attack = 0.002f, decay = 0.0f, sustain = 1.0f, release = 0.05f;  // each fall is down to a thousandth
    // A release below 0 lets it ring on after the end of the note.
    float tremoloRate = 0.0f, tremoloDepth = 0.0f;

    // tone
    struct Filter {
        enum class Kind { None, Low, Band, High } kind = Kind::None;
        Curve frequency;
        bool followsNote = false;  // then the curve holds multiples of the note's frequency
        float resonance = 0.0f;    // 0 to 1
    } filter;
    float drive = 0.0f;  // more of it distorts more
};

struct Patch {
    std::vector<Layer> layers;
};

// One note, until it can't be heard any more. The two sides of a stereo sound differ a little where a layer has several
// voices; a mono sound has side 0 alone.
Signal play(const Patch& patch, float frequency, float seconds, int side = 0);

void mix(Signal& target, const Signal& added, size_t from, float level = 1.0f);  // grows the target as needed

float decibels(float value);  // -6 gives about a half

// Random numbers that are the same on every machine.
class Dice {
public:
    explicit Dice(uint32_t seed) : state(seed * 2654435761u + 0x9e3779b9u) {}
    float between(float low, float high);

private:
    uint32_t state;
};

// 0 to 1 is one turn. As good as the real one for the ear, and the same on every processor.
float sineOf(float turns);

}  // namespace bake
