// Sound as a whole: the engine opens it, and lets time pass for all that plays.
#pragma once

namespace Audio {

void open();  // a machine without a sound device says so once; the game goes on the same, in silence
void step();  // phase of the frame
void close();

}  // namespace Audio
