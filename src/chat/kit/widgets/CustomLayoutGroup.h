#pragma once
// A column whose children may choose to be at the left, in the middle or at the right.

#include "canvas/layout/LayoutGroup.h"

namespace Quib::UI {

class CustomLayoutGroup : public Engine::LayoutGroup
{
public:
    float Spacing() const { return spacing; }
    void SetSpacing(float value) { Change(spacing, value); }
    void SetChildForceExpandWidth(bool value) { Change(childForceExpandWidth, value); }
    void SetChildForceExpandHeight(bool value) { Change(childForceExpandHeight, value); }

    Engine::LayoutSize MeasureContent(Engine::Axis axis) override;

    template <class F> static void Fields(F& f)
    {
        LayoutGroup::Fields(f);
        f("spacing", &CustomLayoutGroup::spacing);
        f("childForceExpandWidth", &CustomLayoutGroup::childForceExpandWidth);
        f("childForceExpandHeight", &CustomLayoutGroup::childForceExpandHeight);
    }

private:
    void Arrange(Engine::Axis axis) override;
    void ArrangeAcross();
    void ArrangeDown();

    float spacing = 0;
    bool childForceExpandWidth = true;  // whether children that choose no side are as wide as the column
    bool childForceExpandHeight = true; // whether the children share the height that is left over
};

// Chooses the side at which its object stands in a CustomLayoutGroup. Only the horizontal part of the anchor counts.
class CustomLayoutGroupElement : public Engine::Component
{
public:
    Engine::Alignment Anchor() const { return anchor; }
    void SetAnchor(Engine::Alignment value);

    template <class F> static void Fields(F& f) { f("anchor", &CustomLayoutGroupElement::anchor); }

private:
    Engine::Alignment anchor = Engine::Alignment::BOTTOM;
};

} // namespace Quib::UI
