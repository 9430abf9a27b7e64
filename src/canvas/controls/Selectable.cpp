#include "canvas/controls/Selectable.h"

#include "canvas/CanvasGroup.h"
#include "canvas/controls/Button.h"
#include "canvas/controls/Toggle.h"
#include "engine/scene/ComponentClass.h"

namespace Engine {

static const ComponentClasses<Button, Toggle> selectableClasses;

bool Selectable::IsInteractable() const
{
    return interactable && CanvasGroup::AllowsInteraction(Object());
}

void Selectable::SetInteractable(bool value)
{
    if (std::exchange(interactable, value) != value)
        ShowState();
}

void Selectable::OnPointerDown(PointerEvent&)
{
    down = IsInteractable();
    inside = true;
    ShowState();
}

void Selectable::OnPointerUp(PointerEvent&)
{
    down = false;
    ShowState();
}

void Selectable::OnPointerEnter(PointerEvent&)
{
    inside = true;
    ShowState();
}

void Selectable::OnPointerExit(PointerEvent&)
{
    inside = false;
    ShowState();
}

void Selectable::ShowState()
{
    constexpr Color PRESSED_TINT{0.78f, 0.78f, 0.78f, 1};
    Graphic* graphic = target.Get();
    if (!graphic)
        return;
    graphic->SetGrey(interactable ? 0 : 1);
    if (IsPressed() && !restingColor) {
        restingColor = graphic->GetColor();
        graphic->SetColor(*restingColor * PRESSED_TINT);
    } else if (!IsPressed() && restingColor) {
        graphic->SetColor(*std::exchange(restingColor, std::nullopt));
    }
}

void Selectable::OnEnable()
{
    ShowState();
}

void Selectable::OnDisable()
{
    down = inside = false;
    Selectable::ShowState();
}

void Button::OnPointerClick(PointerEvent&)
{
    if (IsInteractable())
        onClick.Call();
}

void Toggle::SetOn(bool value)
{
    if (value == isOn)
        return;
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
