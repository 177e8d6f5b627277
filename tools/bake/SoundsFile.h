// Writes the files that the game plays.
#pragma once

#include "Bake.h"
#include "Synth.h"

namespace bake {

// As it is: quick to load, and played from memory.
void writeWave(const Path& file, const Signal& signal, int rate = samplesPerSecond);

// Compressed with some loss, for what is read while it plays. One or two sides; quality is 0 to 1.
void writeOgg(const Path& file, const std::vector<Signal>& sides, float quality, int rate = samplesPerSecond);

}  // namespace bake
