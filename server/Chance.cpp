/*
 * One generator serves the whole program. Seeding and drawing both change its state, so both take
 * the lock.
 */
#include "server/Chance.h"

#include <algorithm>
#include <mutex>
#include <random>

namespace Tzor::Server {

namespace {

std::mutex diceLock;
std::mt19937 dice{std::random_device()()}; // guarded by diceLock

} // namespace

void SeedChance(uint32_t seed)
{
    const std::lock_guard lock(diceLock);
    dice.seed(seed);
}

int RandomBetween(int least, int most)
{
    const std::lock_guard lock(diceLock);
    // A `most` below `least` is raised to it: 5 and 3 give 5.
    return std::uniform_int_distribution(least, std::max(least, most))(dice);
}

} // namespace Tzor::Server
