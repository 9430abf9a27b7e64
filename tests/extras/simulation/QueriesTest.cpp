/*
 * Asks questions about agents, commands and instruction lists, and checks the answers against the
 * match itself or against fixed texts. The agent queries run on a brawl that has been ticked
 * forward, so that units have targets and neighbours. Commands are written to JSON and read back,
 * which covers both directions at once. The text and geometry helpers need no match.
 */
#include "../../simulation/TestField.h"
#include "../../simulation/TestMatch.h"
#include "extras/simulation/AgentQueries.h"
#include "extras/simulation/Commands.h"
#include "extras/simulation/DebugTexts.h"
#include "extras/simulation/Trigonometry.h"

#include <gmock/gmock.h>

namespace Tzor::Simulation {

using testing::ElementsAre;

TEST(QueriesTest, AnAgentDescribesItself)
{
    const auto match = MakeBrawl(8);
    TickTo(*match, match->TotalTicks() + 100);
    int described = 0;
    for (const AgentView& agent : match->Agents()) {
        EXPECT_EQ(GetCurrentShieldHealth(agent), agent.Health());
        EXPECT_EQ(GetVectorSize(agent), (IntVector2{agent.Data().size, agent.Data().size}));
        const AgentView target = match->GetAgentFromID(agent.TargetID());
        // Agents of team 0 are left out because the text expected below is the mirrored one. An ID
        // that belongs to no agent gives a view that tests false.
        if (!target || agent.Team() == 0)
            continue;
        ++described;
        // For the other team the field is turned by half: positions are taken from 18000 and
        // 32000, and movement changes its sign. An agent at x = 5000 is therefore logged at 13000.
        EXPECT_EQ(LogInfo(*match, agent),
                  fmt::format("{}({}) [P:{},{},M:{},{},R:{},H:{},T:{},D:{}]", agent.DataID(), agent.AgentID(),
                              18000 - agent.PosX(), 32000 - agent.PosY(), -agent.MoveX(), -agent.MoveY(),
                              agent.RegisteredHealth(), agent.Health(), target.AgentID(), agent.TargetDistance()));
        if (const AgentView closest = match->GetAgentFromID(agent.ClosestID())) {
            EXPECT_EQ(ClosestDataID(*match, agent), closest.DataID());
            EXPECT_GT(ClosestDistance(*match, agent), 0);
        }
    }
    // Without this the test would pass even if no agent had got as far as the comparison.
    EXPECT_GT(described, 0);
    // An empty view must be answered with neutral values and not be looked up.
    EXPECT_EQ(ClosestDistance(*match, AgentView()), 0);
    EXPECT_EQ(ClosestDataID(*match, AgentView()), "");
}

TEST_F(TestField, RetargetingFindsTheEnemyInSight)
{
    const AgentData data = {.targetType = 1, .moveType = 1, .health = 100, .hitSpeed = 1000, .sight = 10, .range = 2};
    AIRegisters& unit = Add(data);
    const AIRegisters& enemy = Add(data, 1, {9000, 11000});
    match.Tick(); // a search finds an agent only after a tick
    Retarget(match, unit);
    EXPECT_EQ(unit.targetID, enemy.agentIndex);
    EXPECT_EQ(GetAttackWaitTicks(data), 30);
}

TEST(QueriesTest, CommandsAreReadAndPaidFor)
{
    const auto match = MakeMatch(std::make_shared<TestGameData>());
    const auto play = match->NewUseCardCommand(0, 1, "guard", 0, 0, 9000, 9000);
    for (const int more : {0, 1}) {
        // A cost equal to the energy can be paid, and one more can't.
        play->cost = match->GetEnergy(0) + more;
        EXPECT_EQ(HasManaFor(*match, *play), more == 0);
    }
    // Writes a command as JSON and reads it back. The result is null for a command that the reader
    // doesn't take, such as the emote below.
    const auto read = [](const AISystemCommand& command) { return GetDeserializedCommand(Json::WriteText(command)); };
    // The static cast checks nothing, so it relies on the reader restoring the very type that was
    // written.
    EXPECT_EQ(std::static_pointer_cast<UseCardAISystemCommand>(read(play))->cardId, "guard");
    EXPECT_EQ(read(match->NewTowerCommand(1, "keep", 1, 4))->slot, 1);
    EXPECT_FALSE(read(match->NewEmoteCommand(0, "hello")));
    EXPECT_EQ(KillAISystemCommand({.agentId = 7, .slot = 1, .tick = 30}).GetKillOrder().agentId, 7);
    EXPECT_EQ(KillAISystemCommand({.agentId = 7, .slot = 1, .tick = 30}).tick, 30);
}

TEST(QueriesTest, TextsAndGeometry)
{
    EXPECT_EQ(GetMD5Hash(""), "D41D8CD98F00B204E9800998ECF8427E");
    // Characters beyond ASCII are hashed as question marks, one for each UTF-16 unit. The umlaut
    // is one unit, while the emoji needs a surrogate pair and gives two.
    EXPECT_EQ(GetMD5Hash("aäb😀c"), GetMD5Hash("a?b??c"));
    EXPECT_THAT(LayoutToKeyList({{1, 2}, {-3, 4}}), ElementsAre("[1, 2]", "[-3, 4]"));

    using enum InstructionCode;
    const AIProgram program = {{GOTO, 7}, {LABL}};
    // The parameter is printed just for instructions that use one, so LABL ends after its name.
    EXPECT_EQ(PrintList(&program), "0:   GOTO - 7\n1:   LABL\n");
    EXPECT_EQ(PrintList<Instruction>(nullptr), "null");
    EXPECT_TRUE(Compare(Instruction{LABL, 1}, Instruction{LABL, 2})); // the text of LABL leaves its parameter out
    EXPECT_FALSE(Compare(program[0], program[1]));
    // The order of the entries matters, not just which ones are there.
    EXPECT_FALSE(Compare({"a", "b"}, {"b", "a"}));

    EXPECT_EQ(Trigonometry::AngleDir(0, 1, 1, 0), 1);
    // Clockwise here means as seen with y pointing down: {x, y} becomes {-y, x}, so right turns
    // into down.
    EXPECT_EQ(Trigonometry::PerpendicularClockwise({1, 2}), (IntVector2{-2, 1}));
    EXPECT_EQ(Trigonometry::PerpendicularCounterClockwise({1, 2}), (IntVector2{2, -1}));
}

} // namespace Tzor::Simulation
