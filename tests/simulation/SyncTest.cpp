// Both players must see the same match, even if one of them joins late or has to return to an earlier tick.

#include "TestMatch.h"
#include "simulation/match/StateDocument.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace Tzor::Simulation {

namespace {

// The last play of the script is at tick 60 + 29 * 90 + 20 = 2690, which leaves it 310 ticks to
// take effect. Keep this a multiple of 100, since digests are taken at every 100th tick and
// counted.
constexpr int LENGTH = 3000;

// Both sides play every card of the test data at changing positions, sometimes in the same tick.
std::vector<TestPlay> Script()
{
    const char* cards[] = {"guard", "archers", "wasps", "barracks", "meteor"};
    std::vector<TestPlay> plays;
    for (int i = 0; i < 60; ++i) {
        // Two entries in a row share a card, one for each slot: entries 0 and 1 are guards, 2 and
        // 3 archers, and entry 10 starts again with guards.
        const char* card = cards[i / 2 % 5];
        // The remainder is taken before the sum, so x stays within 1500 to 16499: entry 2 gives
        // 1500 + 15838 % 15000 = 2338.
        const int x = 1500 + i * 7919 % 15000;
        // The std::string makes this a comparison of the text; two char pointers would be compared
        // by address.
        const int y = card == std::string("meteor") ? 24000 : 4000 + i * 3571 % 10000;
        // The term i % 3 / 2 is 1 for every third entry and delays it by 20 ticks. Entries 0 and 1
        // are both at tick 60, but entry 2 is at 170 and entry 3 at 150, so the list isn't sorted
        // by tick.
        plays.push_back({60 + i / 2 * 90 + i % 3 / 2 * 20, i % 2, card, x, y});
    }
    return plays;
}

std::shared_ptr<TestGameData> RichData()
{
    auto data = std::make_shared<TestGameData>();
    // AnUnusableSnapshotChangesNothing searches the snapshot's text for this 20, so change both
    // together.
    data->manaInterval = 20; // there is always enough mana
    return data;
}

void Play(AISystem& system, const std::vector<TestPlay>& script, bool shuffled = false)
{
    std::vector<std::shared_ptr<UseCardAISystemCommand>> commands;
    // The numbers follow the script and are given before shuffling, so a play has the same number
    // in every match, in whatever order the plays are added.
    for (size_t i = 0; i < script.size(); ++i)
        commands.push_back(MakePlay(system, script[i], static_cast<int>(i) + 1));
    // The seed is fixed, so a failure can be repeated.
    if (shuffled)
        std::ranges::shuffle(commands, std::mt19937(1));
    for (const auto& command : commands)
        system.AddAISystemCommand(command);
}

std::unique_ptr<AISystem> NewSyncMatch(int localSlot = 0)
{
    auto system = MakeMatch(RichData(), localSlot);
    AddTowers(*system);
    return system;
}

} // namespace

TEST(SyncTest, BothSidesSeeTheSameMatchHoweverTheTicksAreGrouped)
{
    // Runs one match to LENGTH with the given number of ticks between two calls of LateTick. Slot
    // 1 also gets its commands shuffled. The group must divide 100, or some of the digests that
    // the runs are compared by would be skipped.
    const auto run = [](int localSlot, int group) {
        const auto system = NewSyncMatch(localSlot);
        Play(*system, Script(), localSlot == 1);
        std::vector<uint64_t> digests;
        while (system->TotalTicks() < LENGTH && system->ShouldTick()) {
            for (int i = 0; i < group; ++i) {
                system->Tick();
                EXPECT_TRUE(IsPossible(system->CreateSnapshot())) << system->TotalTicks();
            }
            system->LateTick();
            if (system->TotalTicks() % 100 == 0)
                digests.push_back(system->Digest());
        }
        return digests;
    };
    const std::vector<uint64_t> digests = run(0, 1);
    // All 30 digests are there only if the match didn't end early.
    EXPECT_EQ(digests.size(), LENGTH / 100);
    // If the match had come to a standstill, the last digest would occur more than once, and equal
    // digests would prove little.
    EXPECT_EQ(std::ranges::count(digests, digests.back()), 1) << "something goes on until the end";
    EXPECT_EQ(run(1, 1), digests);
    EXPECT_EQ(run(0, 100), digests);
}

