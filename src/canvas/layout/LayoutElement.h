#pragma once
// Sets the size that its rectangle asks of the group around it. Values below 0 are unset.

#include "canvas/layout/Layout.h"

namespace Engine {

class LayoutElement : public LayoutComponent
{
public:
    glm::vec2 Min() const { return min; }
    glm::vec2 Preferred() const { return preferred; }
    glm::vec2 Max() const { return max; }
    glm::vec2 Flexible() const { return flexible; }
    bool IsIgnored() const { return ignore; }
    void SetPreferred(Axis axis, float value) { Change(preferred[axis], value); }
    void SetFlexible(Axis axis, float value) { Change(flexible[axis], value); }
    void SetIgnored(bool value) { Change(ignore, value); }

    template <class F> static void Fields(F& f)
    {
        f("min", &LayoutElement::min);
        f("preferred", &LayoutElement::preferred);
        f("max", &LayoutElement::max);
        f("flexible", &LayoutElement::flexible);
        f("ignore", &LayoutElement::ignore);
    }

private:
    void Enter(RectParts& parts, bool enabled) override { parts.element = enabled ? this : nullptr; }

    glm::vec2 min{-1};
    glm::vec2 preferred{-1};
    glm::vec2 max{-1}; // limits the preferred size, as for a speech bubble that grows with its text
    glm::vec2 flexible{-1};
    bool ignore = false; // the group leaves it where its anchors put it, as for a background
};

} // namespace Engine
