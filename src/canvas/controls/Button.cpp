#include "canvas/controls/Button.h"

#include "engine/scene/ComponentClass.h"

namespace Engine {

static const ComponentClasses<Button> buttonClass;

void Button::OnPointerClick(PointerEvent&)
{
    if (IsInteractable())
        onClick.Call();
}

} // namespace Engine
