/*
 * Keeps two flags, set by the pointer events, that together make the pressed state, and calls the
 * virtual ShowState after each event, so that subclasses can redraw too.
 */
#include "canvas/controls/Selectable.h"

#include "canvas/CanvasGroup.h"

namespace Engine {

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
    // Decided once at the press: a control that is switched on while the finger already rests on
    // it doesn't become pressed.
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
    // The saved colour also marks that the tint is applied, so repeated calls during a press don't
    // darken the graphic again.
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
    // Called by its qualified name, so a subclass's override doesn't run here.
    Selectable::ShowState();
}

} // namespace Engine
