// A tune as people write it: instruments, sections with chords and parts, and the order in which they are played.
// content/music/README.md explains the notation.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "SynthEffects.h"
#include "XmlSource.h"

namespace bake {

struct Instrument {
    Patch patch;
    std::vector<Effect> effects;
    float level = 0.0f;   // decibels: 0 leads, -10 accompanies
    float pan = 0.0f;     // -1 left, 1 right
    float room = 0.15f;   // how much of it the room gives back
    float legato = 0.9f;  // share of a step that its last note fills
    float pitch = 0.0f;   // of a drum, which has only one; 0: it plays notes
};
using Band = std::map<std::string, Instrument>;

struct Note {
    double beat = 0.0;
    double beats = 0.0;  // how long
    float frequency = 0.0f;
    float level = 1.0f;
};

struct Tune {
    double beatsPerMinute = 120.0;
    double beats = 0.0;  // the whole length
    double swing = 0.0;  // 0: straight; 0.33: the second half of a beat comes as late as in a shuffle
    float loudness = -16.0f;
    float roomSeconds = 1.4f;
    bool isLoop = false;                             // what still sounds at its end is heard at its beginning
    std::map<std::string, std::vector<Note>> parts;  // by instrument
    Band band;
};

Band readBand(const Path& file);
Tune readTune(const Path& file, const Band& band);

std::vector<Signal> perform(const Tune& tune);  // left and right

}  // namespace bake
