/*
 * Applies kill orders to units in a test match and asks forecasts about damage orders without
 * applying them. Units come from the fixture, and an order is built from the registers of its
 * source and target.
 */
#include "../../simulation/TestField.h"
#include "extras/simulation/AIKillOrder.h"
#include "extras/simulation/DamageForecast.h"
#include "simulation/agents/StatusEffects.h"

namespace Tzor::Simulation {

using OrdersTest = TestField;

TEST_F(OrdersTest, AKillOrderRunsTheDeathOnce)
{
    using enum InstructionCode;
    // Just the last program counts the timer, so a timer of 1 shows that the death program ran,
    // and ran once although the kill is applied twice.
    AIRegisters& unit = Add({.health = 100, .programs = {{}, {}, {{INT, 9}}, {{COUNT_TIMER}, {INT, 9}}}});
    for (int i = 0; i < 2; ++i)
        AIKillOrder{.agentId = unit.agentIndex}.ApplyKill(match);
    EXPECT_EQ(unit.programIndex, AIAgent::DEATH);
    EXPECT_EQ(unit.timer, 1);
}

TEST_F(OrdersTest, AForecastTellsWhatAHitWillDoAndWhen)
{
    const auto order = [&](const AIRegisters& source, const AIRegisters& target) {
        return AIDamageOrder(match, source, target, AIConfig_Damage(match, source, target, AIAgent::ACT), 1, 0, false,
                             0);
    };
    // The reference is used after more units have been added, so Add must not move the units that
    // are already there.
    const AIRegisters& target = Add({.health = 100}, 1);
    AIDamageOrder weak = order(Add({.damage = 99}), target), strong = order(Add({.damage = 100}), target);
    // Damage equal to the remaining health kills: 99 of 100 is too little, 100 is enough.
    EXPECT_FALSE(DamageForecast::WillKillTarget(weak, target));
    EXPECT_TRUE(DamageForecast::WillKillTarget(strong, target));

    const AIDamageOrder slowing = order(Add({.slowDuration = 990}), target);
    // 990 ms at 33 ms per tick are 30 ticks. Effects that the order doesn't carry last 0.
    for (const auto& [effect, ticks] : {std::pair("slow", 30), {"stun", 0}, {"knockback", 0}})
        EXPECT_EQ(DamageForecast::GetLoopDurationFromDamageOrder(*StatusEffects::Find(effect), slowing), ticks)
            << effect;

    // Seconds are counted at 30 ticks each and rounded up: 0.51 * 30 = 15.3 gives 16. Negative
    // times are clamped to 0.
    for (const auto& [seconds, tick] : {std::pair(-1.f, 0), {0.f, 0}, {0.01f, 1}, {0.5f, 15}, {0.51f, 16}})
        EXPECT_EQ(DamageForecast::FrameFromTime(seconds), tick) << seconds;
}

} // namespace Tzor::Simulation
