/*
 * Small null-tolerant operations on screen objects, so that callers can pass optional parts of a
 * template without checking them first.
 */
#include "ui/framework/layout/UIUtility.h"

namespace Tzor::Trevane::UI {

void UIUtility::ExpandToParent(Engine::SceneObject* parent, Engine::RectTransform* child)
{
    if (!parent || !child)
        return;
    // The parent has to be set first, since FillParent fits the child to the parent it has then.
    child->Object().SetParent(parent, Engine::Placement::LOCAL);
    child->FillParent();
}

void UIUtility::ClearChildren(Engine::SceneObject* parent)
{
    if (parent)
        parent->DestroyChildren();
}

void ExtensionMethods::SafeSetActive(Engine::SceneObject* object, bool active)
{
    if (object)
        object->SetActive(active);
}

void ExtensionMethods::SafeSetActive(const Engine::Component* component, bool active)
{
    if (component)
        component->Object().SetActive(active);
}

} // namespace Tzor::Trevane::UI
