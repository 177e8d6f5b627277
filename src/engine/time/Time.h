// The clocks. A frame's times are settled once at its start; everything in the frame reads the same values.
#pragma once

#include <cstdint>
#include <ctime>
#include <functional>
#include <string>

namespace Time {

// this frame's step, in seconds
float delta();          // game time: real time multiplied by the scale
float unscaledDelta();  // real time; menus and pop-ups move on it, since they open while the game is paused

// since the start of the program, in seconds
double game();
double real();
int64_t frame();  // frames begun so far

// the device's calendar, in seconds since 1970; a test may have one of its own
std::time_t now();
void setCalendar(std::function<std::time_t()> calendar);

float scale();  // product of all factors

// The engine begins a frame that comes this long after the last one.
void advance(double realSeconds);
void reset();

}  // namespace Time

// One cause of a slower, faster or halted game. The time scale is the product of all factors that exist, each with one
// owner, so nobody can undo another's pause.
class TimeScaleFactor {
public:
    explicit TimeScaleFactor(std::string name);
    ~TimeScaleFactor();
    TimeScaleFactor(const TimeScaleFactor&) = delete;
    TimeScaleFactor& operator=(const TimeScaleFactor&) = delete;

    void set(float factor);
    float get() const { return factor; }
    const std::string& name() const { return label; }

private:
    std::string label;
    float factor = 1.0f;
};
