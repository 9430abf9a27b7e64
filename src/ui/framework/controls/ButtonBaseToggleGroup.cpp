/*
 * Keeps one index as the selection and shows it through the states of the buttons. Init subscribes
 * to the click of each button, which leads to ClickButton. That first tries SelectButton, where
 * the delegate may refuse, and then reports the click to the delegate.
 */
#include "ui/framework/controls/ButtonBaseToggleGroup.h"

#include "engine/scene/ComponentClass.h"

namespace Tzor::Trevane::UI {

static const Engine::ComponentClasses<ButtonBaseToggleGroup> toggleGroupClasses;

void ButtonBaseToggleGroup::Init(ButtonList list, IButtonBaseToggleGroupDelegate* newDelegate, int defaultSelected)
{
    // Must run before the list is replaced. Otherwise a button that is in both lists would be
    // subscribed twice, and one click would be reported twice.
    for (int index = 0; index < ButtonCount(); ++index)
        if (ButtonBaseController* button = ButtonAt(index))
            button->onClick.RemoveAllOf(this);

    buttons = std::move(list);
    delegate = newDelegate;
    for (int index = 0; index < ButtonCount(); ++index)
        if (ButtonBaseController* button = ButtonAt(index))
            button->onClick.Add({this, [this, index] { ClickButton(index); }});
    ClickButton(defaultSelected);
}

void ButtonBaseToggleGroup::Init(IButtonBaseToggleGroupDelegate* newDelegate, int defaultSelected)
{
    Init(authoredButtons, newDelegate, defaultSelected);
}

void ButtonBaseToggleGroup::OnStart()
{
    // Leaves the group alone if code has already called Init with buttons.
    if (setupOnStart && buttons.empty())
        Init(nullptr);
}

ButtonBaseController* ButtonBaseToggleGroup::ButtonAt(int index) const
{
    return index >= 0 && index < ButtonCount() ? buttons[index].Get() : nullptr;
}

void ButtonBaseToggleGroup::ClickButton(int index)
{
    SelectButton(index);
    if (ButtonBaseController* button = ButtonAt(index); button && delegate)
        delegate.Get()->OnButtonSelected(index, *button);
}

void ButtonBaseToggleGroup::SelectButton(int index)
{
    ButtonBaseController* button = ButtonAt(index);
    if (!button)
        return;
    // The delegate isn't asked about the index that is already selected, such as the default 0 at
    // the first Init.
    if (index != selected) {
        if (delegate && !delegate.Get()->ValidateSelection(index, *button))
            return;
        // With 0 selected and 2 requested, this stores 2 and makes button 0 ACTIVE.
        if (ButtonBaseController* previous = ButtonAt(std::exchange(selected, index)))
            previous->SetState(ButtonState::ACTIVE);
    }
    // Also needed for an unchanged index, since a button that was hidden has gone back to NONE.
    button->SetState(ButtonState::SELECTED);
}

void ButtonBaseToggleGroup::ResetStates()
{
    for (int index = 0; index < ButtonCount(); ++index)
        if (ButtonBaseController* button = ButtonAt(index))
            button->SetState(index == selected ? ButtonState::SELECTED : ButtonState::ACTIVE);
}

} // namespace Tzor::Trevane::UI
