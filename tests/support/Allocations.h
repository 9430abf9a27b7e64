#pragma once
// Counts calls of operator new, for tests and benchmarks of code that must not allocate once it is warm.

#include <cstdint>

// The calling thread's allocations since it started.
int64_t AllocationCount();
