#include "bench/Allocations.h"

#include <cstddef>

namespace {

uint64_t count = 0;  // benchmarks run on one thread

}  // namespace

uint64_t allocationsSoFar() { return count; }

// Takes the place of the C library's function in the whole program.
extern "C" void* __libc_malloc(size_t size);
extern "C" void* malloc(size_t size) {
    ++count;
    return __libc_malloc(size);
}
