/*
 * Stores the fade, grey and lock settings of a branch and reports changes to CanvasChanges. While
 * enabled, a group is entered in its RectTransform's parts, but the check for interaction searches
 * the parents itself.
 */
#include "canvas/CanvasGroup.h"

#include "canvas/RectTransform.h"
#include "canvas/drawing/CanvasChanges.h"
#include "engine/scene/ComponentClass.h"

namespace Engine {

static const ComponentClasses<CanvasGroup> canvasGroupClasses;

CanvasGroup& CanvasGroup::Of(SceneObject& object)
{
    return object.GetOrAdd<CanvasGroup>();
}

void CanvasGroup::SetAlpha(float value)
{
    // Compares the old value with the clamped one: at alpha 1, setting 1.5 changes nothing and
    // isn't reported.
    if (std::exchange(alpha, Clamp01(value)) != Clamp01(value))
        CanvasChanges::Note();
}

void CanvasGroup::SetGrey(float value)
{
    if (std::exchange(grey, value) != value)
        CanvasChanges::Note();
}

// One locked group is enough, however far up; a group further down can't unlock the branch again.
bool CanvasGroup::AllowsInteraction(const SceneObject& object)
{
    for (const SceneObject* above = &object; above; above = above->Parent())
        if (const auto* group = above->GetExact<CanvasGroup>(); group && group->IsEnabled() && !group->interactable)
            return false;
    return true;
}

void CanvasGroup::OnEnable()
{
    RectTransform::Of(Object()).parts.group = this;
    CanvasChanges::Note();
}

void CanvasGroup::OnDisable()
{
    // Another group may have taken the entry since, and must keep it.
    if (RectTransform* rect = RectTransform::On(Object()); rect && rect->parts.group == this)
        rect->parts.group = nullptr;
    CanvasChanges::Note();
}

} // namespace Engine
