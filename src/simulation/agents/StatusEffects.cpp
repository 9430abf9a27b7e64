#include "simulation/agents/StatusEffects.h"

#include "simulation/agents/AIDamageOrder.h"
#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"
#include "json/Find.h"

#include <algorithm>
#include <array>
#include <utility>

namespace Tzor::Simulation {

namespace {

using R = AIRegisters;
using A = AgentData;
using Hit = AIConfig_Damage;
using enum AIEventTypes;
using enum StatusEffect::Clearing;

// In the order in which they are counted down. Effects that stop a unit come last: while one of them lasts, the rows
// below it aren't counted.
constexpr StatusEffect EFFECTS[] = {
    {.name = "boost", // the unit does everything faster
     .ticksLeft = &R::boostCount,
     .start = BOOST_START,
     .end = BOOST_END,
     .clearedBy = NEW_STATE,
     .durations = {&Hit::boostDuration, &A::boostDuration, &A::boostDurationCombo, &A::boostDurationOnSpawn,
                   &A::boostDurationOnDeath},
     .place = 2,
     .passesImmunity = true,
     .reaches = [](const AgentData& unit) { return unit.cannotBoost == 0; },
     .speed = [](const Match& match) { return match.boost; },
     .adjustAttack = &AIDamageOrder::AdjustTickOnBoost},

    {.name = "stone", // hits do battle_stone_percentage of their damage to the unit: AIConfig.cpp
     .ticksLeft = &R::stoneCount,
     .start = STONE_START,
     .end = STONE_END,
     .clearedBy = TRANSFORMATION,
     .durations = {&Hit::stoneDuration, &A::stoneDuration, &A::stoneDurationCombo, &A::stoneDurationOnSpawn,
                   &A::stoneDurationOnDeath},
     .place = 7},

    {.name = "knockback", // the unit is pushed back: AIRegistersKnockback.cpp, which also starts the effect
     .ticksLeft = &R::knockbackCount,
     .end = STUN_END,
     .clearedBy = NEW_STATE,
     .eachTick = [](Match&, AIRegisters& unit) { unit.MoveByKnockback(); }},

    {.name = "immune", // the unit can't die: AIRegistersHealth.cpp
     .ticksLeft = &R::immuneCount,
     .start = IMMUNE_START,
     .end = IMMUNE_END,
     .clearedBy = TRANSFORMATION,
     .durations = {&Hit::immuneDuration, &A::immuneDuration, &A::immuneDurationCombo, &A::immuneDurationOnSpawn,
                   &A::immuneDurationOnDeath},
     .place = 1,
     .passesImmunity = true},

    {.name = "slow", // the unit does everything more slowly
     .ticksLeft = &R::slowCount,
     .start = SLOW_START,
     .end = SLOW_END,
     .clearedBy = NEW_STATE,
     .durations = {&Hit::slowDuration, &A::slowDuration, &A::slowDurationCombo, &A::slowDurationOnSpawn,
                   &A::slowDurationOnDeath},
     .place = 4,
     .makesHit = true,
     .speed = [](const Match& match) { return -match.slow; },
     .adjustAttack = &AIDamageOrder::AdjustTickOnSlow},

    {.name = "transform", // the unit has turned into another: AIRegistersPassives.cpp, which also starts the effect
     .ticksLeft = &R::transformCount,
     .eachTick =
         [](Match& match, AIRegisters& unit) {
             if (unit.transformCount == 0)
                 unit.RevertTransformation(match, false);
         }},

    {.name = "tailwind", // the unit walks faster: AICommand_GetMove
     .ticksLeft = &R::tailwindCount,
     .start = TAILWIND_START,
     .end = TAILWIND_END,
     .durations = {&Hit::tailwindDuration}, // set in the pulses that some units send: AIRegistersPassives.cpp
     .place = 3,
     .passesImmunity = true,
     .reaches = [](const AgentData& unit) { return unit.IsTroop(); }},

    {.name = "web", // a flying unit can be targeted like one on the ground: TargetSearch::CanTarget
     .ticksLeft = &R::webCount,
     .start = WEB_START,
     .end = WEB_END,
     .durations = {&Hit::webDuration, &A::webDuration, &A::webDurationCombo},
     .place = 8},

    {.name = "freeze",
     .ticksLeft = &R::freezeCount,
     .start = STUN_START,
     .end = STUN_END,
     .clearedBy = NEW_STATE,
     .durations = {&Hit::freezeDuration, &A::freezeDuration, &A::freezeDurationCombo, &A::freezeDurationOnSpawn,
                   &A::freezeDurationOnDeath},
     .place = 6,
     .makesHit = true,
     .stops = true,
     .forgetsTarget = true},

    {.name = "stun",
     .ticksLeft = &R::stunCount,
     .start = STUN_START,
     .end = STUN_END,
     .clearedBy = NEW_STATE,
     .durations = {&Hit::stunDuration, &A::stunDuration, &A::stunDurationCombo, &A::stunDurationOnSpawn,
                   &A::stunDurationOnDeath},
     .place = 5,
     .makesHit = true,
     .stops = true},
};

constexpr auto BY_PLACE = [] {
    auto effects = std::to_array(EFFECTS);
    std::ranges::sort(effects, {}, &StatusEffect::place);
    return effects;
}();
static_assert(std::ranges::adjacent_find(BY_PLACE,
                                         [](const StatusEffect& a, const StatusEffect& b) {
                                             return a.place == b.place && a.durations.ofHit;
                                         }) == BY_PLACE.end(),
              "each effect that a hit brings needs a place of its own");

void AdjustAttacks(Match& match, const AIRegisters& unit, const StatusEffect& effect, bool start)
{
    if (effect.adjustAttack)
        match.ForEachOrderOf(unit.agentIndex,
                             [&](AIDamageOrder& order) { (order.*effect.adjustAttack)(match, start); });
}

// Delays the unit's running attacks by `ticks`, and ends its charge, stealth and combo.
void Interrupt(Match& match, AIRegisters& unit, int ticks)
{
    unit.ResetAttacks(match);
    match.ForEachOrderOf(unit.agentIndex, [&](AIDamageOrder& order) {
        if (order.tick > match.TotalTicks())
            order.AdjustTickOnStun(ticks);
    });
    unit.ResetCharge(match);
    unit.ResetStealth(match);
}

// Ends effects before their time. Their end is announced, but attacks under way keep the pace that they had.
void EndEarly(Match& match, AIRegisters& unit, StatusEffect::Clearing reason)
{
    for (const StatusEffect& effect : EFFECTS)
        if (effect.clearedBy >= reason && std::exchange(unit.*effect.ticksLeft, 0) > 0 && effect.end)
            unit.SendEvent(match, *effect.end);
}

} // namespace

std::span<const StatusEffect> StatusEffects::All()
{
    return EFFECTS;
}

const StatusEffect* StatusEffects::Find(std::string_view name)
{
    return Json::FindRow(EFFECTS, name, &StatusEffect::name);
}

void AIRegisters::StartEffect(Match& match, const StatusEffect& effect, int ticks)
{
    int& ticksLeft = this->*effect.ticksLeft;
    if (ticks < ticksLeft)
        return;
    if (effect.forgetsTarget)
        ClearTarget();
    AdjustAttacks(match, *this, effect, true);
    if (effect.start)
        SendEvent(match, *effect.start);
    if (effect.stops)
        Interrupt(match, *this, ticks - ticksLeft);
    ticksLeft = ticks;
}

void AIRegisters::TakeEffects(Match& match, const AIConfig_Damage& hit)
{
    for (const StatusEffect& effect : BY_PLACE) {
        const int ticks = effect.durations.ofHit ? AIMath::MilisecondsToTicks(hit.*effect.durations.ofHit) : 0;
        if (ticks > 0 && (immuneCount == 0 || effect.passesImmunity) && (!effect.reaches || effect.reaches(*data)))
            StartEffect(match, effect, ticks);
    }
}

// Runs for every unit in each tick. Unrolled, the loop is as fast as separate code for each effect.
bool AIRegisters::CountEffects(Match& match)
{
#pragma GCC unroll 16
    for (const StatusEffect& effect : EFFECTS) {
        int& ticksLeft = this->*effect.ticksLeft;
        if (ticksLeft <= 0)
            continue;
        --ticksLeft;
        if (effect.eachTick)
            effect.eachTick(match, *this);
        if (ticksLeft == 0) {
            AdjustAttacks(match, *this, effect, false);
            if (effect.end)
                SendEvent(match, *effect.end);
        } else if (effect.stops) {
            return false;
        }
    }
    return true;
}

void AIRegisters::ClearCounts(Match& match)
{
    EndEarly(match, *this, TRANSFORMATION);
}

void AIRegisters::ClearDelays(Match& match)
{
    pc = interrupt = attackEndDelay = attackStartDelay = 0;
    EndEarly(match, *this, NEW_STATE);
}

int AIRegisters::GetProgramSpeed(const Match& match) const
{
    int percent = 100;
#pragma GCC unroll 16
    for (const StatusEffect& effect : EFFECTS) {
        if (this->*effect.ticksLeft <= 0)
            continue;
        if (effect.stops)
            return 0;
        if (effect.speed)
            percent += effect.speed(match);
    }
    return percent;
}

} // namespace Tzor::Simulation
