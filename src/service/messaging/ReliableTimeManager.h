// The time as a server tells it, for whatever depends on the date: a player's clock may be wrong.
//
// It asks at the start, every five minutes and when the game comes back from the background; after a failure every five
// seconds. Meanwhile the device's own time has to do.
#pragma once

#include <chrono>
#include <ctime>

#include "engine/net/Http.h"
#include "engine/routines/Routine.h"
#include "service/backend/Event.h"

class ReliableTimeManager : public Component {
public:
    static ReliableTimeManager* Instance() { return theOne.get(); }

    bool IsReliable() const { return isReliable; }
    bool IsUpdating() const { return request.isRunning(); }
    inline static Event<bool> OnReliabilityChanged;  // with the new state

    bool GetTime(std::chrono::system_clock::time_point& utc) const;  // false: as the device has it
    std::time_t GetTimestamp() const;                                // seconds since 1970, in any case

    void onCreate() override;
    void onStart() override;

private:
    Routine keepAsking();
    void ask();
    void hear(const Task<HttpReply>& reply, std::chrono::steady_clock::duration travel);
    void changeReliability(bool isReliableNow);
    void focusChanged(bool hasFocus);

    inline static Ref<ReliableTimeManager> theOne;

    Task<HttpReply> request;
    double nextRequest = 0.0;                 // on the program's clock
    std::chrono::milliseconds localOffset{};  // from the device's time to the server's
    bool isReliable = false;
};
