/*
 * Asks a server for the time and keeps its difference from the device's clock, which GetTime and
 * GetTimestamp add while it counts as reliable. keepAsking starts a request once nextRequest has
 * come; ask, hear and focusChanged move that moment. A failed request or a change of focus makes
 * the time unreliable until the next good answer.
 */
#include "service/messaging/ReliableTimeManager.h"

#include <charconv>
#include <limits>
#include <optional>

#include "engine/platform/Device.h"
#include "engine/resources/Xml.h"
#include "engine/time/Time.h"
#include "service/backend/ServiceSettings.h"

using namespace std::chrono;

namespace {

constexpr double secondsBetweenRequests = 300.0, secondsBeforeRetry = 5.0;
constexpr float longestRequest = 10.0f;  // seconds; a later answer says little about the time

milliseconds deviceTime() { return duration_cast<milliseconds>(system_clock::now().time_since_epoch()); }

// None for what is no time that the game could be played at.
std::optional<milliseconds> readTime(std::string_view text) {
    text = takeUpTo('\0', text);
    int64_t number = 0;
    const auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), number);
    constexpr int64_t latest = int64_t(std::numeric_limits<uint32_t>::max()) * 1000;
    if (problem != std::errc() || end != text.data() + text.size() || number < 0 || number > latest)
        return std::nullopt;
    return milliseconds(number);
}

}  // namespace

void ReliableTimeManager::onCreate() {
    // The first manager stays the one that Instance() returns; a later one destroys itself.
    if (theOne) return destroy();
    theOne = this;
}

void ReliableTimeManager::onStart() {
    Device::onFocusChanged([manager = Ref(this)](bool hasFocus) {
        if (manager) manager->focusChanged(hasFocus);
    });
    startRoutine(*this, keepAsking(), WhileHidden::GoOn);
}

Routine ReliableTimeManager::keepAsking() {
    while (true) {
        if (Time::real() >= nextRequest && !IsUpdating()) ask();
        co_await nextFrame();
    }
}

void ReliableTimeManager::ask() {
    // Set before the address is looked at: without an address the next try comes in 300 seconds,
    // not in the next frame.
    nextRequest = Time::real() + secondsBetweenRequests;
    const std::string& address = ServiceSettings::get().addresses.time;
    if (address.empty()) return;
    request = askWeb({.address = address, .timeoutSeconds = longestRequest});
    request.onEnd(*this, [this, start = steady_clock::now()](const Task<HttpReply>& reply) {
        // After a cancel, focusChanged sets nextRequest itself, and hear would put a retry in its
        // place.
        if (!reply.wasCancelled()) hear(reply, steady_clock::now() - start);
    });
}

void ReliableTimeManager::hear(const Task<HttpReply>& reply, steady_clock::duration travel) {
    const bool hasCome = reply.hasSucceeded() && reply.value().isGood();
    const std::optional<milliseconds> time = hasCome ? readTime(reply.value().body) : std::nullopt;
    // The answer is taken to have been under way for half of the travel. With a server time of
    // 1,000,000 ms, a travel of 200 and a device time of 995,100, the offset is 5,000 ms.
    if (time)
        localOffset = *time + duration_cast<milliseconds>(travel) / 2 - deviceTime();
    else
        nextRequest = Time::real() + secondsBeforeRetry;
    changeReliability(time.has_value());
}

bool ReliableTimeManager::GetTime(system_clock::time_point& utc) const {
    utc = system_clock::time_point(deviceTime() + (isReliable ? localOffset : milliseconds()));
    return isReliable;
}

std::time_t ReliableTimeManager::GetTimestamp() const {
    // Only whole seconds of the offset count: 1,900 ms add 1.
    return Time::now() + (isReliable ? duration_cast<seconds>(localOffset).count() : 0);
}

void ReliableTimeManager::changeReliability(bool isReliableNow) {
    // The state is stored before the event is raised, so listeners who ask see the new one, and
    // they hear only of changes.
    if (std::exchange(isReliable, isReliableNow) != isReliableNow) OnReliabilityChanged.raise(isReliableNow);
}

// While the game is away, the player may set the clock, and an answer that comes meanwhile would seem to travel long.
void ReliableTimeManager::focusChanged(bool hasFocus) {
    request.cancel();
    changeReliability(false);
    // On return the next frame may ask at once.
    nextRequest = hasFocus ? 0.0 : Time::real() + secondsBetweenRequests;
}
