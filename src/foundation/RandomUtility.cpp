#include "foundation/RandomUtility.h"

#include <optional>
#include <random>

namespace Tzor::Trevane {

namespace {

std::optional<std::mt19937> seeded;

std::mt19937& Unseeded()
{
    static std::mt19937 generator{std::random_device()()};
    return generator;
}

std::mt19937& Generator()
{
    return seeded ? *seeded : Unseeded();
}

} // namespace

void RandomUtility::SetSeed(int32_t seed)
{
    seeded.emplace(static_cast<uint32_t>(seed));
}

float RandomUtility::Rand_Deterministic()
{
    constexpr int BITS = 24; // as many as a float holds
    return static_cast<float>(Generator()() >> (32 - BITS)) / (1 << BITS);
}

float RandomUtility::RandRange_Deterministic(float min, float max)
{
    return min + (max - min) * Rand_Deterministic();
}

int RandomUtility::RandRange_Deterministic(int min, int max)
{
    return max <= min ? min : std::uniform_int_distribution(min, max - 1)(Generator());
}

int RandomUtility::RandRange(int min, int max)
{
    return max <= min ? min : std::uniform_int_distribution(min, max)(Unseeded());
}

} // namespace Tzor::Trevane
