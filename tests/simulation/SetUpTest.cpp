// Input that would keep a match or a tick from ever ending is refused or limited.

#include "TestMatch.h"
#include "simulation/data/GameDataCache.h"

#include <gtest/gtest.h>

namespace Tzor::Simulation {

namespace {

// Two kinds of endless input: the unit "echo" names itself in its "upn" list, so following that
// list never comes to an end, and "legion" asks for 2147483647 guards, the largest 32-bit int.
std::shared_ptr<TestGameData> EndlessCards()
{
    auto data = std::make_shared<TestGameData>();
    data->AddUnit("echo", R"({"id":"echo","bmv":1,"hhp":10,"ssz":1,"upn":["echo"]})");
    data->AddCard({.id = "echo", .unit = {"echo"}});
    data->AddCard({.id = "legion", .unit = {"guard"}, .summonCount = {2147483647}});
    return data;
}

} // namespace

TEST(SetUpTest, ADeckWithEndlessUnitsIsRefused)
{
    for (const char* card : {"echo", "legion"}) {
        // Each card gets a match of its own, so that the refusal of "echo" can't pass for a
        // refusal of "legion".
        const auto system = MakeMatch(EndlessCards());
        EXPECT_FALSE(system->AddCardsForSlot(0, {{card}}, {}, false)) << card;
        EXPECT_FALSE(system->ShouldTick()) << card;
    }
}

TEST(SetUpTest, OnlyTowersAreTowersAndThereAreSix)
{
    const auto troop = MakeMatch(std::make_shared<TestGameData>());
    // "guard" is a card in the test data, but not one of the type TOWER, so being known isn't
    // enough to be accepted.
    troop->AddAISystemCommand(troop->NewTowerCommand(0, "guard", 1, 4));
    EXPECT_EQ(troop->SetUpError(), "unknown tower guard");

    const auto crowded = MakeMatch(std::make_shared<TestGameData>());
    AddTowers(*crowded);
    EXPECT_EQ(crowded->SetUpError(), "");
    // One set of towers is within the limit and leaves no error; the second set has to exceed it.
    AddTowers(*crowded);
    EXPECT_EQ(crowded->SetUpError(), "too many towers");
}

TEST(SetUpTest, APlayOfACardThatNoDeckHoldsStillEndsItsTick)
{
    for (const char* card : {"echo", "legion"}) {
        const auto system = MakeMatch(EndlessCards());
        AddTowers(*system);
        // The play goes straight to the match without AddCardsForSlot, so the check of the deck
        // never sees these cards and the tick itself has to limit them.
        system->AddAISystemCommand(MakePlay(*system, {.tick = 1, .card = card, .x = 9000, .y = 9000}, 1));
        TickTo(*system, 40);
        EXPECT_EQ(system->TotalTicks(), 40) << card;
        // More than 7 means at least two units besides the six towers, so the play was carried out
        // and not just dropped.
        EXPECT_GT(system->Agents().size(), 7U) << card;
        EXPECT_LE(system->Agents().size(), size_t{MOST_AGENTS}) << card;
    }
}

TEST(SetUpTest, TheTraceKeepsTheLastLinesOfOneAgent)
{
    const auto system = MakeBrawl(8);
    const std::vector<AgentView> agents = system->Agents();
    AITraces& traces = system->Traces();
    traces.AILoggerEnabled = true;
    traces.AILoggerAgentID = agents[0].AgentID();
    // Of the 20 lines, numbered 0 to 19, the trace must drop the oldest and still end with 19. The
    // lines of the other agent are interleaved to show that they are neither kept nor take up
    // room.
    for (int line = 0; line < 20; ++line) {
        traces.AddAILog(agents[0], {line, agents[1]});
        traces.AddAILog(agents[1], "another");
    }
    const std::string trace = traces.AILog(agents[0].AgentID());
    EXPECT_EQ(std::ranges::count(trace, '\n'), 11);
    EXPECT_TRUE(trace.ends_with(",19," + agents[1].AgentID() + ",\n")) << trace;
    EXPECT_EQ(traces.AILog(agents[1].AgentID()), "");
}

TEST(SetUpTest, ObserversGetTheMessagesWithTheSnapshot)
{
    struct Observer : AISystem::IAISystemProfiler
    {
        bool ShouldTakeSnapshot(int totalTicks) override { return totalTicks == 2; }
        void PublishSnapshot(const AISystemSnapshotDescription& published, int) override { description = published; }
        void CommandAdded(const AISystemCommand&) override {}

        AISystemSnapshotDescription description;
    } observer;
    const auto system = MakeMatch(std::make_shared<TestGameData>());
    system->RegisterProfiler(observer);
    system->Traces().LogMessage("now");
    system->Traces().LogOverallMessage("always");
    for (int tick : {1, 2, 3}) {
        TickTo(*system, tick);
        system->SnapshotAISystemProfile();
    }
    // A snapshot published at tick 3 would have overwritten the description, so tick 2 shows that
    // the observer's answer is respected.
    EXPECT_EQ(observer.description.tick, 2);
    EXPECT_EQ(observer.description.logs, std::vector<std::string>{"always;now"});
}

} // namespace Tzor::Simulation
