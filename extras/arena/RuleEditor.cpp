/*
 * Turns the rules of units into short labels and colours for display. Each function only reads its
 * argument, and missing values get a visible substitute instead of an error. Event names come from
 * the simulation's own table, by way of NameOf.
 */
#include "extras/arena/RuleEditor.h"

#include "simulation/match/AIEvent.h"

namespace Krel {

using Tzor::Simulation::AIEventTypes;

namespace {

std::string OrElse(const std::string& name, const char* otherwise)
{
    return name.empty() ? otherwise : name;
}

std::string_view NameOf(AIEventTypes event)
{
    using Tzor::Simulation::EVENT_NAMES;
    // Searches the table by its second member, the event, and gives the name beside it. If several
    // names share an event, the first one wins; an unknown event gives an empty text.
    const auto* named = std::ranges::find(EVENT_NAMES, event, &std::pair<std::string_view, AIEventTypes>::second);
    return named == std::end(EVENT_NAMES) ? "" : named->first;
}

} // namespace

std::string DisplayName(const AIEventResponder& responder)
{
    // Only the first condition names the responder, however many there are.
    return responder.when.conditions.empty() ? "ERROR - NO ACTIVATION EVENT"
                                             : std::string(NameOf(responder.when.conditions[0].eventType));
}

std::string DisplayName(const KrelAnimator::AnimMoveSet& moves)
{
    return OrElse(moves.move, "NO MOVE");
}

std::string DisplayName(const CustomFXConfig& status)
{
    return OrElse(status.effect, "-");
}

std::string DisplayName(const KrelAnimator::MaterialConfig& material)
{
    return material.material ? material.material.Get()->name : "Null Material";
}

std::string_view OperatorString(Comparison comparison)
{
    switch (comparison) {
    case Comparison::LESS:
        return "<";
    case Comparison::GREATER:
        return ">";
    case Comparison::AT_MOST:
        return "<=";
    case Comparison::AT_LEAST:
        return ">=";
    // Covers EQUAL and also any value outside the enumeration.
    default:
        return "=";
    }
}

std::string_view ArgType(AIEventTypes event)
{
    return event == AIEventTypes::HEALTH_PERCENT  ? "Health %"
           : event == AIEventTypes::SPAWN_SPECIAL ? "Special"
                                                  : "Arg";
}

std::string ToString(const AnimEventConditionSet::Condition& condition)
{
    // A condition without a comparison is shown as a test for equality: with the value 3, its text
    // ends in "= 3".
    return fmt::format("{}: {} {}", NameOf(condition.eventType),
                       OperatorString(condition.comparison.value_or(Comparison::EQUAL)), condition.value);
}

std::string ToString(const ScaleUnitConfig& config)
{
    return fmt::format("ScaleUnitConfig\nVector: {},{},{}\nEnter: {}\nExit: {}\nDuration: {}", config.scale.x,
                       config.scale.y, config.scale.z, config.enterSeconds, config.exitSeconds, config.durationMs);
}

glm::vec4 GetColor(RuleStyle style)
{
    // Indexed by the number of the style, so the entries must stay in the order of RuleStyle. A
    // new style needs its colour at the same position.
    static constexpr glm::vec4 COLORS[] = {
        {0.3, 0, 0.3, 0.4},  // DEBUG
        {0.3, 0, 0, 0.4},    // ACTIVATION_TRIGGERS
        {0.3, 0.15, 0, 0.4}, // ANIMATION
        {0.15, 0.3, 0, 0.4}, // EC
        {0, 0.3, 0.15, 0.4}, // AUDIO
        {0, 0.3, 0, 0.4},    // DEACTIVATION_TRIGGERS
        {0.3, 0, 0, 0.4},    // TOP_LEVEL
        {0.3, 0.15, 0, 0.4}, // INTRO
        {0, 0, 0.3, 0.4},    // MOVE
        {0, 0.3, 0.3, 0.4},  // SPAWN_PROP
        {1, 1, 1, 0},        // MATERIAL
        {0.15, 0.3, 0, 0.4}, // MISC
        {0.3, 0.15, 0, 0.4}, // SCALE
    };
    const auto index = static_cast<size_t>(style);
    // Entries 0 to 12 exist. A number beyond them, or a negative one, which becomes huge as
    // size_t, gives fully transparent white, the same as MATERIAL.
    return index < std::size(COLORS) ? COLORS[index] : glm::vec4(1, 1, 1, 0);
}

} // namespace Krel
