// Counts what a stretch of code takes from the heap, whoever asks: ours, the standard library's or a third party's.
#pragma once

#include <benchmark/benchmark.h>

#include <cstdint>

uint64_t allocationsSoFar();

// Shows a benchmark's allocations per round. Make it after a warm-up, just before the loop.
class AllocationsShown {
public:
    explicit AllocationsShown(benchmark::State& state) : state(state), before(allocationsSoFar()) {}
    ~AllocationsShown() {
        state.counters["allocations"] =
            benchmark::Counter(static_cast<double>(allocationsSoFar() - before), benchmark::Counter::kAvgIterations);
    }
    AllocationsShown(const AllocationsShown&) = delete;
    AllocationsShown& operator=(const AllocationsShown&) = delete;

private:
    benchmark::State& state;
    uint64_t before;
};