TEST(SyncTest, AFreshSystemGoesOnFromAnySnapshot)
{
    const auto straight = NewSyncMatch();
    Play(*straight, Script());
    std::vector<std::pair<AISystem::AISystemSnapshot, std::string>> snapshots;
    // Tick 0 covers a match that has not started, and 333 a tick that isn't a round number.
    for (int tick : {0, 1, 333, 900, 1750}) {
        TickTo(*straight, tick);
        snapshots.emplace_back(straight->CreateSnapshot(), straight->SnapshotAISystemStateJson());
    }
    TickTo(*straight, LENGTH);

    for (const auto& [snapshot, json] : snapshots)
        for (bool fromText : {false, true}) {
            // The fresh match differs on purpose in its local slot and in the order of its
            // commands, neither of which may influence the result.
            const auto fresh = NewSyncMatch(1);
            Play(*fresh, Script(), true);
            if (fromText)
                ASSERT_TRUE(fresh->RestoreAISystemState(json));
            else
                fresh->RestoreAISystemState(snapshot);
            // Compared before the first tick, so that a loss in restoring can be told from a
            // difference that arises later.
            EXPECT_EQ(AISystem::FirstDifference(fresh->CreateSnapshot(), snapshot), "");
            TickTo(*fresh, LENGTH);
            EXPECT_EQ(AISystem::FirstDifference(fresh->CreateSnapshot(), straight->CreateSnapshot()), "")
                << "from tick " << snapshot.totalTicks << (fromText ? " as text" : "");
            EXPECT_EQ(fresh->Digest(), straight->Digest());
        }
}

TEST(SyncTest, ALatePlayIsMadeUpForByGoingBack)
{
    const std::vector<TestPlay> script = Script();
    const auto straight = NewSyncMatch();
    Play(*straight, script);
    TickTo(*straight, LENGTH);

    const auto late = NewSyncMatch();
    const int missing = 20;
    // Script puts entry 20 at tick 60 + 10 * 90 + 20 = 980. It keeps the number 21 that it has in
    // the straight match; with another one the two matches would not hold the same commands.
    const auto play = MakePlay(*late, script[missing], missing + 1);
    for (int i = 0; i < static_cast<int>(script.size()); ++i)
        if (i != missing)
            late->AddAISystemCommand(MakePlay(*late, script[i], i + 1));
    TickTo(*late, play->tick - 10);
    // The snapshot must be from before the play's tick, so that ticking on from it passes that
    // tick again, this time with the play.
    const AISystem::AISystemSnapshot snapshot = late->CreateSnapshot();
    TickTo(*late, play->tick + 40);
    late->AddAISystemCommand(play);
    late->RestoreAISystemState(snapshot);
    TickTo(*late, LENGTH);
    EXPECT_EQ(AISystem::FirstDifference(late->CreateSnapshot(), straight->CreateSnapshot()), "");
}

