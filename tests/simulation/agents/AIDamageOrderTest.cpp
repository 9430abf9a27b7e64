/*
 * Follows an attack from the order that is queued to the hit that lands. An accepted order lowers
 * the target's registered health at once, and its real health only in the order's tick, so the two
 * differ while a hit is under way. The tests build orders with Order, then either accept them
 * directly or let Strike queue them and run the match. On that path they check when orders are
 * called off, whom splash reaches, and which effects, spawned units and transformations a hit
 * leaves behind.
 */
#include "simulation/agents/StatusEffects.h"
#include "simulation/match/StateDocument.h"

#include "../TestField.h"

namespace Tzor::Simulation {

using enum AIEventTypes;

struct AIDamageOrderTest : TestField
{
    // The hit leaves the source after `ticks`, and `flight` is added only for a source with a
    // projectile speed.
    AIDamageOrder Order(const AIRegisters& source, const AIRegisters& target, int ticks = 1, int flight = 0)
    {
        const AIConfig_Damage config(match, source, target, AIAgent::ACT);
        return AIDamageOrder(match, source, target, config, ticks, flight, false, 0);
    }
    // Queues the hit and runs the match until it has landed.
    void Strike(const AIDamageOrder& order)
    {
        // By default an order is due one tick ahead. The first Tick takes it from the queue, the
        // second runs the tick in which it lands.
        match.QueueDamageOrder(order);
        match.Tick();
        match.Tick();
    }
    void Strike(const AIRegisters& source, const AIRegisters& target) { Strike(Order(source, target)); }
};

TEST_F(AIDamageOrderTest, ProjectilesFlyAtLeastFiveTicks)
{
    AIRegisters& target = Add({.health = 100}, 1);
    TickTo(100);
    // Without a projectile speed the flight of 2 is ignored: 100 + 10. With one, the flight is
    // raised to the minimum of five, 100 + 10 + 5. A flight of 5 gives 116, as a tick is added to
    // it before the minimum applies.
    EXPECT_EQ(Order(Add({}), target, 10, 2).tick, 110);
    AIRegisters& archer = Add({.projectileSpeed = 400});
    EXPECT_EQ(Order(archer, target, 10, 2).tick, 115);
    EXPECT_EQ(Order(archer, target, 10, 5).tick, 116);
}

TEST_F(AIDamageOrderTest, DamageIsPromisedAtOnceAndLandsInItsTick)
{
    AIRegisters& target = Add({.health = 100}, 1);
    Accept(Order(Add({.damage = 30}), target, 5));
    EXPECT_EQ(target.registeredHealth, 70);
    // Stops before tick 5 is run, so the hit is still to come. The next Tick lands it, and the
    // ticks up to 20 show that it doesn't land twice.
    TickTo(5);
    EXPECT_EQ(target.health, 100);
    match.Tick();
    EXPECT_EQ(target.health, 70);
    TickTo(20);
    EXPECT_EQ(target.health, 70);
    EXPECT_TRUE(match.state.damageOrders.empty());
}

TEST_F(AIDamageOrderTest, WhoDiesTakesHisAttackAlongUnlessItHasLeftHim)
{
    AIRegisters& near = Add({.health = 100}, 1);
    AIRegisters& far = Add({.health = 100}, 1);
    AIRegisters& archer = Add({.health = 50, .projectileSpeed = 400, .damage = 30});
    // The shot at `near` would leave in tick 5, the one at `far` leaves in tick 2. When the archer
    // dies in tick 3 the first is withdrawn and its 30 points are given back, while the second is
    // in the air and still lands.
    match.QueueDamageOrder(Order(archer, near, 5, 10));
    match.QueueDamageOrder(Order(archer, far, 2, 10));
    TickTo(3);
    archer.ApplyKill(match, false);
    EXPECT_EQ(near.registeredHealth, 100);
    EXPECT_EQ(far.registeredHealth, 70);
    TickTo(30);
    EXPECT_EQ(near.health, 100);
    EXPECT_EQ(far.health, 70);
}

TEST_F(AIDamageOrderTest, WhoDiesBeforeHisHitNeverStrikes)
{
    AIRegisters& target = Add({.health = 100}, 1);
    AIRegisters& fighter = Add({.moveType = 1, .health = 50, .damage = 30});
    // 50 damage on 50 health registers the fighter's death for tick 8. Its own hit is due in tick
    // 9, so it is dropped before anything is promised to the target.
    fighter.RegisterDamage(match, target.agentIndex, 50, 8, false);
    match.QueueDamageOrder(Order(fighter, target, 9));
    match.Tick();
    EXPECT_EQ(target.registeredHealth, 100);
    // With moveType 3 the order is accepted although the killFrame comes before the hit.
    AIRegisters& spell = Add({.moveType = 3, .health = 50, .damage = 30});
    spell.killFrame = 8;
    match.QueueDamageOrder(Order(spell, target, 9));
    match.Tick();
    EXPECT_EQ(target.registeredHealth, 70);
}

TEST_F(AIDamageOrderTest, HowMuchATargetTakes)
{
    AIRegisters& source = Add({.splashDiameter = 6, .damage = 100, .crownTowerDamage = 40});
    AIRegisters& unit = Add({.health = 1000}, 1);
    AIRegisters& tower = Add({.health = 1000}, 1);
    tower.objective = 1;
    // A target with an objective takes crownTowerDamage instead of damage. The damage is shared
    // among targetCount with integer division, 100 / 3 = 33. An override replaces the result as a
    // whole and isn't shared: 1000 - 50 = 950.
    AIDamageOrder order = Order(source, unit);
    EXPECT_EQ(order.GetEffectiveDamageForTarget(unit), 100);
    EXPECT_EQ(order.GetEffectiveDamageForTarget(tower), 40);
    order.targetCount = 3;
    EXPECT_EQ(order.GetEffectiveDamageForTarget(unit), 33);
    order.overrideDamage = 50;
    Strike(order);
    EXPECT_EQ(unit.health, 950);
    EXPECT_EQ(tower.health, 1000) << "without splash";
}

TEST_F(AIDamageOrderTest, SplashHitsWhomTheSourceMayHit)
{
    // 0 spares the source's friends, 1 spares its enemies and 2 spares neither. The aimed-at
    // target is hit in each case, even when it is an enemy and the value is 1.
    for (const int friendly : {0, 1, 2}) {
        AIRegisters& source = Add({.targetFriendly = friendly, .targetType = 1, .splashDiameter = 4, .damage = 10});
        const AgentData body{.moveType = 1, .size = 2, .health = 100};
        AIRegisters& target = Add(body, 1);
        // The edge of the splash: a body of size 2 is hit at a distance of 2590 and missed at
        // 2650.
        const AIRegisters& enemy = Add(body, 1, {9000, 9000 + 2000 + 500 + 90});
        const AIRegisters& distant = Add(body, 1, {9000, 9000 + 2000 + 500 + 150});
        const AIRegisters& flying = Add({.moveType = 2, .size = 2, .health = 100}, 1);
        const AIRegisters& friendOfSource = Add(body, 0, {9500, 9000});
        const AIRegisters& hidden = Add({.notDamageable = 1, .moveType = 1, .size = 2, .health = 100}, 1);
        const_cast<AIRegisters&>(hidden).programIndex = AIAgent::SPAWN;
        Strike(source, target);
        EXPECT_EQ(target.health, 90) << "not twice";
        EXPECT_EQ(enemy.health, friendly == 1 ? 100 : 90) << friendly;
        EXPECT_EQ(enemy.registeredHealth, enemy.health);
        EXPECT_EQ(friendOfSource.health, friendly == 0 ? 100 : 90) << friendly;
        // None of the three may lose a point: one is too far away, one flies while targetType is
        // 1, and one can't be damaged.
        EXPECT_EQ(distant.health + flying.health + hidden.health, 300);
        for (AIAgent& agent : match.state.agents)
            agent.registers.active = false; // so that the next case doesn't hit these agents
    }
}

TEST_F(AIDamageOrderTest, AUniqueSplashHitsEachAgentOnce)
{
    AIRegisters& source = Add({.targetType = 1, .splashDiameter = 4, .uniqueSplashTargets = 1, .damage = 10});
    AIRegisters& target = Add({.moveType = 1, .health = 100}, 1);
    const AIRegisters& other = Add({.moveType = 1, .health = 100}, 1, {9000, 9500});
    // The target is aimed at twice and loses 10 each time. The bystander is reached only by splash
    // and loses 10 once, so the source has to remember its victims beyond a single order.
    Strike(source, target);
    Strike(source, target);
    EXPECT_EQ(target.health, 80);
    EXPECT_EQ(other.health, 90);
}

// An attack whose splash also hits others isn't called off when somebody else kills its target sooner.
TEST_F(AIDamageOrderTest, AnAttackWithFurtherVictimsGoesOn)
{
    AIRegisters& source = Add({.targetType = 1, .splashDiameter = 4, .damage = 100});
    AIRegisters& target = Add({.moveType = 1, .health = 100}, 1);
    // With nobody else in the splash the order is registered as the target's killer, which ties
    // the order to that death.
    const AIDamageOrder& alone = Accept(Order(source, target, 20));
    EXPECT_EQ(target.killAgentID, source.agentIndex);
    source.CancelAttack(match);
    EXPECT_TRUE(alone.forceRemove);

    const AIRegisters& other = Add({.moveType = 1, .health = 300}, 1, {9000, 9500});
    match.Tick();
    Accept(Order(source, target, 20));
    // Now the splash has a second victim, so the source isn't noted as the killer. The earlier
    // kill by 99 then finds no order to call off, and `other` still drops from 300 to 200.
    EXPECT_EQ(target.killAgentID, 0);
    target.RegisterKill(match, 99, match.TotalTicks() + 1);
    TickTo(40);
    EXPECT_EQ(other.health, 200);
}

TEST_F(AIDamageOrderTest, ImmunityFromTheHitItselfKeepsTheRestAway)
{
    const AgentData hitter{.damage = 10,
                           .knockbackForce = 300,
                           .knockbackDecay = 100,
                           .freezeDuration = 330,
                           .stunDuration = 330,
                           .slowDuration = 330,
                           .boostDuration = 330,
                           .stoneDuration = 330,
                           .webDuration = 330};
    const auto effects = [](const AIRegisters& unit) {
        return std::vector{unit.knockbackCount, unit.freezeCount, unit.stunCount, unit.slowCount,
                           unit.boostCount,     unit.stoneCount,  unit.webCount,  unit.immuneCount};
    };
    AIRegisters& open = Add({.moveType = 1, .health = 100}, 1, {9000, 9500});
    Strike(Add(hitter), open);
    // Durations are milliseconds at 30 ticks a second, so 330 becomes 10 ticks and 660 becomes 20.
    // The counters are read before they start to run down.
    EXPECT_EQ(effects(open), (std::vector{34, 10, 10, 10, 10, 10, 10, 0}));

    AgentData blesser = hitter;
    blesser.immuneDuration = 660;
    AIRegisters& blessed = Add({.moveType = 1, .health = 100}, 1, {9000, 9500});
    Strike(Add(blesser), blessed);
    // Immunity is applied ahead of the other effects of the same hit, so only the boost gets
    // through.
    EXPECT_EQ(effects(blessed), (std::vector{0, 0, 0, 0, 10, 0, 0, 20}));

    AIRegisters& building = Add({.moveType = 0, .cannotBoost = 1, .health = 100}, 1, {9000, 9500});
    Strike(Add(hitter), building);
    // What has moveType 0 isn't knocked back, and cannotBoost holds off the boost. The other
    // effects work on it as on a unit.
    EXPECT_EQ(effects(building), (std::vector{0, 10, 10, 10, 0, 10, 10, 0}));
}

TEST_F(AIDamageOrderTest, AKillFeedsWhoDrains)
{
    AIRegisters& source = Add({.health = 100, .drain = 40, .damage = 50});
    // Leaves room below the maximum of 100, so that the full gain of 40 shows. The first hit takes
    // the target from 80 to 30 and feeds nothing, the second kills it.
    source.health = source.registeredHealth = 30;
    AIRegisters& target = Add({.health = 80}, 1);
    Strike(source, target);
    EXPECT_EQ(source.health, 30);
    Strike(source, target);
    EXPECT_EQ(source.health, 70);
    EXPECT_EQ(source.registeredHealth, 70);
    EXPECT_EQ(target.programIndex, AIAgent::DEATH);
}

TEST_F(AIDamageOrderTest, AHitWakesItsTarget)
{
    AIRegisters& target = Add({.health = 80}, 1);
    target.aiState = 0;
    // A hit without damage doesn't wake the target. One point is enough.
    Strike(Add({}), target);
    EXPECT_EQ(target.aiState, 0);
    events.clear();
    Strike(Add({.damage = 1}), target);
    EXPECT_EQ(target.aiState, 1);
    EXPECT_EQ(events, std::vector{AWAKE});
}

TEST_F(AIDamageOrderTest, UnitsAppearWhereAHitLands)
{
    // "nobody" has no unit data and is skipped without using up an index, so guard and archer
    // become 3 and 4. They take slot, card and level from the source, but their position from the
    // target.
    AgentData data{.spawnCustomOnAttackPosition = 1, .damage = 10, .spawnCustomUnitID = {"guard", "nobody", "archer"}};
    data.level = 2;
    data.cardID = "bag";
    Strike(Add(data, 1, {9000, 25000}), Add({.health = 100}, 0, {5000, 8000}));
    match.Tick();
    ASSERT_NE(match.GetAgentFromID(4), nullptr);
    const AIRegisters& guard = *match.GetAgentRegFromID(3);
    EXPECT_EQ(guard.data->dataID, "guard");
    EXPECT_EQ(guard.data->cardID, "bag");
    EXPECT_EQ(guard.data->health, 660);
    EXPECT_EQ(guard.slot, 1);
    EXPECT_EQ(guard.GetPosition(), IntVector2(5000, 8000));
    EXPECT_EQ(match.GetAgentRegFromID(4)->data->dataID, "archer");
    EXPECT_EQ(match.GetAgentFromID(5), nullptr);
}

// The agentID of a thrown unit contains that of its thrower, even if the match was restored from a document after the
// thrower had gone.
TEST_F(AIDamageOrderTest, UnitsRememberWhoThrewThem)
{
    gameData->AddUnit(
        "bag", R"({"id":"bag","bmv":1,"btg":1,"hhp":100,"dbd":10,"hps":100,"spawnattackpos":1,"rpn":["archer"]})");
    // Enters the agent through a command that carries the id "77", since the agentID is built from
    // it. The thrower becomes "1_77" and the unit it throws "3_1_77".
    const auto enter = [&](const std::string& unitID, int slot) -> AIRegisters& {
        const AgentDataPtr data = match.CreateAgentData(unitID, 1, unitID);
        AIAgent& agent = AIAgentFactory::CreateAgent(match, {9000, 9000}, slot, data, 0, false);
        match.AddAISystemCommand(0, CreateAgentAISystemCommand{agent.place, -1, std::make_shared<std::string>("77")});
        return agent.registers;
    };
    AIRegisters& thrower = enter("bag", 0);
    const AIRegisters& target = enter("guard", 1);
    match.Tick();
    match.QueueDamageOrder(Order(thrower, target, 1, 20));
    match.Tick();
    // Takes the thrower out of the match while its projectile is still flying. From here on the
    // agent can't be asked for its id any more.
    thrower.destroy = true;
    thrower.destroyTick = match.TotalTicks();
    TickTo(5);
    ASSERT_EQ(match.GetAgentFromID(1), nullptr);

    // The document is written after the thrower has gone, so whatever the thrown unit needs for
    // its id has to be part of the state.
    Match restored(gameData, match.settings);
    restored.Restore(ReadState(WriteState(match.state), restored));
    for (Match* run : {&match, &restored}) {
        while (run->TotalTicks() < 30)
            run->Tick();
        ASSERT_NE(run->GetAgentFromID(3), nullptr);
        EXPECT_EQ(*run->GetAgentRegFromID(3)->agentID, "3_1_77");
    }
}

TEST_F(AIDamageOrderTest, TransformsTheUnitsItHitsOneATick)
{
    AIRegisters& witch = Add(
        {.targetType = 2, .transformationIDs = {"guard"}, .transformationDuration = 330, .transformationDiameter = 4});
    AIRegisters& first = Add({.moveType = 1, .health = 100}, 1);
    AIRegisters& second = Add({.moveType = 2, .health = 100}, 1);
    AIRegisters& building = Add({.moveType = 0, .health = 100}, 1);
    AIRegisters& firm = Add({.notTransformable = 1, .moveType = 1, .health = 100}, 1);
    // Both `first` and `second` are within reach, but the waiting agents are transformed one per
    // tick: `first` as the hit lands, `second` in the tick after.
    Strike(witch, first);
    EXPECT_EQ(first.data->dataID, "guard");
    EXPECT_EQ(first.transformCount, 10);
    EXPECT_EQ(second.transformCount, 0);
    match.Tick();
    EXPECT_EQ(second.transformCount, 10);
    // Two more ticks in which a building or a notTransformable agent would have had its turn.
    match.Tick();
    match.Tick();
    EXPECT_EQ(building.transformCount + firm.transformCount, 0);
    EXPECT_TRUE(match.state.transforms.empty());

    AgentData lost;
    lost.transformationIDs = {"nobody"};
    Strike(Add(lost), first);
    Strike(Add(lost), firm);
    EXPECT_EQ(firm.transformCount, 0);
}

} // namespace Tzor::Simulation
