/*
 * Carries out the combat instructions of a unit's program: they turn the current target into
 * damage orders that fall due some ticks ahead, count the wind-up and recovery, launch or await
 * projectiles, hit units in the way and kill the unit. AICommand_RegisterDamage is the centre; it
 * builds its orders with BuildOrder and collects further targets in match.strikeTargets, which it
 * clears for each strike. What has to last from tick to tick, such as the target, its distance,
 * the delay counters and the charge, is in the unit's registers. Commands that a program branches
 * on leave their answer in `result`.
 */
#include "simulation/agents/AIAgent.h"
#include "simulation/agents/AIDamageOrder.h"
#include "simulation/data/AIConfig.h"
#include "simulation/match/AIWorld.h"
#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"
#include "simulation/maths/FIntVector2.h"
#include "simulation/programs/Instructions.h"

namespace Tzor::Simulation {

namespace {

using GameplayCommon::MovementTypes;

// Such a unit serves as its own primary target, so it can strike without a targetID.
bool StrikesFromItself(const AIRegisters& unit)
{
    return unit.data->attackOriginOnSelf == 1 || unit.data->GetMoveType() == MovementTypes::SPELL;
}

// Where a strike is measured from: some strikes come from the king tower, as long as it stands.
IntVector2 AttackOrigin(Match& match, const AIRegisters& unit)
{
    const AIRegisters* tower = unit.data->spawnFromBase == 1 ? match.GetKingTower(unit.slot) : nullptr;
    return tower ? tower->GetPosition() : unit.GetPosition();
}

int TicksToStrike(const Match& match, const AIRegisters& unit)
{
    int ticks = unit.programIndex == AIAgent::DEATH ? 0 : 1; // a dying unit's strike needs no wind-up
    // A charging unit skips the wind-up and keeps the single tick, and a dying one keeps 0. A
    // spell's spellTime is added afterwards in every case.
    if (ticks > 0 && unit.charge != 1)
        ticks = AIMath::IntDivide(unit.GetAttackStartWait(), unit.GetProgramSpeed(match));
    const bool isSpell = unit.data->GetMoveType() == MovementTypes::SPELL;
    return isSpell ? ticks + AIMath::MilisecondsToTicks(unit.data->spellTime) : ticks;
}

// Makes the order for one hit on one target, with the damage of the program state `state`. Updates the combo.
AIDamageOrder BuildOrder(Match& match, AIRegisters& unit, const AIRegisters& target, int state)
{
    const AgentData& data = *unit.data;
    const int start = TicksToStrike(match, unit);
    // Predicts where the target will be from its movement. The branches below may replace the
    // flight time, but the impact point remains the one predicted from the unit's own position.
    const AIMath::ProjectileTarget impact = AIMath::PredictProjectileTargetCoordinate(
        unit.posX, unit.posY, target.posX, target.posY, target.moveX, target.moveY, start, data.projectileSpeed);
    int flight = impact.ticks;
    // Measures from the unit's own edge of the field. Both points have the target's x, so only the
    // difference in y counts. This takes precedence over spawnFromBase.
    if (data.distanceYOnly == 1) {
        const int baseY = unit.slot == 0 ? 0 : AIWorld::SIM_HEIGHT;
        unit.targetDistance = AIMath::GridDistance(target.posX, baseY, 0, target.posX, target.posY, 0);
        flight = AIMath::GetDistanceProjectileDelay(unit.targetDistance, data.projectileSpeed);
    } else if (data.spawnFromBase == 1) {
        const IntVector2 origin = AttackOrigin(match, unit);
        unit.targetDistance = AIMath::GridDistance(origin.x, origin.y, 0, target.posX, target.posY, 0);
        flight = unit.charge == 1 ? 0 : AIMath::GetDistanceProjectileDelay(unit.targetDistance, data.projectileSpeed);
    }
    // Has to be up to date before the order is made from the unit. Three calls in a row for a new
    // target give 0, 1 and 2; each call counts, even if several belong to the same strike.
    unit.combo = unit.targetID == unit.lastTargetID ? unit.combo + 1 : 0;
    unit.lastTargetID = unit.targetID;

    AIDamageOrder order(match, unit, target, AIConfig_Damage(match, unit, target, state), start, flight, false, 0);
    order.damageConfig.SetSplashPosition(impact.x, impact.y);
    if (data.range >= 2) {
        order.projectileDestinationX = impact.x;
        order.projectileDestinationY = impact.y;
    }
    // Splash against a building spreads from where the projectile meets its wall.
    if (target.data->GetMoveType() == MovementTypes::BUILDING && order.damageConfig.sizeDiameter >= 1) {
        // Replaces only the splash position; the projectile's destination stays at the predicted
        // impact.
        const IntVector2 wall =
            AIMath::GetProjectileRadiusIntersect(unit.posX, unit.posY, impact.x, impact.y, target.data->size);
        order.damageConfig.SetSplashPosition(wall.x, wall.y);
    }
    return order;
}

void Announce(Match& match, AIRegisters& unit, const AIDamageOrder& order)
{
    unit.SendEvent(match, AIEventTypes::DAMAGE_ORDER, &order);
}

// Compares in grid units, and a target exactly at the limit is still in range.
bool InEffectiveRange(const AIRegisters& unit, const AIRegisters& target)
{
    return TargetSearch::CanTarget(unit, target) &&
           AIMath::RangeToGrid(unit.GetEffectiveDamageRange()) >= TargetSearch::EdgeDistance(unit, target);
}

// Compares a cosine with an angle in radians. Therefore a small angle admits nearly everything in front, and a larger
// one narrows the cone. That isn't logical, but units are balanced with it.
bool InFieldOfView(const AIRegisters& unit, const AIRegisters& primary, const AIRegisters& target)
{
    const auto direction = [&](const AIRegisters& to) {
        FIntVector2 delta(to.posX - unit.posX, to.posY - unit.posY);
        delta.Normalize();
        return delta;
    };
    // A value of 30 gives about 0.52, which admits targets up to 58 degrees from the primary's
    // direction; 45 gives about 0.79 and admits only 38 degrees.
    return FIntVector2::Dot(direction(target), direction(primary)) >= FPoint::PI * unit.data->damageFieldOfView / 180;
}

void AddTarget(Match& match, AIRegisters& unit, const AIRegisters& target)
{
    // An agent that is already among the strike's targets enters neither list, so it can't be hit
    // twice by one strike.
    if (match.strikeTargets.Contains(target.agentIndex))
        return;
    match.strikeTargets.Add(target.agentIndex);
    unit.multiTargetIDs.Add(target.agentIndex);
}

void AddTargetsInArea(Match& match, AIRegisters& unit)
{
    // Visits the teams in the same order whichever side the unit is on. The primary target gets no
    // special treatment: it is added only if it passes the same tests as the others.
    for (int team : {0, 1}) {
        if (!TargetSearch::ActsOnTeam(unit.slot, unit.data->targetFriendly, team))
            continue;
        for (const AIRegisters* target : match.targets.GetAllRegistersByTeam(team))
            if (InEffectiveRange(unit, *target))
                AddTarget(match, unit, *target);
    }
}

void AddFurtherTargets(Match& match, AIRegisters& unit, const AIRegisters& primary)
{
    const int count = unit.data->targetCount;
    // The primary takes one of the places while targets are collected, so a targetCount of 3 finds
    // at most two more. It is removed again at the end, since its own order covers it.
    AddTarget(match, unit, primary);
    if (unit.data->damageFieldOfView == 0) {
        for (int i = 1; i < count; ++i) {
            const AIRegisters* closest = match.targets.GetClosestTargetAndDistance(unit);
            if (!closest || closest == &primary || !InEffectiveRange(unit, *closest))
                break; // the next search would find the same agent
            AddTarget(match, unit, *closest);
        }
    } else {
        for (const AIRegisters* target : match.targets.GetAllRegistersByTeam(1 - unit.slot)) {
            if (match.strikeTargets.size() >= count)
                break;
            if (target != &primary && InEffectiveRange(unit, *target) && InFieldOfView(unit, primary, *target))
                AddTarget(match, unit, *target);
        }
    }
    match.strikeTargets.Remove(primary.agentIndex);
    unit.multiTargetIDs.Remove(primary.agentIndex);
}

// Makes a second hit, which only pushes, some ticks after the first.
void MakeKnockback(Match& match, AIRegisters& unit, const AIRegisters& primary, int state, AIDamageOrder& push)
{
    // Building the order anew brings back the knockback that the first hit was stripped of, and
    // raises the combo once more. With both damage values at 0, only the push is left.
    push = BuildOrder(match, unit, primary, state);
    push.damageConfig.damage = push.damageConfig.towerDamage = 0;
    push.tick += unit.data->separateKnockback;
    Announce(match, unit, push);
}

void QueueSeparateOrders(Match& match, AIRegisters& unit, int state)
{
    for (int targetID : match.strikeTargets) {
        const AIAgent* target = match.state.agents.FindRecord(targetID); // even if it left the register in this tick
        // targetID doesn't change in this loop, so the combo rises with each target.
        AIDamageOrder order = BuildOrder(match, unit, target->registers, state);
        if (unit.data->divideDamageForTargets == 1)
            order.targetCount += match.strikeTargets.size();
        Announce(match, unit, order);
        match.QueueDamageOrder(order);
    }
}

} // namespace

// The parameter is the program state whose damage applies, for example AIAgent::DEATH for a strike
// on dying. If the unit is inactive or has no target, nothing is changed, not even the delay
// counters.
void AICommand_RegisterDamage(Match& match, AIRegisters& unit, int i)
{
    if (!unit.active)
        return;
    const AIRegisters* primary = StrikesFromItself(unit) ? &unit : match.GetAgentRegFromID(unit.targetID);
    if (!primary)
        return;
    const AgentData& data = *unit.data;
    AIDamageOrder order = BuildOrder(match, unit, *primary, i);
    // Stays in use while another order is queued, so QueueDamageOrder must not move the orders it
    // already holds.
    AIDamageOrder* push = nullptr;
    if (data.separateKnockback >= 1) {
        order.sourceConfig.knockbackConfig.reset();
        // The push has to be queued before the hit, but built after the hit is announced, since BuildOrder increases
        // the combo. So a placeholder is queued here, and MakeKnockback overwrites it.
        if (primary->data->GetMoveType() > MovementTypes::BUILDING)
            push = &match.QueueDamageOrder(order);
    }
    // AICommand_AttackDelay and AICommand_AttackEnd count these up, so each strike starts its
    // wind-up and recovery from 0.
    unit.attackStartDelay = unit.attackEndDelay = 0;

    match.strikeTargets.Clear();
    // A targetCount of 1 takes neither branch: only the primary target is hit.
    if (data.targetCount == 0)
        AddTargetsInArea(match, unit);
    else if (data.targetCount >= 2)
        AddFurtherTargets(match, unit, *primary);

    const bool isSplit = data.separateDamageOrders == 1;
    // Has to follow the collection of targets. With a targetCount of 3, two further targets found
    // and separate orders, it adds 2, because the primary is no longer in strikeTargets.
    if (data.divideDamageForTargets == 1)
        order.targetCount += isSplit ? match.strikeTargets.size() : unit.multiTargetIDs.size();
    if (isSplit) {
        // The primary target's hit is shown, but not queued: only an area strike (targetCount 0) hurts it, as one of
        // strikeTargets.
        Announce(match, unit, order);
        if (push)
            MakeKnockback(match, unit, *primary, i, *push);
        QueueSeparateOrders(match, unit, i);
    } else {
        AIDamageOrder& queued = match.QueueDamageOrder(order);
        queued.secondaryTargetIDs = unit.multiTargetIDs; // not set in `order`, which would allocate memory for it
        Announce(match, unit, queued);
        if (push)
            MakeKnockback(match, unit, *primary, i, *push);
    }

    // The charge is still set here; AICommand_AttackEnd clears it later.
    unit.SendEvent(match, unit.charge == 1 ? AIEventTypes::CHARGE_HIT : AIEventTypes::ATTACK);
    if (unit.aiState == 0)
        unit.SetAIState(match, 1);
    unit.timer = 0;
    unit.moveX = unit.moveY = 0;
    if (data.dieOnAttack == 1)
        unit.untargettable = true;
    unit.attackFrame = true;
}

// Stores the distance that AICommand_WaitProjectile later turns into a pause. For a unit that
// strikes from itself the distance is 0, unless the strike comes from the king tower.
void AICommand_RegisterDistance(Match& match, AIRegisters& unit, int)
{
    const AIRegisters* target = StrikesFromItself(unit) ? &unit : match.GetAgentRegFromID(unit.targetID);
    if (!target)
        return;
    const IntVector2 origin = AttackOrigin(match, unit);
    unit.targetDistance = AIMath::GridDistance(origin.x - target->posX, origin.y - target->posY, 0, 0);
}

void AICommand_RegisterProjectile(Match& match, AIRegisters& unit, int)
{
    constexpr int NOMINAL_PROJECTILE_GRID_DIST = 2700;
    const AIRegisters* target = match.GetAgentRegFromID(unit.targetID);
    if (!target) {
        unit.staticTargetX = unit.staticTargetY = 0;
        return;
    }
    unit.moveX = unit.moveY = 0;
    // Only the direction of this vector is used: the spawn point lies 2700 grid units from the
    // unit towards the target, however far away the target is. The target's actual position is
    // kept in staticTargetX and staticTargetY.
    const IntVector2 way = target->GetPosition() - unit.GetPosition();
    unit.staticTargetX = target->posX;
    unit.staticTargetY = target->posY;

    AIConfig_Spawn config(match, unit, AIAgent::CUSTOM_STATE, true);
    config.spawnLayout = {unit.GetPosition() + AIMath::WithLength(way, NOMINAL_PROJECTILE_GRID_DIST)};
    match.QueueSpawn(unit, std::move(config));
    unit.SendEvent(match, AIEventTypes::THROW);
    // ExecuteProgram stops its loop while the interrupt isn't 0, so the program pauses after the
    // throw.
    unit.AddInterrupt(2);
}

// Result: 0 while the wind-up lasts, 1 when it is over. With a wait of 10, the first ten calls
// hold the unit and the eleventh gives 1. A charging unit, or one whose target is gone, inactive
// or dead, gets 1 at once.
void AICommand_AttackDelay(Match& match, AIRegisters& unit, int)
{
    constexpr int STEALTH_FRAME_OFFSET = 3;
    const AIRegisters* target = match.GetAgentRegFromID(unit.targetID);
    if (target && unit.charge != 1) {
        const int wait = unit.GetAttackStartWait();
        ++unit.attackStartDelay;
        // Sent three ticks before the end, so on the seventh call for a wait of 10. The counter is
        // at least 1 here, so a wait below 4 never sends it.
        if (unit.stealth == 1 && unit.attackStartDelay + STEALTH_FRAME_OFFSET == wait)
            unit.SendEvent(match, AIEventTypes::STEALTH_HIT);
        if (target->active && target->health >= 1 && unit.attackStartDelay <= wait) {
            unit.result = 0;
            unit.Hold();
            return;
        }
    }
    unit.attackStartDelay = 0;
    unit.result = 1;
}

void AICommand_AttackEnd(Match& match, AIRegisters& unit, int)
{
    if (unit.stealth == 1)
        unit.ResetStealth(match);
    // A charged strike has no recovery. Both events are sent before the charge is cleared.
    if (unit.charge == 1) {
        unit.SendEvent(match, AIEventTypes::CHARGE_END);
        unit.SendEvent(match, AIEventTypes::ATTACK_COMPLETE);
        unit.attackEndDelay = 0;
        unit.result = 1;
        unit.charge = 0;
        return;
    }
    // The counter is 0 only on the first call of a recovery. The switch then lets ATTACK_COMPLETE
    // be sent once, even if the target stays gone for several ticks.
    if (unit.attackEndDelay == 0)
        unit.attackEndEventSwitch = false;
    const AIRegisters* target = match.GetAgentRegFromID(unit.targetID);
    if ((!target || target->registeredHealth < 1) && !unit.attackEndEventSwitch) {
        unit.SendEvent(match, AIEventTypes::ATTACK_COMPLETE);
        unit.attackEndEventSwitch = true;
    }
    // With a wait of 5, five calls hold the unit with result 0, and the sixth sends ATTACK_END and
    // gives 1.
    if (++unit.attackEndDelay > unit.GetAttackEndWait()) {
        unit.SendEvent(match, AIEventTypes::ATTACK_END);
        unit.attackEndDelay = 0;
        unit.result = 1;
    } else {
        unit.result = 0;
        unit.Hold();
    }
}

// Hits every unit in the way once, except for buildings. Result: whether a building was in the way.
void AICommand_DamageMove(Match& match, AIRegisters& unit, int)
{
    bool metBuilding = false;
    for (int overlapID : unit.overlapIDs) {
        const AIRegisters* other = match.GetAgentRegFromID(overlapID);
        if (!other || unit.damageOverlapIDs.Contains(overlapID) ||
            (other->slot == unit.slot && unit.data->targetFriendly == 0))
            continue;
        // Buildings aren't remembered as hit, so they are reported on each call for as long as
        // they overlap the unit.
        if (other->data->GetMoveType() == MovementTypes::BUILDING) {
            metBuilding = true;
            continue;
        }
        // The agent stays on this list until AICommand_ClearSplashTargets empties it; until then
        // it isn't hit again.
        unit.damageOverlapIDs.Add(overlapID);
        // Made without BuildOrder, so neither the combo nor the last target changes. The hit is
        // due after 1 tick, with no flight time.
        match.QueueDamageOrder(AIDamageOrder(match, unit, *other,
                                             AIConfig_Damage(match, unit, *other, unit.programIndex), 1, 0, false, 0));
    }
    unit.result = metBuilding;
}

void AICommand_ClearSplashTargets(Match&, AIRegisters& unit, int)
{
    unit.damageOverlapIDs.Clear();
}

// Uses the stored targetDistance, so a command that measures it has to run first. BuildOrder
// computes flight times from it with the same function, so the pause matches the flight.
void AICommand_WaitProjectile(Match& match, AIRegisters& unit, int)
{
    if (match.GetAgentFromID(unit.agentIndex))
        unit.AddInterrupt(AIMath::GetDistanceProjectileDelay(unit.targetDistance, unit.data->projectileSpeed));
}

// Result: 1 while at least one linked agent still exists, otherwise 0. So 1 means that the wait
// goes on, unlike in AICommand_AttackDelay, where it means the end.
void AICommand_WaitSpellProjectile(Match& match, AIRegisters& unit, int)
{
    if (unit.linkedAgentIDs.empty()) {
        unit.result = 0;
        return;
    }
    for (int linkedID : unit.linkedAgentIDs) {
        if (match.GetAgentFromID(linkedID)) {
            unit.result = 1;
            unit.Hold();
            return;
        }
    }
    // Reached only when none of the linked agents is found any more. The target position that
    // AICommand_RegisterProjectile stored is then given up.
    unit.staticTargetX = unit.staticTargetY = 0;
    unit.SendEvent(match, AIEventTypes::CATCH);
    unit.SendEvent(match, AIEventTypes::ATTACK_END);
    unit.result = 0;
}

void AICommand_Kill(Match& match, AIRegisters& unit, int)
{
    // A nonzero interrupt ends the loop in ExecuteProgram, so the instructions that follow don't
    // run straight after the kill.
    unit.AddInterrupt(1);
    unit.ApplyKill(match, true);
}

} // namespace Tzor::Simulation
