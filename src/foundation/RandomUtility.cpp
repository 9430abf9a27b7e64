/*
 * Seeds one generator from the system's random device at first use; all callers share and advance
 * its state.
 */
#include "foundation/RandomUtility.h"

namespace Tzor::Trevane::RandomUtility {

std::mt19937& Generator()
{
    static std::mt19937 generator{std::random_device()()};
    return generator;
}

int RandRange(int min, int max)
{
    // The distribution requires min <= max, so other ranges never reach it.
    return max <= min ? min : std::uniform_int_distribution(min, max)(Generator());
}

} // namespace Tzor::Trevane::RandomUtility
