// Lets only so many threads at a time do what takes cores or memory; the others wait for their turn, in the order in
// which they came.
//
//     Turns turns(2);  // outside of functions, where it outlives the work
//     ...
//     const Turns::Turn turn(turns);  // until the end of the scope
#pragma once

#include <condition_variable>
#include <cstdint>
#include <mutex>

class Turns {
public:
    explicit Turns(int atOnce) : called(atOnce) {}

    class Turn {
    public:
        explicit Turn(Turns& turns) : turns(turns) { turns.take(); }
        ~Turn() { turns.giveBack(); }
        Turn(const Turn&) = delete;
        Turn& operator=(const Turn&) = delete;

    private:
        Turns& turns;
    };

private:
    void take() {
        std::unique_lock lock(guard);
        changed.wait(lock, [this, number = drawn++] { return number < called; });
    }
    void giveBack() {
        const std::scoped_lock lock(guard);
        ++called;
        changed.notify_all();
    }

    std::mutex guard;
    std::condition_variable changed;
    int64_t drawn = 0, called;  // numbers, as at a counter: all below the second one have had their turn, or have it
};
