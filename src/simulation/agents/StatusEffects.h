#pragma once
// Status effects, such as a stun: a hit or a passive puts them on a unit for some ticks. StatusEffects.cpp has a row
// for each effect, and the loops that start, count and clear all of them. CONTRIBUTING.md says how to add one.

#include "simulation/agents/AIRegisters.h"
#include "simulation/data/AIConfig.h"

#include <optional>
#include <span>
#include <string_view>

namespace Tzor::Simulation {

struct AIDamageOrder;

struct StatusEffect
{
    // What ends the effect before its time.
    enum Clearing
    {
        NOTHING,
        TRANSFORMATION, // when the unit turns into another, and when it turns back
        NEW_STATE,      // like TRANSFORMATION, and when the unit's program state changes, as from SPAWN to ACT
    };

    std::string_view name; // used in templates; the visual effect is ec_status_NAME_default
    int AIRegisters::*ticksLeft = nullptr;
    std::optional<AIEventTypes> start;
    std::optional<AIEventTypes> end;
    Clearing clearedBy = NOTHING;

    // The stats that say how many milliseconds the effect lasts: those of a hit, and those of a unit whose attack,
    // arrival or death brings the effect. A null pointer counts as 0.
    struct Durations
    {
        int AIConfig_Damage::*ofHit = nullptr; // null: hits don't bring the effect
        int AgentData::*onAttack = nullptr;
        int AgentData::*combo = nullptr; // how many hits on the same target must come first
        int AgentData::*onSpawn = nullptr;
        int AgentData::*onDeath = nullptr;
    };
    Durations durations;
    int place = 0; // order among the effects of one hit, lowest first
    // A unit that does no damage strikes all the same if its strike would bring this effect.
    bool makesHit = false;
    bool passesImmunity = false;                 // immune units get the effect, too
    bool (*reaches)(const AgentData&) = nullptr; // null: everybody

    void (*eachTick)(Match& match, AIRegisters& unit) = nullptr;

    // How the effect interferes with the unit's program and its attacks under way. Whatever else an effect does is
    // written in the code that it changes; the rows in StatusEffects.cpp name the place.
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
