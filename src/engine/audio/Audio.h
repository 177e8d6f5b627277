// Sound as a whole: the engine opens it, and lets time pass for all that plays.
#pragma once

#include <filesystem>

namespace Audio {

void open();  // a machine without a sound device says so once; the game goes on the same, in silence
void record(const std::filesystem::path& file);  // opens a sound file in place of a device
void step();                                     // phase of the frame
void close();

}  // namespace Audio