// A return to an earlier tick forgets the bots' later plays, and the bots make the same decisions again.
TEST(SyncTest, BotsPlayTheSameMatchAgain)
{
    const std::vector<AICardLevel> deck = {{"guard", 1}, {"archers", 2}, {"wasps", 1}, {"barracks", 3}, {"meteor", 1}};
    const auto newMatch = [&](int localSlot) {
        auto system = NewSyncMatch(localSlot);
        // The local slot is set up first, so the two sides also add their bots and decks in
        // opposite order.
        for (int slot : {localSlot, 1 - localSlot}) {
            system->AddBotForSlot(slot);
            EXPECT_TRUE(system->AddCardsForSlot(slot, deck, {}, true));
        }
        return system;
    };
    const auto plays = [](const AISystem& system) {
        std::vector<std::string> texts;
        // Commands of other kinds are skipped; what remains is one line of text for each card
        // played.
        for (const AISystemCommand& command : system.GetSerializedCommands())
            if (const auto* play = std::get_if<std::shared_ptr<UseCardAISystemCommand>>(&command))
                texts.push_back(fmt::format("{} {} {} {} {}", (*play)->tick, (*play)->slot, (*play)->cardId,
                                            (*play)->positionX, (*play)->positionY));
        return texts;
    };
    const auto straight = newMatch(0);
    TickTo(*straight, 1000);
    const AISystem::AISystemSnapshot snapshot = straight->CreateSnapshot();
    TickTo(*straight, LENGTH);
    const std::vector<std::string> played = plays(*straight);
    const uint64_t digest = straight->Digest();
    // Makes sure that the comparisons below are about a good number of plays and not about two
    // nearly empty lists.
    EXPECT_GT(played.size(), 20U);

    straight->RestoreAISystemState(snapshot);
    TickTo(*straight, LENGTH);
    EXPECT_EQ(plays(*straight), played);
    EXPECT_EQ(straight->Digest(), digest);

    // Unlike the match above, this one runs through without going back, so it also shows that the
    // return left no traces.
    const auto opposite = newMatch(1);
    TickTo(*opposite, LENGTH);
    EXPECT_EQ(plays(*opposite), played);
    EXPECT_EQ(AISystem::FirstDifference(opposite->CreateSnapshot(), straight->CreateSnapshot()), "");
}

TEST(SyncTest, ADesyncIsNamed)
{
    const auto system = NewSyncMatch();
    Play(*system, Script());
    TickTo(*system, 500);
    const AISystem::AISystemSnapshot snapshot = system->CreateSnapshot();
    AISystem::AISystemSnapshot other = snapshot;
    AIRegisters& unit = (*other.agents.begin()).registers;
    ++unit.posX;
    // The path leads to the register, followed by the value of the first argument and that of the
    // second. Only the copy was incremented, so the first value is posX - 1.
    EXPECT_EQ(AISystem::FirstDifference(snapshot, other),
              fmt::format("agents.{}.Registers.PosX: {} against {}", *unit.agentID, unit.posX - 1, unit.posX));

    const auto fresh = NewSyncMatch();
    Play(*fresh, Script());
    fresh->RestoreAISystemState(other);
    // Both are at tick 500 and differ by one unit of one position, which is enough to change the
    // digest.
    EXPECT_NE(fresh->Digest(), system->Digest());
}

// A snapshot from a file or from the network may contain anything. If it is unusable, the match goes on as before.
TEST(SyncTest, AnUnusableSnapshotChangesNothing)
{
    const auto system = NewSyncMatch();
    Play(*system, Script());
    TickTo(*system, 500);
    const std::string json = system->SnapshotAISystemStateJson();
    // Replaces the first occurrence. If the text isn't found, replace throws std::out_of_range, so
    // a change of the JSON format fails the test instead of passing unchanged JSON off as bad.
    const auto with = [&](const std::string& text, const std::string& other) {
        std::string changed = json;
        return changed.replace(changed.find(text), text.size(), other);
    };
    const uint64_t digest = system->Digest();
    // The match moves on from the tick of the snapshot, so that a restore that was wrongly carried
    // out would show in the digest.
    TickTo(*system, 600);
    const uint64_t later = system->Digest();
    // First come texts that are empty of state, malformed or cut in half, then well-formed ones
    // with a single bad value: an unknown unit, a slot other than 0 and 1, a tower entry of 99999
    // and an interval of zero.
    for (const std::string& bad : {std::string("{}"), std::string("[1"), json.substr(0, json.size() / 2),
                                   with(R"("DataID":"guard")", R"("DataID":"gnome")"),
                                   with(R"("Slot":0)", R"("Slot":9)"), with(R"("towers":[[)", R"("towers":[[99999,)"),
                                   with(R"("ManaGenerationInterval":20)", R"("ManaGenerationInterval":0)")})
        EXPECT_FALSE(system->RestoreAISystemState(bad)) << bad.substr(0, 40);
    EXPECT_EQ(system->Digest(), later);
    // The unchanged text is still accepted, so the refusals above were due to the changes made to
    // it.
    EXPECT_TRUE(system->RestoreAISystemState(json));
    EXPECT_EQ(system->Digest(), digest);
}

} // namespace Tzor::Simulation
