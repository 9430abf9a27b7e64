/*
 * Checks how a spawn request turns into agents that enter the match in later ticks. Create passes
 * the request on with the id "7" and an optional parent place, and the tests then run ticks until
 * the queued agents have entered. They look the agents up by index, which counts up from 1 in the
 * order of entering and isn't reused after an agent has gone.
 */
#include "../TestField.h"

#include "simulation/agents/AIAgentFactory.h"

namespace Tzor::Simulation {

using enum AIEventTypes;

struct AIAgentFactoryTest : TestField
{
    AgentDataPtr Data(const AgentData& data) { return std::make_shared<const AgentData>(data); }
    void Create(AgentSpawnRequest request, int parent = -1)
    {
        AIAgentFactory::CreateAgentsAndCommand(match, std::move(request), std::make_shared<const std::string>("7"),
                                               parent);
    }
};

// With tick 10 and an interval of 5 the agents enter in ticks 10, 15 and 20. Their act delays grow
// the same way, 2 + 3 * hordeIndex, which gives 2, 5 and 8. There are two layouts for three
// agents, so the third starts again with the first layout.
TEST_F(AIAgentFactoryTest, SpawnedAgentsEnterOneAfterAnother)
{
    const AgentDataPtr data = Data({.moveType = 1, .health = 1000});
    AgentSpawnRequest request{.tick = 10, .slot = 1, .agentDatas = {data, data, data}};
    request.layouts = {{4000, 5000}, {5000, 5000}};
    request.spawned = true;
    request.spawnInterval = 5;
    request.actDelay = 2;
    request.actInterval = 3;
    request.agentConfig = AIConfig_Agent{50};
    Create(request);
    EXPECT_TRUE(events.empty());
    TickTo(16);
    ASSERT_NE(match.GetAgentFromID(2), nullptr);
    EXPECT_EQ(match.GetAgentFromID(3), nullptr);
    EXPECT_TRUE(events.empty());
    // Two agents are in by now without an event. The deployment is reported once, when the last of
    // the horde has entered.
    TickTo(21);
    EXPECT_EQ(events, std::vector{DEPLOY_SUCCESSFUL});
    for (int index : {1, 2, 3}) {
        const AIAgent& agent = *match.GetAgentFromID(index);
        EXPECT_EQ(agent.hordeIndex, index - 1);
        EXPECT_EQ(agent.actDelay, 3 * index - 1);
        EXPECT_EQ(agent.registers.programIndex, AIAgent::SPAWN);
        EXPECT_EQ(agent.registers.slot, 1);
        EXPECT_EQ(agent.registers.health, 500);
        EXPECT_EQ(agent.registers.registeredHealth, 500);
        EXPECT_EQ(agent.registers.posX, index == 2 ? 5000 : 4000);
        EXPECT_EQ(*agent.registers.agentID, std::to_string(index) + "_7");
    }
}

TEST_F(AIAgentFactoryTest, PlayedAgentsAreAnnouncedOnce)
{
    const AgentDataPtr data = Data({.moveType = 1, .health = 1000});
    Create({.agentDatas = {data, data}, .layouts = {{4000, 5000}}});
    EXPECT_EQ(TakeEvents(), std::vector{PRESPAWN});
    match.Tick();
    EXPECT_EQ(TakeEvents(), std::vector{DEPLOY_SUCCESSFUL});
    EXPECT_EQ(match.GetAgentRegFromID(1)->programIndex, AIAgent::DEPLOY);
    Create({});
    EXPECT_TRUE(events.empty());
}

TEST_F(AIAgentFactoryTest, OnlySpellsAndSpecialAgentsLandInTheRiver)
{
    // An ordinary agent aimed into the river is moved to the bank on the side of its origin, y
    // 14000. Types 2 and 4 keep the y they were given.
    for (const auto& [agentType, y] : {std::pair(0, AIWorld::SIM_RIVER_Y_BOTTOM), {2, 15700}, {4, 15700}}) {
        AgentSpawnRequest request{.agentDatas = {Data({.agentType = agentType})}, .origin = {9000, 14000}};
        request.layouts = {{9000, 15700}};
        // The cases share one match whose clock moves on, so each request has to name the current
        // tick to enter in the next Tick.
        request.tick = match.TotalTicks();
        Create(request);
        match.Tick();
        const AIRegisters& unit = *match.GetAgentRegFromID(match.state.agentIndex - 1);
        EXPECT_EQ(unit.posY, y) << agentType;
        EXPECT_EQ(unit.spawnY, y) << agentType;
    }
}

TEST_F(AIAgentFactoryTest, ChildrenKnowTheirParentOnlyWhenLinked)
{
    AIRegisters& parent = Add({});
    // The factory wants the parent's place, whereas the link that it stores holds agent indexes.
    const int place = match.GetAgentFromID(parent.agentIndex)->place;
    AgentSpawnRequest request{.agentDatas = {Data({})}, .layouts = {{4000, 5000}}, .spawned = true};
    Create(request, place);
    request.linkAgents = true;
    Create(request, place);
    match.Tick();
    EXPECT_EQ(match.GetAgentRegFromID(2)->linkedParentAgentID, 0);
    EXPECT_EQ(match.GetAgentRegFromID(3)->linkedParentAgentID, parent.agentIndex);
    EXPECT_EQ(parent.linkedAgentIDs, (AgentIndexList{3}));
}

TEST_F(AIAgentFactoryTest, WhenBothPlayTheSameHordeEachFollowsItsOwn)
{
    for (int i = 0; i < 3; ++i)
        Add({});
    for (int index : {1, 2, 3}) // frees three places, which new agents take from the last to the first
        match.state.agents.Unregister(*match.GetAgentFromID(index));
    const AgentDataPtr data = Data({.scanPreviousHordeAgentAttack = 1});
    // Indexes go on at 4, so slot 0 gets 4 and 5 and slot 1 gets 6 and 7. Places run backwards
    // here, so the predecessor can't be found by looking one place back.
    for (int slot : {0, 1})
        Create({.slot = slot, .agentDatas = {data, data}, .layouts = {{4000, 5000}}});
    match.Tick();
    EXPECT_EQ(match.GetAgentRegFromID(5)->previousHordeAgentID, 4);
    EXPECT_EQ(match.GetAgentRegFromID(7)->previousHordeAgentID, 6);
}

TEST_F(AIAgentFactoryTest, AnAgentIsReadyAfterItsFirstTickAndWaitsOutItsActDelay)
{
    AIAgent& agent = AIAgentFactory::CreateAgent(match, {4000, 5000}, 0, Data({.health = 10}), 0, true);
    EXPECT_FALSE(agent.registers.ready);
    agent.Execute(match);
    EXPECT_TRUE(agent.registers.ready);
    // The delay is used up by the first change to ACT: 4 becomes an interrupt of 400, and the
    // second change sets 0. Entering ACT also ends a stun but leaves the stone count alone.
    agent.actDelay = 4;
    agent.registers.stunCount = agent.registers.stoneCount = 9;
    agent.ChangeProgram(match, AIAgent::ACT);
    EXPECT_EQ(agent.registers.interrupt, 400);
    EXPECT_EQ(agent.registers.stunCount, 0);
    EXPECT_EQ(agent.registers.stoneCount, 9);
    agent.ChangeProgram(match, AIAgent::ACT);
    EXPECT_EQ(agent.registers.interrupt, 0);
}

} // namespace Tzor::Simulation
