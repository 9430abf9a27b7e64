#pragma once
// What a hit or a passive leaves on a unit for some ticks. StatusEffects.cpp has a row for each effect, and the loops
// that start, count and clear them by it. CONTRIBUTING.md says how to add one.

#include "simulation/agents/AIRegisters.h"
#include "simulation/data/AIConfig.h"

#include <optional>
#include <span>
#include <string_view>

namespace Tzor::Simulation {

struct AIDamageOrder;

struct StatusEffect
{
    // What ends it before its time.
    enum Clearing
    {
        NOTHING,
        TRANSFORMATION, // when the unit turns into another, and when it turns back
        NEW_STATE,      // also when the unit's program changes its state, as from SPAWN to ACT or to DEATH
    };

    std::string_view name; // in templates; its look is the effect ec_status_NAME_default
    int AIRegisters::*ticksLeft = nullptr;
    std::optional<AIEventTypes> start;
    std::optional<AIEventTypes> end;
    Clearing clearedBy = NOTHING;

    // How a hit brings it: for so many milliseconds, which come from the attacker's stats. What is null there is 0.
    struct Durations
    {
        int AIConfig_Damage::*ofHit = nullptr; // null: hits don't bring the effect
        int AgentData::*onAttack = nullptr;
        int AgentData::*combo = nullptr; // that many hits in a row it takes first
        int AgentData::*onSpawn = nullptr;
        int AgentData::*onDeath = nullptr;
    };
    Durations durations;
    int place = 0;               // among the effects of one hit: the lowest begins first
    bool makesHit = false;       // units strike for its sake when they appear or die, even without damage
    bool passesImmunity = false; // immune units get it, too
    bool (*reaches)(const AgentData&) = nullptr; // null: everybody

    void (*eachTick)(Match& match, AIRegisters& unit) = nullptr; // what its counting down brings with it

    // What it does to the unit's program, and so to its pace and to its attacks under way. All else that an effect does
    // stands where the rule is that it changes.
    bool stops = false;
    bool forgetsTarget = false;
    int (*speed)(const Match&) = nullptr; // percentage points
    void (AIDamageOrder::*adjustAttack)(const Match& match, bool start) = nullptr;

    int ComboNeeded(const AgentData& attacker) const { return durations.combo ? attacker.*durations.combo : 0; }
};

namespace StatusEffects {

std::span<const StatusEffect> All();
const StatusEffect* Find(std::string_view name); // null if there is none

} // namespace StatusEffects

} // namespace Tzor::Simulation
