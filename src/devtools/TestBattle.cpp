/*
 * Lets a test put towers and cards into an AISystem and read the health that is left. Cards are
 * only queued as commands, and nothing here runs a tick, so the caller must advance aiSys before a
 * card can appear. The health figures are summed anew on each call, over the agents that the match
 * then lists.
 */
#include "devtools/TestBattle.h"

#include "data/simulation/MatchSetUp.h"
#include "simulation/match/AIWorld.h"
#include "simulation/match/LocalFrame.h"

#include <algorithm>

namespace Krel {

using namespace Tzor::Simulation;

TestBattle::TestBattle(std::shared_ptr<const IGameDataProvider> rules) : aiSys(std::move(rules), {.matchID = "test"}) {}

void TestBattle::CreateTowers(int level)
{
    for (int slot : {0, 1})
        Tzor::Client::Gamedata::AddTowers(aiSys, slot, {}, level);
}

void TestBattle::CreateAgent(int team, IntVector2 cell, const std::string& cardID, int level)
{
    // The cell is one of the arena, but a command takes the player's view, hence the turn after
    // snapping to the grid.
    const IntVector2 position = LocalFrame(team).Turn(AIWorld::SnapToGrid(cell)); // as the team's player sees it
    aiSys.AddAISystemCommand(
        aiSys.NewUseCardCommand(team, level, cardID, aiSys.TotalTicks() + 1, 0, position.x, position.y));
}

// The condition gets the agent's objective number, the value gets the agent itself.
template <class Condition, class Value> int TestBattle::Sum(int team, Condition condition, Value value) const
{
    int sum = 0;
    for (const AgentView& agent : aiSys.Agents())
        if (agent.Team() == team && condition(agent.Objective()))
            sum += value(agent);
    return sum;
}

int TestBattle::TowerHealth(int team, int objective) const
{
    // Health below zero counts as 0.
    return Sum(
        team, [=](int place) { return place == objective; },
        [](const AgentView& agent) { return std::max(agent.Health(), 0); });
}

int TestBattle::UnitHealth(int team) const
{
    // Agents with an objective number of 0 or less count as units, the others as towers.
    return Sum(
        team, [](int place) { return place <= 0; }, [](const AgentView& agent) { return agent.Health(); });
}

int TestBattle::FullUnitHealth(int team) const
{
    // Picks the same agents as UnitHealth, so the two sums can be set against each other.
    return Sum(
        team, [](int place) { return place <= 0; }, [](const AgentView& agent) { return agent.Data().health; });
}

} // namespace Krel
