#pragma once
// Gives the label on its object another outline, shadow or colour for each state of the label's button or price.

#include "canvas/text/Label.h"
#include "ui/framework/controls/ButtonState.h"

class MaterialPresetAnimation : public Engine::Component
{
public:
    enum class MaterialStyles
    {
        IDLE,
        DISABLED,
        INVALID, // a price that the player can't pay
    };

    static MaterialStyles StateToStyle(Tzor::Trevane::UI::ButtonState state);

    // A style without a preset leaves the label as it is.
    void SetTextMaterial(MaterialStyles style);

    template <class F> static void Fields(F& f)
    {
        f("presets", &MaterialPresetAnimation::presets);
        f("presetOfStyle", &MaterialPresetAnimation::presetOfStyle);
    }

private:
    std::vector<Engine::TextEffect> presets;
    std::vector<int> presetOfStyle{0, 1, 2};
};
