/*
 * Six threads take turns from one shared Turns of two, while atomic counters record the highest
 * number at work and the finished passes.
 */
#include "engine/routines/Turns.h"

#include <atomic>
#include <gtest/gtest.h>
#include <thread>
#include <vector>

namespace {

TEST(Turns, NobodyIsLeftWaitingAndNeverTooManyWork) {
    constexpr int atOnce = 2, threads = 6, times = 5000;
    Turns turns(atOnce);
    std::atomic<int> working = 0, most = 0, done = 0;
    const auto work = [&] {
        for (int time = 0; time < times; ++time) {
            const Turns::Turn turn(turns);
            const int now = ++working;
            // A failed exchange reloads before, so the loop ends once most is at least now.
            for (int before = most; before < now && !most.compare_exchange_weak(before, now);) {
            }
            --working;
            ++done;
        }
    };
    {
        // The jthreads join here, making the counts final.
        std::vector<std::jthread> crowd;
        for (int thread = 0; thread < threads; ++thread) crowd.emplace_back(work);
    }
    EXPECT_EQ(done, threads * times);
    EXPECT_LE(most, atOnce);
}

}  // namespace
