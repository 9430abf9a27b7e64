/*
 * Carries a hit from creation to landing in two passes. RegisterDamage books the damage in
 * advance, so that a coming death can be foreseen, and ApplyDamage takes it from the real health
 * at the landing tick; RevertDamage gives a booking back. Splash damage is booked and applied in
 * one go at the landing. Agents are looked up by index when needed, while the stats, side and
 * targeting of the source come from the copy in sourceConfig and so outlast it.
 */
#include "simulation/agents/AIDamageOrder.h"

#include "simulation/agents/AIAgent.h"
#include "simulation/agents/AIAgentFactory.h"
#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"

#include <algorithm>

namespace Tzor::Simulation {

AIDamageOrder::AIRegConfig::AIRegConfig(const AIRegisters& registers)
    : id(registers.agentIndex), slot(registers.slot), programIndex(registers.programIndex), posX(registers.posX),
      posY(registers.posY), targetFriendly(registers.data->targetFriendly), targetType(registers.data->targetType),
      data(registers.data), knockbackConfig(AIConfig_Knockback::CreateConfig(registers))
{
}

AIDamageOrder::AIDamageOrder(Match& match, const AIRegisters& source, const AIRegisters& target,
                             const AIConfig_Damage& config, int attackTicks, int projectileTicks, bool canHitSelf,
                             int overrideDamage)
    : number(match.state.orderNumber++), targetID(target.agentIndex), sourceID(source.agentIndex),
      createdTick(match.TotalTicks()), attackSpeedTick(attackTicks), damageConfig(config), canHitSelf(canHitSelf),
      targetIsImmune(target.immuneCount > 0), overrideDamage(overrideDamage), projectileDestinationX(target.posX),
      projectileDestinationY(target.posY), sourceConfig(source), targetConfig(target), isBoosted(source.boostCount > 0),
      isSlowed(source.slowCount > 0)
{
    const AgentData& data = *source.data;
    // A projectile that needs 2 ticks gets max(2 + 1, 5) = 5, one that needs 7 gets 8, and without
    // a projectile the flight stays 0. Created at tick 100 with 10 attack ticks, the first lands
    // at 115.
    if (data.projectileSpeed > 0)
        projectileTick = std::max(projectileTicks + PROJECTILE_BUFFER, PROJECTILE_THRESHOLD);
    tick = createdTick + attackSpeedTick + projectileTick;
    spawnsAtImpact = data.spawnCustomOnAttackPosition == 1;
    // A transformation replaces the splash size with its own diameter, and only the first ID is
    // used. The units to transform are gathered later, in ApplyEffects.
    if (!data.transformationIDs.empty()) {
        transformConfig.emplace();
        transformConfig->data = match.CreateAgentData(data.cardID, 1, data.transformationIDs.front());
        transformConfig->duration = AIMath::MilisecondsToTicks(data.transformationDuration);
        damageConfig.sizeDiameter = data.transformationDiameter;
    }
}

AIRegisters* AIDamageOrder::Source(Match& match) const
{
    return match.GetAgentRegFromID(sourceID);
}

AIRegisters* AIDamageOrder::Target(Match& match) const
{
    return match.GetAgentRegFromID(targetID);
}

int AIDamageOrder::GetEffectiveDamageForTarget(const AIRegisters& target)
{
    // An override also rewrites the order: with the diameter at 0, the splash checks that follow
    // this call in RegisterDamageToAgent and ApplyDamage find nothing to do. It is not divided
    // among targets.
    if (overrideDamage > 0) {
        damageConfig.damage = damageConfig.towerDamage = overrideDamage;
        damageConfig.sizeDiameter = 0;
        return overrideDamage;
    }
    // An objective above 0 selects towerDamage. A damage of 90 with a targetCount of 3 comes to 30
    // each.
    const int damage = target.objective > 0 ? damageConfig.towerDamage : damageConfig.damage;
    return targetCount > 1 ? Divide(damage, targetCount) : damage;
}

bool AIDamageOrder::SparesSource(const AIRegisters& target) const
{
    return sourceConfig.data->attackOriginOnSelf == 1 && target.agentIndex == sourceID;
}

void AIDamageOrder::RegisterDamage(Match& match)
{
    if (targetID != sourceID || canHitSelf)
        RegisterDamageToAgent(match, Target(match));
    for (int target : secondaryTargetIDs)
        RegisterDamageToAgent(match, match.GetAgentRegFromID(target));
}

void AIDamageOrder::RegisterDamageToAgent(Match& match, AIRegisters* target)
{
    if (!target || target->registeredHealth < 1 || target->data->IsSpellOrSpecial() || SparesSource(*target))
        return;
    const int damage = GetEffectiveDamageForTarget(*target);
    if (!target->RegisterDamage(match, sourceID, damage, tick, targetIsImmune))
        return;
    // If another agent turns out to kill this target sooner, RegisterKill calls off the attack of killAgentID. This
    // must not happen to an attack that also hits others.
    const IntVector2 centre = SplashCentre(match);
    // The null list makes this a plain test. ApplySplash reaches this line while it walks
    // splashVictims, and that list must not grow under it.
    if (damageConfig.sizeDiameter > 0 && FindSplashTargets(match, centre, nullptr))
        target->killAgentID = 0;
}

void AIDamageOrder::RevertDamage(Match& match)
{
    damageOrderReverted = true;
    // Only the outermost call finds false here and puts false back at the end. A nested call puts
    // back true, so the mark holds until the outer one is done.
    const bool isNested = std::exchange(isReverting, true);
    RevertDamageFromAgent(match, Target(match), isNested);
    for (int target : secondaryTargetIDs)
        RevertDamageFromAgent(match, match.GetAgentRegFromID(target), isNested);
    isReverting = isNested;
}

void AIDamageOrder::RevertDamageFromAgent(Match& match, AIRegisters* target, bool isNested)
{
    if (!target)
        return;
    const int damage = GetEffectiveDamageForTarget(*target);
    // The health that the target gets back may not be enough to save it. RegisterDamage then registers the kill again,
    // which can revert this same order again, from within. A nested call that can't give back any health returns, or
    // the calls would never end.
    const bool heals = target->registeredShield < 1 && target->registeredHealth < target->data->health;
    if (isNested && (damage <= 0 || (target->registeredHealth < 1 && !heals)))
        return;
    // From a registeredHealth of -20, giving back 50 leads to 30, so the expected death is off;
    // giving back 10 leads to -10 and cancels nothing. This comes before RegisterDamage, which may
    // register a kill anew.
    if (target->registeredHealth < 1 && target->registeredHealth + damage > 0)
        target->CancelKill();
    target->RegisterDamage(match, sourceID, -damage, tick, false);
}

void AIDamageOrder::ApplyDamage(Match& match)
{
    // Looked up before the hits, since they may kill the target, and that must not keep the units
    // from appearing at the impact.
    const bool targetExisted = Target(match) != nullptr;
    damageOrderApplied = true;
    const bool targetHit = (targetID != sourceID || canHitSelf) && ApplyDamageToAgent(match, Target(match));
    for (int target : secondaryTargetIDs)
        ApplyDamageToAgent(match, match.GetAgentRegFromID(target));

    const IntVector2 centre = SplashCentre(match);
    if (damageConfig.sizeDiameter > 0)
        ApplySplash(match, centre);
    if (targetExisted && spawnsAtImpact)
        SpawnAtImpact(match, centre);

    const AgentData& data = *sourceConfig.data;
    if (showSplash && (targetHit || !splashTargetIDs.empty()) &&
        (data.GetMoveType() < GameplayCommon::MovementTypes::SPELL || data.removeTime > 0) &&
        damageConfig.sizeDiameter > 0 && damageConfig.damage > 0) {
        const AIConfig_Splash splash{damageConfig.sizeDiameter, damageConfig.splashX, damageConfig.splashY};
        match.Post(AIEventTypes::SPLASH_INDICATOR, nullptr, &splash);
    }
    // Comes last, when ApplyEffects has listed the units to transform.
    if (transformConfig)
        match.AddTransformConfig(*transformConfig);
}

void AIDamageOrder::ApplySplash(Match& match, IntVector2 centre)
{
    // The victims are settled before the first one is hit, so deaths along the way don't change
    // who is on the list.
    FindSplashTargets(match, centre, &splashVictims);
    for (int victimID : splashVictims) {
        AIRegisters* source = Source(match);
        if (source && source->data->uniqueSplashTargets == 1) {
            // damageOverlapIDs belongs to the source, not to the order, so a unit hit by one
            // splash is passed over by later ones of the same source. Once the source is gone,
            // nothing is filtered.
            if (source->damageOverlapIDs.Contains(victimID))
                continue;
            source->damageOverlapIDs.Add(victimID);
        }
        AIRegisters* victim = match.GetAgentRegFromID(victimID);
        // Splash damage wasn't booked in advance, so it is registered now; otherwise health would
        // drop while registeredHealth stayed.
        RegisterDamageToAgent(match, victim);
        ApplyDamageToAgent(match, victim);
        splashTargetIDs.Add(victimID);
    }
    splashVictims.Clear();
}

bool AIDamageOrder::ApplyDamageToAgent(Match& match, AIRegisters* target)
{
    if (!target || target->health <= 0 || target->data->IsSpellOrSpecial() || SparesSource(*target))
        return false;
    const int damage = GetEffectiveDamageForTarget(*target);
    // ApplyDamage is true on a kill, so effects go to survivors only. A kill instead heals a
    // source with drain, unless its own death is due by now. Healing is negative damage,
    // registered and then applied to keep both health values in step: a drain of 40 passes -40.
    if (!target->ApplyDamage(match, sourceID, damage, targetIsImmune)) {
        ApplyEffects(match, *target);
    } else if (AIRegisters* source = Source(match);
               source && source->data->drain > 0 &&
               (source->killFrame == 0 || source->killFrame > match.TotalTicks())) {
        const int healing = -source->data->drain;
        source->RegisterDamage(match, sourceID, healing, match.TotalTicks() + 1, false);
        source->ApplyDamage(match, sourceID, healing, false);
    }
    if (damage > 0 && target->aiState < 1)
        target->SetAIState(match, 1);
    return true;
}

void AIDamageOrder::ApplyEffects(Match& match, AIRegisters& target)
{
    target.TakeEffects(match, damageConfig);
    // Knockback and transformation go by the immunity of this moment, while the damage goes by
    // targetIsImmune, set when the order was made.
    if (target.immuneCount != 0)
        return;

    if (sourceConfig.knockbackConfig && target.data->IsTroop() && target.data->stationary == 0) {
        // A pull stops once the target stands where the source does.
        const AIRegisters* source = Source(match);
        const bool isPulled = source && sourceConfig.knockbackConfig->force < 0;
        if (!isPulled ||
            AIMath::GridDistanceSq(target.posX - source->posX, target.posY - source->posY) > FInt(source->GetRadius()))
            target.SetKnockback(*sourceConfig.knockbackConfig);
    }
    if (transformConfig && target.data->IsTroop() && target.data->notTransformable == 0)
        transformConfig->transformRegisters.Add(target.agentIndex);
}

IntVector2 AIDamageOrder::SplashCentre(Match& match) const
{
    const AIRegisters* target = Target(match);
    // The splash follows a target that has moved since the order was made. If the target is gone,
    // the position in damageConfig is used.
    return target ? target->GetPosition() : IntVector2{damageConfig.splashX, damageConfig.splashY};
}

bool AIDamageOrder::FindSplashTargets(const Match& match, IntVector2 centre, AgentIndexList* victims) const
{
    const int radius = AIMath::RangeToGrid(damageConfig.sizeDiameter);
    // The main target is left out, as it is handled by the direct hit. A unit with notDamageable
    // set to 1 counts only while in ACT, and one exactly at the radius is hit.
    const auto isVictim = [&](const AIRegisters& unit) {
        return unit.active && unit.agentIndex != targetConfig.id &&
               TargetSearch::CanTarget(sourceConfig.targetType, unit) &&
               (unit.data->notDamageable != 1 || unit.programIndex == AIAgent::ACT) &&
               radius >= AIMath::GridDistance(centre.x, centre.y, 0, unit.posX, unit.posY, unit.data->size);
    };
    bool found = false;
    for (int team : {0, 1}) {
        if (!TargetSearch::ActsOnTeam(sourceConfig.slot, sourceConfig.targetFriendly, team))
            continue;
        for (const AIRegisters* unit : match.targets.GetAllRegistersByTeam(team)) {
            if (!isVictim(*unit))
                continue;
            found = true;
            if (!victims)
                return true;
            victims->Add(unit->agentIndex);
        }
    }
    return found;
}

void AIDamageOrder::SpawnAtImpact(Match& match, IntVector2 position) const
{
    const AgentData& data = *sourceConfig.data;
    const auto actionID = std::make_shared<const std::string>(match.GetAgentName(sourceID));
    for (const std::string& unitID : data.spawnCustomUnitID) {
        AgentSpawnRequest request;
        request.tick = match.TotalTicks() + 1;
        request.slot = sourceConfig.slot;
        request.origin = position;
        request.layouts = {position};
        request.spawned = true;
        // If no data comes back for the ID, agentDatas stays empty and CreateAgentsAndCommand
        // returns without creating anything.
        if (const AgentDataPtr unit = match.CreateAgentData(data.cardID, data.level, unitID))
            request.agentDatas = {unit};
        AIAgentFactory::CreateAgentsAndCommand(match, std::move(request), actionID, -1);
    }
}

void AIDamageOrder::AdjustTickOnBoost(const Match& match, bool start)
{
    // Only the wait before launch changes, not the flight: with tick 115, 5 ticks of flight and
    // the match at 104, 6 ticks are left to adjust; from 110 on the tick stays. Comparing start
    // with isBoosted keeps a repeated start from shortening the wait twice.
    const int ticksToLaunch = tick - projectileTick - match.TotalTicks();
    if (ticksToLaunch >= 1 && start != isBoosted)
        tick += start ? -AIMath::IntPercent(ticksToLaunch, match.boost)
                      : AIMath::IntDivide(ticksToLaunch, match.boost) - ticksToLaunch;
    isBoosted = start;
}

void AIDamageOrder::AdjustTickOnSlow(const Match& match, bool start)
{
    // Mirrors the boost: the start stretches the remaining wait through IntDivide, and the end
    // cuts it through IntPercent.
    const int ticksToLaunch = tick - projectileTick - match.TotalTicks();
    if (ticksToLaunch >= 1 && start != isSlowed)
        tick += start ? AIMath::IntDivide(ticksToLaunch, match.slow) - ticksToLaunch
                      : -AIMath::IntPercent(ticksToLaunch, match.slow);
    isSlowed = start;
}

} // namespace Tzor::Simulation
