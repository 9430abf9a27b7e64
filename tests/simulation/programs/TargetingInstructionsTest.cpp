/*
 * Runs single targeting and horde instructions on agents placed by hand and checks what they leave
 * in the registers: target, result, program counter and interrupt. `Target` first builds the
 * position tree from the agents as they stand and then executes its instruction; the other tests
 * call their commands directly. The tests keep references from earlier `Add` calls while they add
 * more agents, so registers mustn't move when an agent is added.
 */
#include "simulation/programs/Instructions.h"

#include "../TestField.h"

namespace Tzor::Simulation {

using enum InstructionCode;

struct TargetingInstructionsTest : TestField
{
    const AgentData fighter = {.targetType = 2, .moveType = 1, .health = 100, .sight = 12, .range = 6};

    // Lets the unit choose its target, as it would in this tick.
    void Target(AIRegisters& unit)
    {
        // The tree is built anew on each call, since the tests move agents between calls: `near`
        // at posY 9000 must be found there and not at 5500.
        std::vector<AIAgent*> agents;
        for (AIAgent& agent : match.state.agents)
            agents.push_back(&agent);
        match.targets.BuildPlayerAndOpponentAgentsPositionsTree(agents);
        AICommand_Target(match, unit, 0);
    }
};

TEST_F(TargetingInstructionsTest, StaysWithItsTargetWhileItCanHitIt)
{
    AIRegisters& unit = Add(fighter, 0, {5000, 5000});
    AIRegisters& near = Add(fighter, 1, {5000, 5500});
    AIRegisters& far = Add(fighter, 1, {5000, 7000});
    Target(unit);
    EXPECT_EQ(unit.targetID, near.agentIndex);

    unit.targetID = far.agentIndex;
    // Clears what the first choice left, so that the 0 expected below shows that keeping a target
    // doesn't count as a new one.
    unit.result = 0;
    Target(unit);
    EXPECT_EQ(unit.targetID, far.agentIndex); // kept, though `near` is nearer
    EXPECT_EQ(unit.result, 0);

    unit.lastTargetID = near.agentIndex; // but lastTargetID has priority
    Target(unit);
    EXPECT_EQ(unit.targetID, near.agentIndex);
    EXPECT_EQ(unit.result, 1);

    // The unit never follows anybody out of its range, nor does it see through stealth.
    near.posY = 9000;
    TakeEvents();
    Target(unit);
    EXPECT_EQ(unit.targetID, far.agentIndex);
    EXPECT_EQ(TakeEvents(), std::vector{AIEventTypes::ATTACK_COMPLETE});
    far.stealth = 1;
    // Without this `near` would win by priority, and the search past the stealthy `far` would go
    // untested.
    unit.lastTargetID = 0;
    near.posY = 6000;
    Target(unit);
    EXPECT_EQ(unit.targetID, near.agentIndex);
}

TEST_F(TargetingInstructionsTest, SpellsAndSomeBuildingsTargetThemselves)
{
    Add(fighter, 1, {9000, 9100});
    AIRegisters& spell = Add({.targetType = 2, .moveType = 3, .sight = 12, .range = 6});
    AIRegisters& building = Add({.targetType = 2, .attackOriginOnSelf = 1, .sight = 12, .range = 6});
    for (AIRegisters* unit : {&spell, &building}) {
        Target(*unit);
        EXPECT_EQ(unit->targetID, unit->agentIndex);
        EXPECT_EQ(unit->targetDistance, 0);
    }
}

TEST_F(TargetingInstructionsTest, WaitsWhileTheOneBeforeItInTheHordeStrikes)
{
    AgentData horde = fighter;
    horde.scanPreviousHordeAgentAttack = 1;
    AIRegisters& first = Add(horde, 0, {5000, 5000});
    AIRegisters& second = Add(horde, 0, {5200, 5000});
    AIRegisters& enemy = Add(fighter, 1, {5000, 5500});
    second.previousHordeAgentID = first.agentIndex;
    // A waiting unit steps back by one, from 4 to 3, so that it runs the same instruction again
    // after its interrupt.
    second.pc = 4;
    Target(second);
    EXPECT_EQ(second.interrupt, 0);

    second.ClearTarget();
    first.attackFrame = true;
    Target(second);
    EXPECT_EQ(second.interrupt, 100);
    EXPECT_EQ(second.pc, 3);

    second.interrupt = 0;
    first.attackFrame = false;
    first.targetID = enemy.agentIndex;
    // The second reason to wait: the one before it isn't striking now, but its target has no
    // registered health left.
    enemy.registeredHealth = 0;
    Target(second);
    EXPECT_EQ(second.interrupt, 100);
}

TEST_F(TargetingInstructionsTest, RangesAreComparedWithTheDistanceAtHand)
{
    AIRegisters& unit = Add(fighter);
    const auto inRange = [&](int range, int distance) {
        unit.targetDistance = distance;
        AICommand_IsInRange(match, unit, range);
        return unit.result;
    };
    EXPECT_EQ(inRange(3, 0), 0); // without a target
    unit.targetID = Add(fighter, 1).agentIndex;
    // A range step is 500, and the limit itself is still in range: 3 reaches 1500. A range of 0
    // reaches 250, half a step.
    EXPECT_EQ(inRange(3, 1500), 1);
    EXPECT_EQ(inRange(3, 1501), 0);
    EXPECT_EQ(inRange(0, 250), 1);
    EXPECT_EQ(inRange(0, 251), 0);
}

TEST_F(TargetingInstructionsTest, LinkedUnits)
{
    AIRegisters& parent = Add(fighter, 0, {5000, 5000});
    AICommand_GetLinkedAgents(match, parent, 0);
    EXPECT_EQ(parent.result, 0);
    for (int i = 0; i < 3; ++i)
        parent.linkedAgentIDs.Add(Add(fighter).agentIndex);
    AIRegisters& child = *match.GetAgentRegFromID(parent.linkedAgentIDs[0]);
    child.killFrame = 2;
    // The result is the percentage of linked units still alive; with one of three gone after two
    // ticks it is 200 / 3, cut to 66.
    for (const int share : {100, 100, 66}) {
        AICommand_GetLinkedAgents(match, parent, 0);
        EXPECT_EQ(parent.result, share) << match.TotalTicks();
        match.Tick();
    }

    child.linkedParentAgentID = parent.agentIndex;
    // Differs from the parent's position, so that 5000 tells that the child took the parent
    // itself, and 700 that it took the parent's target.
    parent.staticTargetX = parent.staticTargetY = 700;
    AICommand_TargetLinkedParent(match, child, 0);
    EXPECT_EQ(child.targetID, parent.agentIndex);
    EXPECT_EQ(child.staticTargetX, 5000);
    AICommand_TargetLinkedTarget(match, child, 0);
    EXPECT_EQ(child.targetID, 0);
    EXPECT_EQ(child.staticTargetX, 700);
    child.linkedParentAgentID = 99;
    AICommand_TargetLinkedTarget(match, child, 0);
    EXPECT_EQ(child.programIndex, AIAgent::DEATH);
}

TEST_F(TargetingInstructionsTest, SeesWhetherTheHordeHasDealtWithItsTarget)
{
    AIRegisters& leader = Add(fighter, 0, {5000, 5000});
    AIRegisters& middle = Add(fighter, 0, {5000, 5000});
    AIRegisters& last = Add(fighter, 0, {5000, 5000});
    AIRegisters& enemy = Add(fighter, 1, {5000, 5500});
    AIRegisters& other = Add(fighter, 1, {5000, 6000});
    // `middle` has no target, so `last` must look past it up the chain to find that `leader`
    // strikes the same enemy.
    middle.previousHordeAgentID = leader.agentIndex;
    last.previousHordeAgentID = middle.agentIndex;
    last.targetID = leader.targetID = enemy.agentIndex;
    const auto isDealtWith = [&] {
        AICommand_WaitOnOtherUnit(match, last, 0);
        return last.result == 1;
    };
    EXPECT_FALSE(isDealtWith());
    AIConfig_Damage strike(match, leader, enemy, AIAgent::ACT);
    strike.damage = 100;
    AIDamageOrder& order = Accept(AIDamageOrder(match, leader, enemy, strike, 50, 0, false, 0));
    EXPECT_TRUE(isDealtWith());
    // Set after the order was accepted: the order's 100 isn't subtracted again, so an enemy with 1
    // left counts as one that still needs a strike.
    enemy.registeredHealth = 1;
    EXPECT_FALSE(isDealtWith());
    // The leader strikes `other`, but its splash reaches `enemy`, the target of `last`.
    leader.targetID = other.agentIndex;
    order.damageConfig.sizeDiameter = 2;
    EXPECT_TRUE(isDealtWith());
    order.damageConfig.SetSplashPosition(5000, 8000);
    EXPECT_FALSE(isDealtWith());
}

} // namespace Tzor::Simulation
