/*
 * Keeps the clocks and the product of all living factors. Setting or destroying a factor rebuilds
 * the product, and advance() then applies it to the real step, so a scale changed in mid-frame
 * shows in delta() only from the next advance() on.
 */
#include "engine/time/Time.h"

#include <vector>

namespace {

struct Clocks {
    float delta = 0.0f, unscaledDelta = 0.0f;
    double game = 0.0, real = 0.0;
    int64_t frame = 0;
};

Clocks clocks;
std::function<std::time_t()> ownCalendar;
float product = 1.0f;

std::vector<const TimeScaleFactor*>& factors() {
    static std::vector<const TimeScaleFactor*> all;
    return all;
}

// Built anew from all factors, since a factor of 0 could not be divided out again.
void multiply() {
    product = 1.0f;
    for (const TimeScaleFactor* factor : factors()) product *= factor->get();
}

}  // namespace

float Time::delta() { return clocks.delta; }
float Time::unscaledDelta() { return clocks.unscaledDelta; }
double Time::game() { return clocks.game; }
double Time::real() { return clocks.real; }
int64_t Time::frame() { return clocks.frame; }
std::time_t Time::now() { return ownCalendar ? ownCalendar() : std::time(nullptr); }
void Time::setCalendar(std::function<std::time_t()> calendar) { ownCalendar = std::move(calendar); }
float Time::scale() { return product; }

// With a scale of 0.5, a step of 0.02 adds 0.02 to real() and 0.01 to game().
void Time::advance(double realSeconds) {
    clocks.unscaledDelta = static_cast<float>(realSeconds);
    clocks.delta = clocks.unscaledDelta * product;
    clocks.real += realSeconds;
    clocks.game += realSeconds * static_cast<double>(product);
    ++clocks.frame;
}

// The factors and their product stay, as they belong to living owners.
void Time::reset() {
    clocks = {};
    ownCalendar = nullptr;
}

// A new factor is 1, so the product still holds.
TimeScaleFactor::TimeScaleFactor(std::string name) : label(std::move(name)) { factors().push_back(this); }

TimeScaleFactor::~TimeScaleFactor() {
    std::erase(factors(), this);
    multiply();
}

void TimeScaleFactor::set(float value) {
    factor = value;
    multiply();
}
