/*
 * Checks small helpers on their edge cases: conversions and clamping, random numbers, scene
 * hierarchies, stream reading, and gameplay delays and arithmetic. The tests that depend on time
 * use a manual clock; where delays are tested, each step advances the clock first and then the
 * world, so the outcome does not hang on real time.
 */
#include "extras/foundation/Utilities.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "extras/foundation/ColorConversion.h"
#include "extras/foundation/GameplayUtility.h"
#include "extras/foundation/RandomUtility.h"
#include "extras/foundation/Utils.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

namespace Tzor::Trevane {

TEST(Utilities, ConvertThereAndBack)
{
    // The digest is compared as upper-case hex, so a change of letter case fails too.
    EXPECT_EQ(Utilities::HMACMD5("Jefe", "what do ya want for nothing?"), "750C783E6AB0B503EAA86E310A5DB738");

    const float colors[][3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {1, 1, 0}, {0.5f, 0.25f, 0.75f}, {0.2f, 0.2f, 0.2f}};
    // The colours are compared after the round trip, because a grey such as 0.2, 0.2, 0.2 has no
    // hue of its own to expect. Absolute differences keep errors in two channels from cancelling
    // out.
    for (const auto& [r, g, b] : colors) {
        float h, s, v, r2, g2, b2;
        ColorConversion::RGBtoHSV(r, g, b, h, s, v);
        ColorConversion::HSVtoRGB(h, s, v, r2, g2, b2);
        EXPECT_NEAR(std::abs(r - r2) + std::abs(g - g2) + std::abs(b - b2), 0, 1e-5) << r << g << b;
    }
    float h, s, v;
    ColorConversion::RGBtoHSV(0, 0, 1, h, s, v);
    // Hue runs from 0 to 1 rather than in degrees: blue lies at 240 of 360, which is 2/3.
    EXPECT_FLOAT_EQ(h, 2.0f / 3);
}

TEST(Utilities, ClampColoursAndCountSecondsFrom2011)
{
    // Values outside 0 to 255 are clamped; within the range 51 / 255 gives 0.2.
    for (const auto& [component, scalar] : {std::pair(-1, 0.f), {0, 0.f}, {51, 0.2f}, {255, 1.f}, {999, 1.f}})
        EXPECT_FLOAT_EQ(Utilities::ColorRGBAToScalar(component), scalar) << component;
    // The way back clamps as well but does not round: 0.5 * 255 stays 127.5.
    for (const auto& [scalar, component] : {std::pair(-0.1f, 0.f), {0.5f, 127.5f}, {7.f, 255.f}})
        EXPECT_FLOAT_EQ(Utilities::ColorScalarToRGBA(scalar), component) << scalar;

    Engine::ManualClock clock;
    // The start of 2011 in UTC is 1293840000, so this is 1.6 seconds later; the expected 2 shows
    // that the fraction is not simply cut off.
    clock.SetUtcTime(1293840001.6);
    EXPECT_EQ(Utilities::GetSeconds(), 2);
    using namespace std::chrono_literals;
    const std::chrono::system_clock::time_point epoch;
    // Here the seconds are rounded down, also before the epoch: 1.9 becomes 1 and -0.1 becomes -1,
    // where plain truncation would give 0.
    EXPECT_EQ(Utils::ConvertToUnixTimestamp(epoch + 1900ms), 1);
    EXPECT_EQ(Utils::ConvertToUnixTimestamp(epoch - 100ms), -1);
}

TEST(Utilities, ShufflingKeepsEveryEntry)
{
    std::vector<int> cards = {1, 2, 3, 4, 5, 6, 7, 8};
    const std::vector<int> sorted = cards;
    bool moved = false;
    // A fair shuffle may return the order it was given, so a single round need not move anything.
    // Every round must keep the entries, but only one of the twenty has to change their order.
    for (int round = 0; round < 20; ++round) {
        Utilities::Shuffle(cards);
        moved |= cards != sorted;
        EXPECT_TRUE(std::ranges::is_permutation(cards, sorted));
    }
    EXPECT_TRUE(moved);
}

TEST(Utilities, ObjectsTakeTheirPlaceStateAndLayerFromAbove)
{
    Engine::World world;
    Engine::SceneObject& tower = world.Create("Tower");
    tower.SetPosition({3, 0, 0});
    Engine::SceneObject& guard = world.Create("Guard");
    guard.SetPosition({9, 9, 9});
    Engine::SceneObject& sword = world.Create("Sword", &guard);
    Utilities::ParentGameObject(&tower, &guard);
    // The guard stood at (9, 9, 9); taking the tower as its parent drops that offset and puts it
    // at the tower's place.
    EXPECT_EQ(guard.WorldPosition(), tower.WorldPosition());

    // Layer 31 is the last one a 32-bit mask can hold. The sword gets it as well, two levels below
    // the tower.
    Utilities::AssignHierarchyLayer(&tower, 31);
    EXPECT_TRUE(Utilities::IsGameObjectInLayers(&sword, 1u << 31));
    EXPECT_FALSE(Utilities::IsGameObjectInLayers(&sword, ~(1u << 31)));
    // Layer 32 has no bit in the mask, and shifting a 32-bit value by 32 is undefined in C++, so
    // such an object must count as being in no layer, even for a full mask.
    sword.layer = 32;
    EXPECT_FALSE(Utilities::IsGameObjectInLayers(&sword, ~0u));
    EXPECT_FALSE(Utilities::IsGameObjectInLayers(nullptr, ~0u));

    // Each object's own switch is turned off, not just the tower's. That is why activating the
    // tower alone leaves the guard inactive, and the recursive call is needed to bring the sword
    // back.
    Utils::ToggleActiveRecursively(tower, false);
    tower.SetActive(true);
    EXPECT_FALSE(guard.IsActive());
    Utils::ToggleActiveRecursively(tower, true);
    EXPECT_TRUE(sword.IsActive());

    guard.Add<Engine::Component>();
    EXPECT_EQ(Utils::FindParentWithComponent<Engine::Component>(sword), &guard);
    EXPECT_EQ(Utils::FindParentWithComponent<Engine::Component>(guard), nullptr) << "the object itself doesn't count";
}

TEST(Utilities, TheSameSeedGivesTheSameNumbers)
{
    RandomUtility::SetSeed(-5);
    const int first = RandomUtility::RandRange_Deterministic(0, 1'000'000);
    // This draw between the two deterministic ones is not repeated in the second run, so it must
    // not advance the seeded sequence.
    RandomUtility::RandRange(0, 10);
    const float second = RandomUtility::Rand_Deterministic();
    RandomUtility::SetSeed(-5);
    EXPECT_EQ(RandomUtility::RandRange_Deterministic(0, 1'000'000), first);
    EXPECT_EQ(RandomUtility::Rand_Deterministic(), second);
    // The upper end is left out, which makes 3 the only possible result.
    EXPECT_EQ(RandomUtility::RandRange_Deterministic(3, 4), 3);
}

TEST(Utils, FindTheParentWithATag)
{
    Engine::World world;
    auto& hud = world.Create("Hud");
    hud.tag = "Screen";
    // The tag sits two levels above the button, so the search has to go on past the untagged row.
    EXPECT_EQ(Utils::FindParentWithTag(world.Create("Button", &world.Create("Row", &hud)), "Screen"), &hud);
    EXPECT_EQ(Utils::FindParentWithTag(hud, "Screen"), nullptr);
}

TEST(Utils, ReadTextsOnlyAsLongAsTheyAre)
{
    // The text follows a four-byte length with the lowest byte first; here that is 3, so the d
    // stays unread. The explicit size of 8 is needed because the literal contains zero bytes.
    std::istringstream good(std::string("\3\0\0\0abcd", 8));
    EXPECT_EQ(Utils::ReadCustomString(good), "abc");
    // One input ends within the length, the other announces far more than its three bytes. The
    // second literal is split because a hex escape would otherwise take in the letters abc as
    // further digits.
    for (const std::string& bytes : {std::string("\3\0", 2), std::string("\xFF\xFF\xFF\xFF"
                                                                         "abc")}) {
        std::istringstream broken(bytes);
        EXPECT_EQ(Utils::ReadCustomString(broken), std::nullopt);
    }
}

TEST(Utils, CopyAsManyBytesAsThereAre)
{
    for (const auto& [count, copied] :
         {std::pair<size_t, const char*>{0, ""}, {2, "ab"}, {5, "abcde"}, {99, "abcdefg"}}) {
        std::istringstream source("abcdefg");
        std::ostringstream destination;
        // The buffer is smaller than most of the counts: 5 bytes need a full piece of 3 and a part
        // of 2, and 99 ends with the seven bytes of the source.
        char buffer[3];
        Utils::CopyToStream(source, destination, buffer, count);
        EXPECT_EQ(destination.str(), copied) << count;
    }
}

TEST(GameplayUtility, DelaysLiveAndDieWithTheirHost)
{
    Engine::ManualClock clock;
    Engine::World world;
    auto& host = world.Create("Host").Add<Engine::Component>();
    auto& target = world.Create("Target");
    target.SetPosition({10, 0, 0});
    int hosted = 0;
    int hidden = 0;
    int stopped = 0;
    int near = 0;
    // Each step is 0.3 seconds, so these delays are not due after the first step but are after the
    // second, at 0.6. By then the host is destroyed, and its callback must never run.
    Quax::GameplayUtility::Delay(&host, 0.5, [&] { ++hosted; });
    Quax::GameplayUtility::Delay(nullptr, 0.5, [&] { ++hidden; });
    Quax::GameplayUtility::Delay(nullptr, 0.5, [&] { ++stopped; }).Stop();
    // Comes due in the first step with nothing to call, which must do no harm.
    Quax::GameplayUtility::Delay(nullptr, 0.1, nullptr);
    // The two objects start 10 apart, beyond the distance of 2, so the callback cannot come from
    // nearness while both stand still.
    Quax::GameplayUtility::WaitUntilNear(nullptr, &host.Object(), &target, 2, [&] { ++near; });

    const auto step = [&] {
        clock.Advance(0.3);
        world.Step();
    };
    step();
    EXPECT_EQ(hidden + near, 0);
    host.Object().Destroy();
    step();
    step();
    EXPECT_EQ(hosted, 0);
    EXPECT_EQ(hidden, 1);
    EXPECT_EQ(stopped, 0);
    EXPECT_EQ(near, 1) << "an object that is gone ends the wait";
}

TEST(GameplayUtility, CallsAtEachIntervalUntilTheDurationIsOver)
{
    Engine::ManualClock clock;
    Engine::World world;
    std::string calls;
    Quax::GameplayUtility::DelayInterval(
        nullptr, 1, 0.4, [&] { calls += '.'; }, [&] { calls += '!'; });
    // Thirty frames of 0.05 make 1.5 seconds, longer than the duration of 1, so a call after the
    // closing one would show up in the text.
    for (int i = 0; i < 30; ++i) {
        clock.Advance(0.05);
        world.Step();
    }
    EXPECT_EQ(calls, "...!");
}

TEST(GameplayUtility, RoundsAndPicksAsTheTablesExpect)
{
    using Quax::GameplayUtility;
    // Halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4. With three places 0.0125
    // is scaled to 12.5, rounded to 12 and scaled back to 0.012.
    for (const auto& [value, places, rounded] :
         {std::tuple(2.5f, 0, 2.0f), {3.5f, 0, 4.0f}, {-2.5f, 0, -2.0f}, {0.0125f, 3, 0.012f}})
        EXPECT_EQ(GameplayUtility::RoundToDecimalPlaces(value, places), rounded) << value;
    // The product before the division by 100 is -6,250,000,000, which does not fit into 32 bits,
    // although the result does.
    EXPECT_EQ(GameplayUtility::IntPercentMod(-50'000'000, 125), -62'500'000);
    EXPECT_EQ(GameplayUtility::IntPercentDivision(2, 3), 66);
    // A divisor of zero gives 0 instead of a division error.
    EXPECT_EQ(GameplayUtility::IntPercentDivision(2, 0), 0);

    const std::vector<int> list = {7, 8, 9};
    // The index is held within the list: -1 gives the first entry and 7 the last. The final
    // argument matters only for an empty list, where it is returned.
    for (const auto& [evo, value] : {std::pair(-1, 7), {0, 7}, {1, 8}, {7, 9}})
        EXPECT_EQ(GameplayUtility::ValueFromListByIndex(evo, list, 1), value) << evo;
    EXPECT_EQ(GameplayUtility::ValueFromListByIndex(0, {}, 1), 1);
    EXPECT_EQ(GameplayUtility::Stringify(list), "7, 8, 9");
}

TEST(GameplayUtility, MovesSettleOnTheirTarget)
{
    Engine::ManualClock clock;
    Engine::World world;
    glm::vec3 place(0), velocity(0);
    const glm::vec3 target(10, 0, 0);
    for (int frame = 0; frame < 60; ++frame) {
        clock.Advance(1.0 / 30);
        world.Step();
        // The velocity is passed by reference and carries over from frame to frame, so it must
        // outlive the loop body. The position may neither fall back nor pass the target on its
        // way.
        const glm::vec3 next = Quax::GameplayUtility::GetMoveFromFrame(place, target, 0.3f, velocity);
        EXPECT_GE(next.x, place.x);
        EXPECT_LE(next.x, target.x);
        place = next;
    }
    EXPECT_NEAR(place.x, target.x, 0.01);
    // Normalizing a vector of length zero would give no usable numbers, so equal points must yield
    // the zero vector.
    EXPECT_EQ(Quax::GameplayUtility::GetTargetDirection(target, target), glm::vec3(0));
}

} // namespace Tzor::Trevane
