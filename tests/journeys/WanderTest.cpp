// Random play against a hostile server; see player/Wanderer.h. For a long run:
//
//     WANDER_SEED=1000 WANDER_ACTIONS=250000 build/sanitize/bin/journeys-tests --gtest_filter='Wander.*'
//
// It takes a fresh player and the next seed every 2,000 actions, so that a failure can be repeated with its seed alone.
// Drawing is slow, so only the first player has a graphics driver, and only their failure leaves a picture.
// WANDER_TRACE=1 prints each action as it is taken, which shows the way to a crash.

#include "player/Wanderer.h"

#include <gtest/gtest.h>

namespace Journeys {

TEST(Wander, NeverCrashesStallsOrMiscounts)
{
    constexpr int ACTIONS_PER_SEED = 2000;
    Wanderer::Visits visits;
    int actions = 0; // can be fewer than asked for, since a failure ends a seed early
    int comparisons = 0;
    const int firstSeed = NumberFromEnvironment("WANDER_SEED", 1);
    int seed = firstSeed;
    for (int left = NumberFromEnvironment("WANDER_ACTIONS", 1000); left > 0; left -= ACTIONS_PER_SEED, ++seed) {
        SCOPED_TRACE(fmt::format("WANDER_SEED={}", seed));
        fmt::print(stderr, "seed {}, {} actions to go\n", seed, left);
        const Tzor::Trevane::TemporaryFolder serverFolder;
        Wanderer player(seed, serverFolder.path, seed == firstSeed);
        try {
            player.Wander(std::min(left, ACTIONS_PER_SEED));
        } catch (const std::exception& failure) {
            ADD_FAILURE() << failure.what() << "\n" << player.Trail();
        }
        actions += player.Actions();
        comparisons += player.Comparisons();
        for (const auto& [window, count] : player.Visited())
            visits[window] += count;
    }

    fmt::print("{} actions, {} comparisons of the balances; {} windows took input:\n", actions, comparisons,
               visits.size());
    for (const auto& [window, count] : visits)
        fmt::print("{:8} {}\n", count, window);
    EXPECT_GT(visits.size(), 1u) << "the player got nowhere";
    EXPECT_GT(comparisons, 0);
}

} // namespace Journeys
