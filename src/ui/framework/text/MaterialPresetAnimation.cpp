/*
 * Turns a button state into a style and a style into a text effect, by way of an index table that
 * can be set in the template.
 */
#include "ui/framework/text/MaterialPresetAnimation.h"

#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<MaterialPresetAnimation> presetClasses;

MaterialPresetAnimation::MaterialStyles MaterialPresetAnimation::StateToStyle(Tzor::Trevane::UI::ButtonState state)
{
    return state == Tzor::Trevane::UI::ButtonState::DISABLED ? MaterialStyles::DISABLED : MaterialStyles::IDLE;
}

void MaterialPresetAnimation::SetTextMaterial(MaterialStyles style)
{
    auto* label = Object().Get<Engine::Label>();
    const auto index = static_cast<size_t>(style);
    // A negative entry becomes a huge size_t and fails the test too. With the default table and
    // two presets, INVALID gives 2, which is not below 2, so the label stays unchanged.
    if (label && index < presetOfStyle.size() && static_cast<size_t>(presetOfStyle[index]) < presets.size())
        label->SetEffect(presets[presetOfStyle[index]]);
}
