/*
 * Checks how effects such as stun, boost or knockback start, run and end on a unit. The table in
 * StatusEffects::All drives the general tests: it links the stat that causes an effect, the field
 * in the hit that carries it, the counter on the unit and the start and end events. So a new
 * effect is covered as soon as it has its entry. The other tests pin down what single effects do
 * to attacks under way, targets and positions. Most of them skip the match's ticks and call
 * CountEffects, which counts one tick for one unit.
 */
#include "../TestField.h"

#include "simulation/agents/StatusEffects.h"
#include "simulation/match/StateDocument.h"

namespace Tzor::Simulation {

using enum AIEventTypes;

struct StatusEffectsTest : TestField
{
    // Makes the unit begin an attack, which hits after this many ticks.
    AIDamageOrder& Attack(AIRegisters& unit, int ticks)
    {
        // The returned order is the one in the match, so a test can watch its tick move. The
        // events so far are dropped, which leaves only those of the effect to compare.
        AIDamageOrder& order = Accept(AIDamageOrder(match, unit, Add({.health = 100}, 1), {}, ticks + 1, 0, false, 0));
        events.clear();
        return order;
    }

    void Start(AIRegisters& unit, std::string_view effect, int ticks)
    {
        // The name must be in the table, since the result of Find is used unchecked.
        unit.StartEffect(match, *StatusEffects::Find(effect), ticks);
    }
};

TEST_F(StatusEffectsTest, AHitBringsWhatItsStatsSay)
{
    for (const StatusEffect& effect : StatusEffects::All()) {
        const auto& [ofHit, onAttack, combo, onSpawn, onDeath] = effect.durations;
        for (const auto& [state, stat] :
             {std::pair(AIAgent::ACT, onAttack), {AIAgent::SPAWN, onSpawn}, {AIAgent::DEATH, onDeath}}) {
            // Not every effect can be brought about in each of the three ways.
            if (!stat)
                continue;
            AgentData stats;
            // 99 milliseconds are 3 ticks, which is what the target must have left after the hit.
            stats.*stat = 99;
            const AIRegisters& source = Add(stats);
            AIRegisters& target = Add({.moveType = 1, .health = 100}, 1);
            AIDamageOrder& order = Accept({match, source, target, {match, source, target, state}, 2, 0, false, 0});
            EXPECT_EQ(order.damageConfig.*ofHit, 99) << effect.name << " " << state;
            // Changing the duration in the pending order must show up as a difference between two
            // match states. Otherwise, saved or compared states would overlook this field. The
            // change is taken back before the hit lands.
            const MatchState before = match.state;
            --(order.damageConfig.*ofHit);
            EXPECT_NE(FindDifference(before, match.state), "") << effect.name << " is missing in StateFields.h";
            ++(order.damageConfig.*ofHit);

            events.clear();
            TickTo(order.tick + 1);
            EXPECT_EQ(target.*effect.ticksLeft, 3) << effect.name;
            EXPECT_EQ(events.at(0), effect.start) << effect.name;
            events.clear();
            // The third count reaches 0. The end event has to come exactly then, and once.
            for (int i = 0; i < 3; ++i)
                target.CountEffects(match);
            EXPECT_EQ(TakeEvents(), std::vector{*effect.end}) << effect.name;
        }
    }
}

// An effect shorter than a tick must not begin, since it would never end.
TEST_F(StatusEffectsTest, AnEffectLastsATickAtLeast)
{
    AIRegisters& unit = Add({.moveType = 1});
    AIConfig_Damage hit;
    // 32 milliseconds is just below one tick. All effects that a hit can carry are set at once,
    // and none may send a start event.
    for (const StatusEffect& effect : StatusEffects::All())
        if (effect.durations.ofHit)
            hit.*effect.durations.ofHit = 32;
    unit.TakeEffects(match, hit);
    EXPECT_TRUE(TakeEvents().empty());
}

// An actor shows an effect until its end event, so that event must also come if the unit changes its state or turns
// into another.
TEST_F(StatusEffectsTest, WhatEndsBeforeItsTimeTellsItToo)
{
    const auto frog = std::make_shared<const AgentData>(AgentData{.moveType = 1, .health = 10});
    for (const StatusEffect& effect : StatusEffects::All()) {
        if (!effect.end)
            continue;
        // Gives a fresh unit the effect with 9 ticks left, applies the change and returns whether
        // the end event came once. On the way it checks that event and counter agree: an effect
        // that runs on must be silent, and one that was cleared must have told it.
        const auto ends = [&](auto change) {
            AIRegisters& unit = Add({.moveType = 1, .health = 100});
            unit.*effect.ticksLeft = 9;
            change(unit);
            const auto heard = std::ranges::count(TakeEvents(), *effect.end);
            EXPECT_EQ(heard, unit.*effect.ticksLeft == 0) << effect.name;
            return heard == 1;
        };
        EXPECT_EQ(ends([&](AIRegisters& unit) { match.GetAgentFromID(unit.agentIndex)->ChangeProgram(match, 2); }),
                  effect.clearedBy == StatusEffect::NEW_STATE)
            << effect.name;
        // Turning into another unit clears more than a new state does: whatever has some way of
        // being cleared ends here.
        EXPECT_EQ(ends([&](AIRegisters& unit) { unit.ApplyTransformation(match, frog, 5); }),
                  effect.clearedBy != StatusEffect::NOTHING)
            << effect.name;
    }
}

TEST_F(StatusEffectsTest, AStunDelaysAttacksAndEndsChargeStealthAndCombo)
{
    AIRegisters& unit = Add({});
    const AIDamageOrder& order = Attack(unit, 10);
    const int tick = order.tick;
    // Sets a running stun by hand, without its events or any delay of the attack.
    unit.stunCount = 15;
    unit.charge = unit.stealth = unit.combo = 1;
    // 14 ticks are less than the 15 that are left, so nothing at all happens.
    Start(unit, "stun", 14);
    EXPECT_TRUE(TakeEvents().empty());
    EXPECT_EQ(unit.combo, 1);
    // The longer stun replaces the 15 ticks and isn't added to them. The attack is therefore
    // delayed by the difference only, 20 - 15 = 5.
    Start(unit, "stun", 20);
    EXPECT_EQ(TakeEvents(), (std::vector{STUN_START, ATTACK_COMPLETE, CHARGE_END, STEALTH_END}));
    EXPECT_EQ(order.tick, tick + 5);
    EXPECT_EQ(unit.stunCount, 20);
    EXPECT_EQ(unit.charge + unit.stealth + unit.combo, 0);

    unit.targetID = unit.lastTargetID = 7;
    // The unit wasn't frozen before, so all 3 ticks are added to the 5 from the stun.
    Start(unit, "freeze", 3);
    EXPECT_EQ(order.tick, tick + 8);
    EXPECT_EQ(unit.targetID + unit.lastTargetID, 0) << "a frozen unit forgets its target";
}

TEST_F(StatusEffectsTest, BoostAndSlowMoveTheAttacksUnderWay)
{
    AIRegisters& unit = Add({});
    const AIDamageOrder& order = Attack(unit, 10);
    const int tick = order.tick;
    // A boost cuts the 10 ticks that are left to 70 percent, so the hit comes 3 ticks earlier.
    Start(unit, "boost", 1);
    EXPECT_EQ(order.tick, tick - 3);
    Start(unit, "boost", 1);
    EXPECT_EQ(order.tick, tick - 3) << "only once";
    // This count ends the boost. The 7 ticks left become 7 * 100 / 30 = 23, which puts the hit 16
    // ticks later.
    EXPECT_TRUE(unit.CountEffects(match));
    EXPECT_EQ(order.tick, tick - 3 + 7 * 100 / 30 - 7);
    EXPECT_EQ(TakeEvents(), (std::vector{BOOST_START, BOOST_START, BOOST_END}));

    const AIDamageOrder& other = Attack(unit, 9);
    const int otherTick = other.tick;
    // Slow stretches 9 ticks to 9 * 100 / 30 = 30, which is 21 more. When it ends, 70 percent of
    // the 30 are left, 9 fewer.
    Start(unit, "slow", 1);
    EXPECT_EQ(other.tick, otherTick + 21);
    unit.CountEffects(match);
    EXPECT_EQ(other.tick, otherTick + 21 - 9);
}

TEST_F(StatusEffectsTest, FreezeAndStunEndTheTickWhileOtherEffectsRunOn)
{
    AIRegisters& unit = Add({});
    // The freeze is counted before the stun and ends the tick, so the stun of a single tick is
    // still there in the third call. Stone, web, immunity and tailwind are counted in frozen ticks
    // too.
    unit.freezeCount = 3;
    unit.stunCount = 1;
    unit.stoneCount = unit.webCount = 2;
    unit.immuneCount = unit.tailwindCount = 3;
    EXPECT_FALSE(unit.CountEffects(match));
    EXPECT_FALSE(unit.CountEffects(match));
    EXPECT_EQ(TakeEvents(), (std::vector{STONE_END, WEB_END}));
    EXPECT_TRUE(unit.CountEffects(match));
    // Freeze and stun both end in this call, each with its own STUN_END, and the unit may act
    // again in the same tick.
    EXPECT_EQ(TakeEvents(), (std::vector{IMMUNE_END, TAILWIND_END, STUN_END, STUN_END}));
}

TEST_F(StatusEffectsTest, AKnockbackFadesAndEndsInFourTicksOfStanding)
{
    AIRegisters& unit = Add({.moveType = 1});
    AIConfig_Knockback push;
    // The push comes from 1000 below the unit, so the whole force goes into y.
    push.force = 200;
    push.decay = 10;
    push.posX = 9000;
    push.posY = 8000;
    unit.SetKnockback(push);
    ASSERT_EQ(unit.knockbackCount, 24);

    int y = 9000, step = 200, ticks = 0;
    while (unit.knockbackCount > 0) {
        unit.CountEffects(match);
        // The first 19 counts move the unit by 200, 180, 162, 145 and so on, in whole numbers. The
        // step is taken before it fades. After that the unit stands still until the counter runs
        // out, and can't act yet.
        if (++ticks < 20) {
            y += step;
            step = (step * 90) / 100;
        }
        EXPECT_EQ(unit.posY, y) << ticks;
    }
    EXPECT_EQ(unit.posX, 9000);
    EXPECT_EQ(ticks, 24);
    EXPECT_EQ(TakeEvents(), std::vector{STUN_END});

    push.force = 50;
    // Pretends that a knockback with 10 ticks left is under way, which is longer than a force of
    // 50 lasts.
    unit.knockbackCount = 10;
    unit.SetKnockback(push);
    EXPECT_EQ(unit.knockbackY, 0) << "a shorter one never replaces a longer one";
}

TEST_F(StatusEffectsTest, KnockbacksHaveTheirDirection)
{
    struct Case
    {
        int team;
        IntVector2 from;
        bool yOnly, diagonal;
        IntVector2 step;
    };
    // The unit stands at (9000, 9000) and the force is 100. From (8700, 8600) the way is (300,
    // 400), 500 long, which gives (60, 80). With yOnly the team alone decides the sign. In the
    // diagonal rows, x gets the size of the y step and takes only its sign from the difference in
    // x.
    for (const Case& c : std::vector<Case>{
             {0, {8700, 8600}, false, false, {60, 80}},
             {0, {9000, 9000}, false, false, {0, 0}},
             {0, {8700, 8600}, true, false, {0, 100}},
             {1, {8700, 8600}, true, false, {0, -100}},
             {0, {8700, 8600}, false, true, {80, 80}},
             {0, {9300, 8600}, false, true, {-80, 80}},
             {0, {9000, 8000}, false, true, {-100, 100}}, // team 0: no difference in x counts as negative
             {1, {9000, 8000}, false, true, {100, 100}},  // team 1: no difference in x counts as positive
         }) {
        AIRegisters& unit = Add({.moveType = 1});
        AIConfig_Knockback push{c.team, 10, 100, c.from.x, c.from.y, c.yOnly, c.diagonal};
        unit.SetKnockback(push);
        EXPECT_EQ(IntVector2(unit.knockbackX, unit.knockbackY), c.step)
            << c.team << " " << c.from.x << " " << c.yOnly << c.diagonal;
    }
}

} // namespace Tzor::Simulation
