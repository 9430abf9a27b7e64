#pragma once
// Random numbers that are the same for the same seed once one was set, for games that draw on both devices of a match:
// the turn-based matches set the seed that their server sends. Main thread only.

#include <cstdint>

namespace Tzor::Trevane::RandomUtility {

void SetSeed(int32_t seed);

float Rand_Deterministic(); // from 0 up to, but never, 1
float RandRange_Deterministic(float min, float max);
int RandRange_Deterministic(int min, int max); // never max; min if there is nothing between

} // namespace Tzor::Trevane::RandomUtility
