#pragma once
// For an editor of units' animation rules: a name and a colour for each section, and conditions as text.

#include "arena/animation/KrelAnimator.h"

namespace Krel {

std::string DisplayName(const AIEventResponder& responder); // the name of the first event that starts the rule
std::string DisplayName(const KrelAnimator::AnimMoveSet& moves);
std::string DisplayName(const CustomFXConfig& status);
std::string DisplayName(const KrelAnimator::MaterialConfig& material);

std::string_view OperatorString(Comparison comparison);
std::string_view ArgType(Tzor::Simulation::AIEventTypes event); // a label for the number that the event carries
std::string ToString(const AnimEventConditionSet::Condition& condition);
std::string ToString(const ScaleUnitConfig& config);

enum class RuleStyle
{
    DEBUG,
    ACTIVATION_TRIGGERS,
    ANIMATION,
    EC,
    AUDIO,
    DEACTIVATION_TRIGGERS,
    TOP_LEVEL,
    INTRO,
    MOVE,
    SPAWN_PROP,
    MATERIAL,
    MISC,
    SCALE,
};
glm::vec4 GetColor(RuleStyle style);

} // namespace Krel
