#pragma once
// Helpers for the objects of a screen. All of them do nothing if they are given null.

#include "canvas/RectTransform.h"

namespace Tzor::Trevane::UI {

struct UIUtility
{
    static void ExpandToParent(Engine::SceneObject* parent, Engine::RectTransform* child); // also reparents the child
    static void ClearChildren(Engine::SceneObject* parent);                                // destroys them at once
};

namespace ExtensionMethods {

void SafeSetActive(Engine::SceneObject* object, bool active);
void SafeSetActive(const Engine::Component* component, bool active); // switches the object of the component on or off

template <class T> void SafeSetActive(const Engine::Handle<T>& handle, bool active)
{
    SafeSetActive(handle.Get(), active);
}

} // namespace ExtensionMethods

} // namespace Tzor::Trevane::UI

// Nearly every screen calls SafeSetActive, so it needs no qualification.
using Tzor::Trevane::UI::ExtensionMethods::SafeSetActive;
