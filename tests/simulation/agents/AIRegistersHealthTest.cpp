/*
 * Checks the two accounts that an agent keeps of its health and shield: the registered one, which
 * counts hits still under way, and the real one. RegisterDamage and RegisterKill change the first
 * and note the killer and the tick of the expected death, while ApplyDamage and ApplyKill change
 * the second. The later tests make sure that the accounts come together again when a heal, an
 * earlier killer or a cancelled attack overturns an expected death.
 */
#include "../TestField.h"

namespace Tzor::Simulation {

using enum AIEventTypes;
using AIRegistersHealthTest = TestField;

TEST_F(AIRegistersHealthTest, DamageGoesToTheShieldFirstAndHealingStopsAtTheMaximum)
{
    // `health` and `shield` are set before the hit, and a negative `damage` heals. Both accounts
    // must arrive at healthLeft and shieldLeft.
    struct Case
    {
        int health, shield, damage;
        bool immune;
        int healthLeft, shieldLeft;
        std::vector<AIEventTypes> events;
    };
    for (const Case& c : std::vector<Case>{
             {100, 50, 80, false, 100, 0, {SHIELD_DEPLETED}}, // damage beyond the shield is lost
             {100, 50, 50, false, 100, 0, {}},
             {100, 30, -40, false, 100, 50, {}},
             {100, 0, 30, false, 70, 0, {}},
             {90, 0, -30, false, 100, 0, {HEAL}},
             {100, 0, 130, true, 1, 0, {}},
         }) {
        AIRegisters& unit = Add({.health = 100, .shield = 50});
        unit.health = unit.registeredHealth = c.health;
        unit.shield = unit.registeredShield = c.shield;
        // False means that the hit isn't deadly. That includes the immune case, where 130 damage
        // on 100 health leaves 1.
        EXPECT_FALSE(unit.RegisterDamage(match, 99, c.damage, 5, c.immune));
        EXPECT_EQ(unit.registeredHealth, c.healthLeft) << c.damage;
        EXPECT_EQ(unit.registeredShield, c.shieldLeft) << c.damage;
        EXPECT_FALSE(unit.ApplyDamage(match, 99, c.damage, c.immune));
        EXPECT_EQ(unit.health, c.healthLeft) << c.damage;
        EXPECT_EQ(unit.shield, c.shieldLeft) << c.damage;
        EXPECT_EQ(TakeEvents(), c.events) << c.damage;
    }
}

TEST_F(AIRegistersHealthTest, AHealCallsOffARegisteredDeath)
{
    AIRegisters& unit = Add({.health = 100});
    EXPECT_TRUE(unit.RegisterDamage(match, 99, 100, 5, false));
    EXPECT_EQ(unit.killFrame, 5);
    // This heal is applied without being registered first, and still clears the expected death.
    unit.ApplyDamage(match, 99, -10, false);
    EXPECT_EQ(unit.killFrame, 0);
}

TEST_F(AIRegistersHealthTest, AnImmuneAgentIsLeftWithOnePoint)
{
    AIRegisters& unit = Add({.health = 100});
    unit.immuneCount = 5;
    unit.RegisterDamage(match, 99, 200, 5, false);
    EXPECT_EQ(unit.killFrame, 0);
    // Registering a deadly hit already brings the real health of an immune agent down to 1, before
    // any damage is applied.
    EXPECT_EQ(unit.health, 1);
    unit.ApplyDamage(match, 99, 200, false);
    EXPECT_EQ(unit.programIndex, AIAgent::ACT);
    EXPECT_EQ(unit.health, 1);
    // Immunity holds off damage, not this kill.
    unit.ApplyKill(match, true);
    EXPECT_EQ(unit.programIndex, AIAgent::DEATH);
}

// The attack that lands first kills the agent. The later attacker's orders are called off, also those on other targets.
TEST_F(AIRegistersHealthTest, TheEarlierKillStands)
{
    AIRegisters& victim = Add({.health = 100}, 1);
    AIRegisters& other = Add({.health = 100}, 1);
    AIRegisters& slow = Add({.damage = 120});
    AIRegisters& fast = Add({.damage = 110});
    const auto attack = [&](const AIRegisters& source, const AIRegisters& target, int ticks) -> AIDamageOrder& {
        const AIConfig_Damage config(match, source, target, AIAgent::ACT);
        return Accept(AIDamageOrder(match, source, target, config, ticks, 0, false, 0));
    };
    // 120 damage would kill `other` as well, so slow has two deaths registered when it loses the
    // race for the victim.
    attack(slow, other, 20);
    const AIDamageOrder& late = attack(slow, victim, 20);
    EXPECT_EQ(victim.killAgentID, slow.agentIndex);
    // The hit lands in tick 20, and the death is registered for the tick after.
    EXPECT_EQ(victim.killFrame, 21);

    victim.RegisterKill(match, fast.agentIndex, 30);
    EXPECT_EQ(victim.killAgentID, slow.agentIndex);
    EXPECT_FALSE(late.forceRemove);
    // Tick 10 comes before 21, so fast takes over the kill. All that slow had promised is
    // withdrawn, which gives `other` its 100 points back and clears its killFrame.
    victim.RegisterKill(match, fast.agentIndex, 10);
    EXPECT_EQ(victim.killAgentID, fast.agentIndex);
    EXPECT_EQ(victim.killFrame, 10);
    EXPECT_TRUE(late.forceRemove);
    EXPECT_EQ(other.registeredHealth, 100);
    EXPECT_EQ(other.killFrame, 0);
}

// If the target is still doomed when an order is called off, its death is registered again, which calls off the same
// order again. This must not go on forever.
TEST_F(AIRegistersHealthTest, CallingOffOrdersOfADoomedTargetEnds)
{
    struct Case
    {
        int damage, shield, healthLeft;
    };
    // If the shield has recharged, a cancelled hit gives back shield instead of health.
    for (const Case& c : {Case{0, 0, 100}, {5, 0, 100}, {-5, 0, 100}, {5, 50, -55}}) {
        AIRegisters& victim = Add({.health = 100, .shield = 50}, 1);
        // The shield is used up, so both orders count against health. With a damage of 5 the
        // registered health goes 100, 95, -55.
        victim.shield = victim.registeredShield = 0;
        AIRegisters& source = Add({});
        AIConfig_Damage config;
        config.damage = c.damage;
        Accept(AIDamageOrder(match, source, victim, config, 10, 0, false, 0));
        config.damage = 150;
        Accept(AIDamageOrder(match, source, victim, config, 30, 0, false, 0));
        ASSERT_LT(victim.registeredHealth, 1);
        victim.registeredShield = c.shield; // the shield has recharged
        // With no shield, giving back 5 and 150 leads from -55 to 100. With a recharged shield the
        // refund goes to the shield, which is full, so health stays at -55 and the target is
        // doomed throughout. That is the case that could go round in circles.
        source.CancelAttack(match);
        EXPECT_EQ(victim.registeredHealth, c.healthLeft) << c.damage;
    }
}

// A unit dies of a hit, or because another unit's program puts it into the state DEATH (CHANGETARGPROG).
TEST_F(AIRegistersHealthTest, HoweverAUnitDiesItsAttacksAreOffAndABuildingFreesItsCell)
{
    const IntVector2 cell = AIWorld::GridToSnap({9000, 9000});
    for (bool isKilled : {true, false})
        for (int moveType : {1, 0}) {
            // The walker leaves the cell occupied, so the building's pass adds it a second time. A
            // single death of a building must still leave the list empty.
            match.state.world.AddBuildingToOccupied(cell);
            AIRegisters& unit = Add({.moveType = moveType, .health = 10});
            const AIDamageOrder& attack =
                Accept(AIDamageOrder(match, unit, Add({.health = 10}, 1), {}, 20, 0, false, 0));
            if (isKilled)
                unit.ApplyKill(match, false);
            else
                match.GetAgentFromID(unit.agentIndex)->ChangeProgram(match, AIAgent::DEATH);
            EXPECT_TRUE(attack.forceRemove) << isKilled << moveType;
            // Even without a killer, the death is noted for the current tick.
            EXPECT_EQ(unit.killFrame, match.TotalTicks()) << isKilled << moveType;
            EXPECT_EQ(match.state.world.occupiedCoords.empty(), moveType == 0) << isKilled << moveType;
        }
}

} // namespace Tzor::Simulation
