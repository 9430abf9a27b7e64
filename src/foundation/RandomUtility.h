#pragma once
// Random numbers: the same sequence for the same seed once one was set, else different in every run. Nothing of a
// match's simulation draws from here. Main thread only.

#include <cstdint>

namespace Tzor::Trevane {

struct RandomUtility
{
    static void SetSeed(int32_t seed);

    static float Rand_Deterministic(); // from 0 up to, but never, 1
    static float RandRange_Deterministic(float min, float max);
    static int RandRange_Deterministic(int min, int max); // never max; min if there is nothing between

    // Both ends included, and never from the seeded sequence.
    static int RandRange(int min, int max);
};

} // namespace Tzor::Trevane
