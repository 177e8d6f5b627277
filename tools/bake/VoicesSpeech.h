// Text to speech.
#pragma once

#include <string>
#include <vector>

#include "Synth.h"

namespace bake {

constexpr int speechRate = 22050;  // samples a second

struct Speaker {
    std::string name = "en-us";  // a language, and a variant behind a plus: "en-us+m3"
    int speed = 165;             // words a minute
    int pitch = 50;              // 0 to 99
    int range = 50;              // how far it moves: 0 is a monotone
};

// One signal for each line. No signals if there is no such speaker.
std::vector<Signal> speak(const Speaker& speaker, const std::vector<std::string>& lines);

}  // namespace bake
