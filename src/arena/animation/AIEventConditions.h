#pragma once
// Small records in unit templates, which say when an animation or effect starts, and what the unit's hits do to their
// targets.

#include "engine/scene/Codecs.h"
#include "simulation/agents/AgentView.h"
#include "simulation/match/AIEvent.h"

namespace Krel {

enum class Comparison
{
    LESS,
    GREATER,
    AT_MOST,
    AT_LEAST,
    EQUAL,
    NOT_EQUAL,
};
JSON_ENUM(Comparison, LESS, GREATER, AT_MOST, AT_LEAST, EQUAL, NOT_EQUAL)

bool Compare(int actual, Comparison comparison, int value);

// Events of the simulation, each perhaps with a test of its AIEvent::Number, written as "DEPLOY | SPAWN" or
// "HEALTH_PERCENT < 50 & HEALTH_PERCENT > 0".
struct AnimEventConditionSet
{
    struct Condition
    {
        Tzor::Simulation::AIEventTypes eventType{};
        std::optional<Comparison> comparison;
        int value = 0;

        bool operator==(const Condition&) const = default;
    };

    std::string text;
    std::vector<Condition> conditions;
    bool needsAll = false;

    static AnimEventConditionSet Parse(std::string text); // throws Json::Error

    // Whether the set names the event and allows its number: with "&" the number must pass every test, else one is
    // enough. Tests written for the set's other events count too. An event without a number passes all tests.
    bool Matches(const Tzor::Simulation::AIEvent& event) const;

    bool operator==(const AnimEventConditionSet&) const = default;
};

// The variant of an effect for the opponent's units: the id with "_team1" in place of "_default".
std::string OpponentsEffect(std::string id);

struct CustomFXConfig
{
    std::string effect;
    const Tzor::Simulation::StatusEffect* status = nullptr; // `effect` lasts as long as this; null: plays once
    bool useTeamForEC = false;

    template <class F> static void Fields(F& f)
    {
        f("effect", &CustomFXConfig::effect);
        f("status", &CustomFXConfig::status);
        f("useTeamForEC", &CustomFXConfig::useTeamForEC);
    }
};

// How a hit squashes its target while the target is stunned.
struct ScaleUnitConfig
{
    glm::vec3 scale{1, 1, 1};
    float enterSeconds = 0;
    float exitSeconds = 0;
    int durationMs = 0; // how long it takes in all; set to the length of the stun

    template <class F> static void Fields(F& f)
    {
        f("scale", &ScaleUnitConfig::scale);
        f("enterSeconds", &ScaleUnitConfig::enterSeconds);
        f("exitSeconds", &ScaleUnitConfig::exitSeconds);
    }
};

} // namespace Krel

template <> struct Json::Codec<Krel::AnimEventConditionSet>
{
    static void Read(const Value& json, Krel::AnimEventConditionSet& into, const ReadOptions& options);
    static Value Write(const Krel::AnimEventConditionSet& set, const WriteOptions& options);
};

// In templates a status effect is written by its name.
template <> struct Json::Codec<const Tzor::Simulation::StatusEffect*>
{
    using Effect = Tzor::Simulation::StatusEffect;
    static void Read(const Value& json, const Effect*& into, const ReadOptions& options);
    static Value Write(const Effect* effect, const WriteOptions& options);
};
