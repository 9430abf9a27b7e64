#pragma once
// Random numbers that differ in every run, even in a test that has seeded Engine::Random. Request ids contain them,
// and the server answers an id that it knows with the earlier reply. Matches use SeededRandom instead. Main thread
// only. extras/foundation/RandomUtility.h has random numbers that follow from a seed.

#include <random>

namespace Tzor::Trevane::RandomUtility {

int RandRange(int min, int max); // both ends included; min if max isn't greater
std::mt19937& Generator();

} // namespace Tzor::Trevane::RandomUtility
