/*
 * Checks what attacks do to health, events and waits. Some tests call an instruction directly and
 * read the registers it sets; others give a striker from AddStriker a program and let the match
 * carry it out. A strike only sends a damage order, which costs health some ticks later, so tests
 * that compare health have to tick on first. TakeEvents is called before a step to drop older
 * events, because the expected lists are compared whole and in order.
 */
#include "simulation/programs/Instructions.h"

#include "../TestField.h"

namespace Tzor::Simulation {

using enum InstructionCode;

struct CombatInstructionsTest : TestField
{
    const AIProgram strike = {{REG_DAMAGE, AIAgent::ACT}, {INT, 1}};
    const AgentData victim = {.moveType = 1, .health = 1000};

    // Overwrites targetType, damage and programs, so a test can't set these through data. The
    // striker belongs to slot 0 and stands at (5000, 5000), from which the tests measure their
    // distances.
    AIRegisters& AddStriker(AgentData data)
    {
        data.targetType = 2;
        data.damage = 100;
        data.programs = {{}, {}, strike, {}};
        return Add(data, 0, {5000, 5000});
    }
    // Lets the striker strike once, and returns how much health each victim has lost.
    std::vector<int> Lose(AIRegisters& striker, const std::vector<AIRegisters*>& victims)
    {
        // The first tick sends the strike. The program would start over and strike again, so the
        // unit is switched off before the 60 ticks in which the orders arrive.
        match.Tick();
        striker.active = false;
        TickTo(match.TotalTicks() + 60);
        std::vector<int> lost;
        for (const AIRegisters* unit : victims)
            lost.push_back(unit->data->health - unit->health);
        return lost;
    }
};

// Gives each case of a test a fresh match.
struct Arena : CombatInstructionsTest
{
    // TestBody is pure virtual in testing::Test, so without this override no Arena could be
    // created inside a test. GoogleTest doesn't call SetUp on such an object, so whatever it needs
    // must be ready after construction.
    void TestBody() override {}
};

TEST_F(CombatInstructionsTest, AnAttackHasAWindUpAndARecovery)
{
    AgentData data = {.moveType = 1, .hitSpeed = 1000, .range = 2};
    AIRegisters& unit = AddStriker(data);
    AIRegisters& target = Add(victim, 1, {5000, 5500});
    unit.targetID = target.agentIndex;
    const int windUp = unit.data->GetAttackStartWaitTicks(), recovery = unit.data->GetAttackEndWaitTicks();
    // The wind-up must be clearly longer than one call, or the cases below that end at once would
    // prove nothing.
    ASSERT_GT(windUp, 3);

    const auto ticks = [&](void (*instruction)(Match&, AIRegisters&, int)) {
        int count = 0;
        // Counts calls until the instruction reports that it is done. result may still be set from
        // the measurement before, so the loop has to call once before it looks; clearing interrupt
        // stands in for the ticks of waiting.
        do {
            ++count;
            unit.interrupt = 0;
            instruction(match, unit, 0);
        } while (unit.result == 0);
        return count;
    };
    EXPECT_EQ(ticks(AICommand_AttackDelay), windUp + 1);
    target.health = 0;
    EXPECT_EQ(ticks(AICommand_AttackDelay), 1);
    target.health = 1000;
    // A charging unit skips the wind-up even though its target is alive again, and AttackEnd then
    // uses the charge up and skips the recovery.
    unit.charge = 1;
    EXPECT_EQ(ticks(AICommand_AttackDelay), 1);
    TakeEvents();
    EXPECT_EQ(ticks(AICommand_AttackEnd), 1);
    EXPECT_EQ(TakeEvents(), (std::vector{AIEventTypes::CHARGE_END, AIEventTypes::ATTACK_COMPLETE}));
    EXPECT_EQ(unit.charge, 0);
    target.registeredHealth = 0; // damage on its way will kill the target, so ATTACK_COMPLETE comes early
    EXPECT_EQ(ticks(AICommand_AttackEnd), recovery + 1);
    EXPECT_EQ(TakeEvents(), (std::vector{AIEventTypes::ATTACK_COMPLETE, AIEventTypes::ATTACK_END}));
}

TEST_F(CombatInstructionsTest, CountsHitsOnOneTargetAndStopsToStrike)
{
    AIRegisters& unit = AddStriker({.moveType = 1, .dieOnAttack = 1});
    unit.targetID = Add(victim, 1, {5000, 5500}).agentIndex;
    unit.moveX = unit.timer = 5;
    unit.aiState = 0;
    unit.charge = 1;
    TakeEvents();
    AICommand_RegisterDamage(match, unit, AIAgent::ACT);
    // CHARGE_HIT takes the place of ATTACK because charge is set, and AWAKE follows because
    // aiState was 0.
    EXPECT_EQ(TakeEvents(), (std::vector{AIEventTypes::DAMAGE_ORDER, AIEventTypes::CHARGE_HIT, AIEventTypes::AWAKE}));
    EXPECT_EQ(unit.combo, 0);
    EXPECT_EQ(unit.moveX + unit.timer, 0);
    EXPECT_TRUE(unit.untargettable && unit.attackFrame);
    AICommand_RegisterDamage(match, unit, AIAgent::ACT);
    EXPECT_EQ(unit.combo, 1);
    // The new victim has the same stats and position as the old one, so only its different
    // agentIndex can reset combo.
    unit.targetID = Add(victim, 1, {5000, 5500}).agentIndex;
    AICommand_RegisterDamage(match, unit, AIAgent::ACT);
    EXPECT_EQ(unit.combo, 0);
}

TEST_F(CombatInstructionsTest, HitsAsManyAsItsStatsSay)
{
    struct Case
    {
        const char* name;
        AgentData data;
        std::vector<int> lost; // health lost by the target, two units near it, one far off, one behind, and an ally
    };
    for (const auto& [name, data, lost] : std::vector<Case>{
             {"one", {.moveType = 1, .sight = 12, .range = 6, .targetCount = 1}, {100, 0, 0, 0, 0, 0}},
             {"two", {.moveType = 1, .sight = 12, .range = 6, .targetCount = 2}, {100, 100, 0, 0, 0, 0}},
             {"all around it", {.moveType = 1, .attackOriginOnSelf = 1, .range = 6}, {100, 100, 100, 0, 100, 0}},
             {"more than there are",
              {.moveType = 1, .sight = 12, .range = 6, .targetCount = 9},
              {100, 100, 100, 0, 100, 0}},
             {"divided",
              {.moveType = 1, .sight = 12, .range = 6, .targetCount = 2, .divideDamageForTargets = 1},
              {50, 50, 0, 0, 0, 0}},
             {"only in front",
              {.moveType = 1, .sight = 12, .range = 6, .targetCount = 9, .damageFieldOfView = 45},
              {100, 100, 100, 0, 0, 0}},
             {"one order each",
              {.moveType = 1, .sight = 12, .range = 6, .targetCount = 9, .separateDamageOrders = 1},
              {0, 100, 100, 0, 100, 0}},
         }) {
        Arena arena;
        AIRegisters& unit = arena.AddStriker(data);
        std::vector<AIRegisters*> victims;
        // The enemies stand at 5500, 5800, 6000, 14000 and 3500 in y, and lost follows this order
        // with the ally last. The ally at 5600 is nearer than the second enemy, so the case "two"
        // also shows that an ally is passed over without using up a target. In "divided", two
        // targets share 100 and lose 50 each.
        for (const int distance : {500, 800, 1000, 9000, -1500})
            victims.push_back(&arena.Add(victim, 1, {5000, 5000 + distance}));
        victims.push_back(&arena.Add(victim, 0, {5000, 5600}));
        unit.targetID = victims.front()->agentIndex;
        EXPECT_EQ(arena.Lose(unit, victims), lost) << name;
    }
}

// In the tick in which a destroyed unit leaves the register, other units still see it.
TEST_F(CombatInstructionsTest, SeparateOrdersForgetWhoHasJustLeft)
{
    AIRegisters& unit = AddStriker({.moveType = 1, .range = 6, .separateDamageOrders = 1});
    AIRegisters& gone = Add(victim, 1, {5000, 5500});
    AIRegisters& standing = Add(victim, 1, {5000, 5600});
    unit.targetID = standing.agentIndex;
    gone.destroy = true;
    // A destroyTick equal to the current tick puts the unit into the state described above without
    // running a death program.
    gone.destroyTick = match.TotalTicks();
    EXPECT_EQ(Lose(unit, {&standing}), std::vector{100});
}

TEST_F(CombatInstructionsTest, AKnockbackMayComeLater)
{
    AIRegisters& unit = AddStriker({.moveType = 1,
                                    .hitSpeed = 400,
                                    .range = 2,
                                    .separateKnockback = 5,
                                    .targetCount = 1,
                                    .knockbackForce = 500,
                                    .knockbackDecay = 100});
    AIRegisters& target = Add(victim, 1, {5000, 5500});
    unit.targetID = target.agentIndex;
    std::vector<std::pair<int, int>> heard; // damage, and how many attacks on this target there were before
    // The capture copies the old handler before the assignment replaces it; without passing events
    // on to it, TakeEvents would no longer see them.
    match.onEvent = [&, others = match.onEvent](const AIEvent& event) {
        if (const auto* order = std::get_if<const AIDamageOrder*>(&event.arg))
            heard.emplace_back((*order)->damageConfig.damage, unit.combo);
        others(event);
    };
    match.Tick();
    unit.active = false;
    // One strike gives two orders, the first with the damage and the second with the push alone,
    // and combo has already gone up between them.
    EXPECT_EQ(heard, (std::vector<std::pair<int, int>>{{100, 0}, {0, 1}}));
    int hit = 0, push = 0;
    // The limit of 50 ticks ends the loop if no knockback ever comes; push then stays 0 and the
    // check of the difference fails.
    while (push == 0 && match.TotalTicks() < 50) {
        match.Tick();
        if (hit == 0 && target.health < 1000)
            hit = match.TotalTicks();
        if (target.knockbackCount > 0)
            push = match.TotalTicks();
    }
    EXPECT_EQ(push - hit, 5);
    EXPECT_EQ(target.health, 900);

    // A unit without a moveType isn't pushed, so the strike sends one order instead of two.
    AIRegisters& building = Add({.health = 1000}, 1, {5000, 5500});
    unit.active = true;
    unit.targetID = building.agentIndex;
    TakeEvents();
    AICommand_RegisterDamage(match, unit, AIAgent::ACT);
    EXPECT_EQ(TakeEvents(), (std::vector{AIEventTypes::DAMAGE_ORDER, AIEventTypes::ATTACK}));
}

TEST_F(CombatInstructionsTest, HitsWhomItWalksThroughOnce)
{
    AIRegisters& unit = Add({.moveType = 1, .targetCount = 1, .damage = 100});
    AIRegisters& enemy = Add(victim, 1);
    AIRegisters& ally = Add(victim, 0);
    // No unit has the index 99, and the instruction has to pass over it as it does over the ally.
    AgentIndexList overlaps = {enemy.agentIndex, ally.agentIndex, 99};
    const auto run = [&] {
        unit.overlapIDs = overlaps;
        AICommand_DamageMove(match, unit, 0);
        TickTo(match.TotalTicks() + 3);
        return std::vector{enemy.health, ally.health, unit.result};
    };
    EXPECT_EQ(run(), (std::vector{900, 1000, 0}));
    // The enemy has been hit already and stays at 900 until ClearSplashTargets forgets it. The 1
    // in result comes from the new unit without a moveType, since the enemy alone left it at 0.
    overlaps = {enemy.agentIndex, Add({.health = 1000}, 1).agentIndex};
    EXPECT_EQ(run(), (std::vector{900, 1000, 1}));
    AICommand_ClearSplashTargets(match, unit, 0);
    EXPECT_EQ(run(), (std::vector{800, 1000, 1}));
}

TEST_F(CombatInstructionsTest, ThrowsAUnitTowardItsTargetAndWaitsForIt)
{
    AIRegisters& unit = Add({.spawnCustomUnitID = {"guard"}, .spawnCustomCount = {1}}, 0, {5000, 5000});
    unit.targetID = Add(victim, 1, {5000, 6000}).agentIndex;
    AICommand_WaitSpellProjectile(match, unit, 0);
    EXPECT_EQ(unit.result, 0);
    AICommand_RegisterProjectile(match, unit, 0);
    EXPECT_EQ(unit.interrupt, 200);
    EXPECT_EQ(unit.staticTargetY, 6000);
    match.Tick();
    ASSERT_EQ(unit.linkedAgentIDs.size(), 1);
    AIRegisters& thrown = *match.GetAgentRegFromID(unit.linkedAgentIDs[0]);
    // The thrown unit starts from 5000 and aims 3003 ahead, although the target is only 1000 away.
    EXPECT_EQ(thrown.spawnY, 8003); // beyond the target

    TakeEvents();
    // Clears the 200 left by RegisterProjectile, so that the 100 can only come from the wait,
    // which lasts one tick at a time while the thrown unit exists.
    unit.interrupt = 0;
    AICommand_WaitSpellProjectile(match, unit, 0);
    EXPECT_EQ(unit.interrupt, 100);
    thrown.destroy = true;
    thrown.destroyTick = match.TotalTicks();
    match.Tick();
    TakeEvents();
    AICommand_WaitSpellProjectile(match, unit, 0);
    EXPECT_EQ(TakeEvents(), (std::vector{AIEventTypes::CATCH, AIEventTypes::ATTACK_END}));
    EXPECT_EQ(unit.staticTargetY, 0);
}

TEST_F(CombatInstructionsTest, SomeStrikesComeFromTheKingTower)
{
    AIRegisters& spell = Add({.moveType = 3, .spawnFromBase = 1, .projectileSpeed = 100}, 0, {9000, 13000});
    AICommand_RegisterDistance(match, spell, 0);
    // Kept in a variable because the second RegisterDistance overwrites targetDistance once the
    // king tower is registered.
    const int fromItself = spell.targetDistance;
    AIRegisters& king = Add({}, 0, {9000, 3000});
    king.objective = KING_TOWER_OBJECTIVE;
    match.RegisterTowerAgents(std::array{match.GetAgentFromID(king.agentIndex)->place});
    AICommand_RegisterDistance(match, spell, 0);
    EXPECT_LT(fromItself, 0);
    EXPECT_NEAR(spell.targetDistance, 9900, 100);
    AICommand_WaitProjectile(match, spell, 0);
    // The division drops the part of a tick: a distance of 9850 at speed 100 would give 98 ticks,
    // an interrupt of 9800.
    EXPECT_EQ(spell.interrupt, spell.targetDistance / 100 * 100);
}

} // namespace Tzor::Simulation
