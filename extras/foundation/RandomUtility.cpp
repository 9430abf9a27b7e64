/*
 * Draws from a generator of its own once SetSeed has been called, and from the shared Generator()
 * before that. Every draw moves the generator on, so numbers repeat only if the same calls follow
 * the seed in the same order.
 */
#include "extras/foundation/RandomUtility.h"

#include "foundation/RandomUtility.h"

#include <optional>

namespace Tzor::Trevane::RandomUtility {

namespace {

std::optional<std::mt19937> seeded;

std::mt19937& SeededGenerator()
{
    return seeded ? *seeded : Generator();
}

} // namespace

void SetSeed(int32_t seed)
{
    seeded.emplace(static_cast<uint32_t>(seed));
}

float Rand_Deterministic()
{
    constexpr int BITS = 24; // the precision of a float
    // The largest result is 16777215 / 16777216, which a float holds exactly, so nothing rounds up
    // to 1.
    return static_cast<float>(SeededGenerator()() >> (32 - BITS)) / (1 << BITS);
}

float RandRange_Deterministic(float min, float max)
{
    return min + (max - min) * Rand_Deterministic();
}

int RandRange_Deterministic(int min, int max)
{
    // The distribution includes both its ends, hence max - 1.
    return max <= min ? min : std::uniform_int_distribution(min, max - 1)(SeededGenerator());
}

} // namespace Tzor::Trevane::RandomUtility
