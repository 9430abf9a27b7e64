/*
 * Keeps no flag of its own: whether the mark object is active is the checked state. Without a mark
 * it reads as unchecked.
 */
#include "ui/framework/controls/CheckboxWidgetController.h"

#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<CheckboxWidgetController> checkboxClasses;

bool CheckboxWidgetController::Checked() const
{
    return mark && mark.Get()->IsActive();
}

void CheckboxWidgetController::SetCheck(bool checked)
{
    if (Engine::SceneObject* tick = mark.Get())
        tick->SetActive(checked);
}
