#pragma once
// Random numbers, different in every run also for a test that has seeded Engine::Random: ids of requests are made of
// them. Nothing of a match's simulation draws from here. Main thread only.
// extras/foundation/RandomUtility.h has those that follow from a seed.

#include <random>

namespace Tzor::Trevane::RandomUtility {

int RandRange(int min, int max); // both ends included; min if there is nothing between
std::mt19937& Generator();

} // namespace Tzor::Trevane::RandomUtility
