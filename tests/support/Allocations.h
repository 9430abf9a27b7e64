#pragma once
// Counts calls of operator new, for tests and benchmarks of code that must not allocate after its first calls.

#include <cstdint>

// The calling thread's allocations since it started.
int64_t AllocationCount();
