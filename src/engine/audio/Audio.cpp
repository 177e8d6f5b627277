/*
 * Passes opening, recording and closing on to the speakers, and turns a refusal into a line in the
 * log.
 */
#include "engine/audio/Audio.h"

#include "engine/audio/Speakers.h"
#include "engine/log/Log.h"

void Audio::open() {
    if (!Speakers::open()) logWarning("no sound device: the game goes on in silence");
}

void Audio::record(const std::filesystem::path& file) {
    if (!Speakers::record(file)) logError("{} can't be recorded", file.string());
}

void Audio::close() { Speakers::close(); }
