#pragma once
// Fades, greys or locks its object and all below it. A graphic gets the effects of all groups above it. A branch that
// is faded out costs nothing to draw, but still takes hits.

#include "engine/scene/Component.h"

namespace Engine {

class CanvasGroup final : public Component
{
public:
    bool blocksHits = true;   // false lets the pointer through to what lies behind
    bool interactable = true; // false disables the controls below, which still block the pointer

    // Returns the object's group. Adds one if there is none.
    static CanvasGroup& Of(SceneObject& object);

    float Alpha() const { return alpha; }
    void SetAlpha(float value); // kept within 0 and 1
    float Grey() const { return grey; }
    void SetGrey(float value); // 1 takes all colour away

    // Whether the groups on and above the object let the player use it.
    static bool AllowsInteraction(const SceneObject& object);

    template <class F> static void Fields(F& f)
    {
        f("alpha", &CanvasGroup::alpha);
        f("grey", &CanvasGroup::grey);
        f("blocksHits", &CanvasGroup::blocksHits);
        f("interactable", &CanvasGroup::interactable);
    }

private:
    void OnEnable() override;
    void OnDisable() override;

    float alpha = 1;
    float grey = 0;
};

} // namespace Engine
