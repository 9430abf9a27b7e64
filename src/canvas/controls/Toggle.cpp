/*
 * Flips its state on a click and shows one of two optional objects for it, raising the event only
 * on a real change.
 */
#include "canvas/controls/Toggle.h"

#include "engine/scene/ComponentClass.h"

namespace Engine {

static const ComponentClasses<Toggle> toggleClass;

void Toggle::SetOn(bool value)
{
    if (value == isOn)
        return;
    // The objects are switched before the event, so listeners find the new state already shown.
    SetOnSilently(value);
    onValueChanged.Call(value);
}

void Toggle::SetOnSilently(bool value)
{
    isOn = value;
    ShowState();
}

void Toggle::OnPointerClick(PointerEvent&)
{
    if (IsInteractable())
        SetOn(!isOn);
}

void Toggle::ShowState()
{
    Selectable::ShowState();
    if (SceneObject* object = whenOn.Get())
        object->SetActive(isOn);
    if (SceneObject* object = whenOff.Get())
        object->SetActive(!isOn);
}

} // namespace Engine
