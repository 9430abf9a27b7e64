/*
 * Checks what happens to an agent without its doing anything: its lifetime runs out, its shield
 * recharges, it sends out pulses, and a transformation ends. Some tests call ExecutePassives or
 * CountEffects directly, where one call stands for one tick of that part and the match's clock
 * stands still. Others run whole ticks, because the result depends on the clock or on other
 * agents.
 */
#include "../TestField.h"

namespace Tzor::Simulation {

using enum AIEventTypes;
using AIRegistersPassivesTest = TestField;

// Calls `happened` once for each tick from 1 to `count`. Returns the ticks for which it was true.
template <class Function> std::vector<int> TicksWhen(int count, Function happened)
{
    // `happened` does the tick's work itself, so it has to be called exactly once per tick, even
    // when nothing comes of it.
    std::vector<int> ticks;
    for (int tick = 1; tick <= count; ++tick)
        if (happened())
            ticks.push_back(tick);
    return ticks;
}

TEST_F(AIRegistersPassivesTest, LivesEnd)
{
    const auto ticksToDeath = [&](const AgentData& data) {
        AIRegisters& unit = Add(data);
        int ticks = 0;
        // The limit ends the loop for a unit that doesn't die. Otherwise the result is the number
        // of calls up to and including the deadly one.
        while (unit.programIndex == AIAgent::ACT && ++ticks < 1000)
            unit.ExecutePassives(match);
        return ticks;
    };
    EXPECT_EQ(ticksToDeath({.agentType = 2, .lifetime = 1000}), 30);
    EXPECT_EQ(ticksToDeath({.instantLifetime = 1000, .health = 500}), 30);
    EXPECT_EQ(ticksToDeath({.lifetime = 3000, .health = 300}), 90);

    // A lifetime of 3000 milliseconds is spent in three steps of 30 ticks, each taking a third of
    // the health in whole numbers: 301 / 3 = 100. Two steps leave 101, and registered health has
    // to follow, or later hits would be reckoned from the wrong value.
    AIRegisters& unit = Add({.lifetime = 3000, .health = 301});
    const std::vector<int> hits = TicksWhen(70, [&] {
        const int health = unit.health;
        unit.ExecutePassives(match);
        return unit.health < health;
    });
    EXPECT_EQ(hits, (std::vector{30, 60}));
    EXPECT_EQ(unit.health, 101);
    EXPECT_EQ(unit.registeredHealth, 101);
}

TEST_F(AIRegistersPassivesTest, ADeathThatDidNotComeIsForgotten)
{
    AIRegisters& unit = Add({.health = 100});
    unit.RegisterDamage(match, 99, 100, 5, false);
    // The death was due in tick 5 and is still expected after tick 65. Tick 66 drops it and sets
    // registered health back to the real 100.
    TickTo(66);
    EXPECT_EQ(unit.killFrame, 5);
    match.Tick();
    EXPECT_EQ(unit.killFrame, 0);
    EXPECT_EQ(unit.registeredHealth, 100);
}

TEST_F(AIRegistersPassivesTest, AShieldRechargesAfterAWhileWithoutHits)
{
    AIRegisters& unit = Add({.moveType = 1, .shieldRechargeTime = 330, .health = 100, .shield = 50});
    unit.RegisterDamage(match, 99, 20, 1, false);
    unit.ApplyDamage(match, 99, 20, false);
    // 330 milliseconds are 10 ticks. Nine calls change nothing, and the tenth refills the shield
    // from 30 to 50 in one step.
    for (int i = 0; i < 9; ++i)
        unit.ExecutePassives(match);
    EXPECT_EQ(unit.shield, 30);
    unit.ExecutePassives(match);
    EXPECT_EQ(unit.shield, 50);
    EXPECT_EQ(unit.registeredShield, 50);
    EXPECT_EQ(TakeEvents(), (std::vector{HEALTH_UPDATED, SHIELD_RECHARGE}));
}

TEST_F(AIRegistersPassivesTest, PulsesReachWhomTheyShould)
{
    // The pulse goes by passiveDamageTargetType, not by targetType: it hits the flying enemy and
    // spares those on foot. Two pulses of 7 take it from 100 to 86.
    Add({.targetType = 1,
         .moveType = 1,
         .health = 100,
         .passiveDamage = 7,
         .passiveDamageTargetType = 2,
         .passiveDamageDiameter = 4});
    Add({.targetType = 2, .moveType = 1, .health = 100, .tailwindDiameter = 4}, 0, {9000, 9500});
    const AIRegisters& flyingEnemy = Add({.moveType = 2, .health = 100}, 1, {9000, 10000});
    const AIRegisters& friendOnFoot = Add({.moveType = 1, .health = 100}, 0, {9500, 9000});
    std::vector<int> gusts, hits;
    // Notes the tick of each pulse, as the order of events alone wouldn't show the intervals.
    match.onEvent = [&](const AIEvent& event) {
        if (event.eventType == TAILWIND_HIT)
            gusts.push_back(match.TotalTicks());
        if (event.eventType == PASSIVE_DAMAGE_HIT)
            hits.push_back(match.TotalTicks());
    };
    TickTo(40);
    EXPECT_EQ(hits, (std::vector{0, 31}));
    EXPECT_EQ(gusts, (std::vector{0, 4, 8, 12, 16, 20, 24, 28, 32, 36}));
    EXPECT_EQ(flyingEnemy.health, 86);
    EXPECT_EQ(flyingEnemy.tailwindCount, 0);
    EXPECT_EQ(friendOnFoot.health, 100);
    EXPECT_EQ(friendOnFoot.tailwindCount, 4);
}

TEST_F(AIRegistersPassivesTest, ATransformationGivesBackWhatItTook)
{
    AIRegisters& unit = Add({.moveType = 1, .health = 500, .range = 9});
    unit.health = unit.registeredHealth = 320;
    unit.targetID = 5;
    unit.staticTargetX = unit.staticTargetY = 700;
    unit.webCount = unit.tailwindCount = 50;
    const AgentDataPtr before = unit.data;
    const auto frog = std::make_shared<const AgentData>(AgentData{.moveType = 1, .health = 10, .range = 1});
    const auto toad = std::make_shared<const AgentData>(AgentData{.moveType = 1, .health = 20, .range = 1});

    unit.ApplyTransformation(match, frog, 3);
    // Two ticks are fewer than the frog's three, so this one is ignored. The next lasts as long as
    // what is left and replaces the frog.
    unit.ApplyTransformation(match, toad, 2);
    EXPECT_EQ(unit.data, frog) << "the longer one stays";
    unit.ApplyTransformation(match, toad, 3);
    EXPECT_EQ(unit.data, toad);
    EXPECT_EQ(unit.health, 20);
    EXPECT_EQ(unit.attackType, AIRegisters::MELEE);
    // The frog is reverted before the toad takes over. What is saved for later is therefore the
    // unit's own state, not the frog's.
    EXPECT_EQ(TakeEvents(), (std::vector{TRANSFORM, TRANSFORM_REVERT, TRANSFORM}));

    // The damage belongs to the toad's 20 points. It doesn't touch the 320 that come back at the
    // end.
    unit.ApplyDamage(match, 99, 15, false);
    unit.posX = 4000;
    for (int i = 0; i < 3; ++i)
        unit.CountEffects(match);
    EXPECT_EQ(unit.data, before);
    EXPECT_EQ(unit.health, 320);
    EXPECT_EQ(unit.registeredHealth, 320);
    EXPECT_EQ(unit.targetID, 5);
    EXPECT_EQ(unit.staticTargetX, 0)
        << "its program begins anew, and would never arrive where it no longer wants to go";
    EXPECT_EQ(unit.attackType, AIRegisters::RANGED);
    EXPECT_EQ(unit.posX, 4000) << "it stays where it has got to";
    // Web and tailwind ran on during the three ticks of the transformation, 50 - 3, rather than
    // being restored to 50.
    EXPECT_EQ(unit.webCount, 47);
    EXPECT_EQ(unit.tailwindCount, 47);
    EXPECT_EQ(unit.transformCount, 0);
}

TEST_F(AIRegistersPassivesTest, WhoeverDiesBeforeItsTransformationIsLeftToDie)
{
    gameData->AddUnit("guard", R"({"bmv":1,"hhp":100,"sxt":500})"); // a dead guard lies there for half a second
    AIRegisters& unit = Add(*match.CreateAgentData("guard", 1, "guard"));
    // The transformation is only queued here, and the unit dies before it is carried out. The
    // corpse lies for 15 ticks, so by tick 20 it must be gone and not be held or revived by a
    // transformation of 60 ticks.
    match.AddTransformConfig({{unit.agentIndex}, match.CreateAgentData("archer", 1, "archer"), 60});
    unit.ApplyDamage(match, 99, 100, false);
    TickTo(20);
    EXPECT_TRUE(match.state.agents.Empty());
}

TEST_F(AIRegistersPassivesTest, ATransformedAgentThatDiesComesBackWhenItsTimeEnds)
{
    AIRegisters& unit = Add({.moveType = 1, .health = 500});
    // Here the transformation has already begun when the unit dies, so only the borrowed shape
    // with its 10 points is lost. The second count ends the two ticks and brings back the unit
    // with its own 500.
    unit.ApplyTransformation(match, std::make_shared<const AgentData>(AgentData{.moveType = 1, .health = 10}), 2);
    unit.ApplyDamage(match, 99, 10, false);
    ASSERT_EQ(unit.programIndex, AIAgent::DEATH);
    unit.CountEffects(match);
    unit.CountEffects(match);
    EXPECT_EQ(unit.programIndex, AIAgent::ACT);
    EXPECT_EQ(unit.health, 500);
}

} // namespace Tzor::Simulation
