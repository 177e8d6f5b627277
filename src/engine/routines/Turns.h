// Lets only so many threads at a time do what takes cores or memory; the others wait for their turn.
//
//     Turns turns(2);  // outside of functions, where it outlives the work
//     ...
//     const Turns::Turn turn(turns);  // until the end of the scope
//
// std::counting_semaphore would do, but GCC's up to version 12 can leave the last one in the queue asleep for ever.
#pragma once

#include <condition_variable>
#include <mutex>

class Turns {
public:
    explicit Turns(int atOnce) : free(atOnce) {}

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
        changed.wait(lock, [this] { return free > 0; });
        --free;
    }
    void giveBack() {
        const std::scoped_lock lock(guard);
        ++free;
        changed.notify_all();
    }

    std::mutex guard;
    std::condition_variable changed;
    int free;
};
