/*
 * Copies one renderer's enabled state to others; the automatic variant takes them all from its own
 * object.
 */
#include "fx/components/FXVisibilityTracker.h"

#include "engine/scene/ComponentClass.h"

using namespace Engine;

static const ComponentClasses<FXVisibilityTracker, FXAutoVisibilityTracker> trackerClasses;

void FXVisibilityTracker::OnUpdate()
{
    if (!masterRenderer)
        return;
    const bool shown = masterRenderer.Get()->IsEnabled();
    if (renderer)
        renderer.Get()->SetEnabled(shown);
    for (const auto& child : childRenderers)
        if (child)
            child.Get()->SetEnabled(shown);
}

void FXAutoVisibilityTracker::SetupRenderer(const SceneObject* parent)
{
    if (parent)
        return;
    // Master and renderer are the same here, so only the children follow; with a parent, the
    // handles stay as they were.
    masterRenderer = renderer = Object().Get<Renderer>();
    const auto below = Object().GetAllBelow<Renderer>();
    childRenderers.assign(below.begin(), below.end());
}
