#pragma once
// For templates whose sizes follow from other sizes in a way that layout groups can't express; no template of this game
// uses these two components.

#include "canvas/layout/LayoutElement.h"

namespace Tzor::Trevane::UI {

// Makes the parent's layout group give this object the ratio of its AspectFitter. The object's children are hidden
// during the first frame, until they have their sizes.
class LayoutElementFitter : public Engine::LayoutElement
{
private:
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;
    Engine::Routine RevealLater();
    void Reveal();

    bool hidesChildren = false;
};

// Takes the width or height of another rectangle, at its start and whenever CopyRect is called.
class CopyRectComponent : public Engine::Component
{
public:
    Engine::Handle<Engine::RectTransform> referenceRect;
    bool copyWidth = false;
    bool copyHeight = false;

    // Copies at the end of the frame, when the layout has settled. Until then the object is invisible.
    void CopyRect();

    template <class F> static void Fields(F& f)
    {
        f("referenceRect", &CopyRectComponent::referenceRect);
        f("copyWidth", &CopyRectComponent::copyWidth);
        f("copyHeight", &CopyRectComponent::copyHeight);
    }

private:
    void OnEnable() override;
    Engine::Routine CopyLater();

    bool isDue = true;
};

} // namespace Tzor::Trevane::UI
