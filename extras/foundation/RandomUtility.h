#pragma once
// Random numbers that repeat for the same seed, for games in which both devices of a match must draw the same ones:
// turn-based matches set the seed that the server sends. Main thread only.

#include <cstdint>

namespace Tzor::Trevane::RandomUtility {

void SetSeed(int32_t seed);

float Rand_Deterministic(); // from 0 up to 1, but never 1
float RandRange_Deterministic(float min, float max);
int RandRange_Deterministic(int min, int max); // at least min, less than max; min if max isn't greater

} // namespace Tzor::Trevane::RandomUtility
