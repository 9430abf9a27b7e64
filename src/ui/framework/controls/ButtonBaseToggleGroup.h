#pragma once
// Lets the player select exactly one of several buttons, as in a row of tabs.

#include "ui/framework/controls/ButtonBaseController.h"

namespace Tzor::Trevane::UI {

// Is told which button is clicked, and may refuse the selection. It must be a component, since the group keeps a Handle
// to it.
class IButtonBaseToggleGroupDelegate
{
public:
    virtual ~IButtonBaseToggleGroupDelegate() = default;

    virtual bool ValidateSelection(int /*index*/, ButtonBaseController& /*button*/) { return true; }

    // Called for every click, also for one that was refused or changed nothing.
    virtual void OnButtonSelected(int index, ButtonBaseController& button) = 0;
};

class ButtonBaseToggleGroup : public Engine::Component
{
public:
    using ButtonList = std::vector<Engine::Handle<ButtonBaseController>>;

    // Both end by clicking the default button. The second uses the buttons that the template lists. The delegate may be
    // null.
    void Init(ButtonList list, IButtonBaseToggleGroupDelegate* newDelegate, int defaultSelected = 0);
    void Init(IButtonBaseToggleGroupDelegate* newDelegate, int defaultSelected = 0);

    void ClickButton(int index);
    void SelectButton(int index); // the delegate may refuse it, but gets no OnButtonSelected
    void ResetStates();           // shows the selection again after the buttons were hidden

    int SelectedButton() const { return selected; }
    int ButtonCount() const { return static_cast<int>(buttons.size()); } // the number of buttons in use
    const ButtonList& Buttons() const { return authoredButtons; }

    template <class F> static void Fields(F& f)
    {
        f("buttons", &ButtonBaseToggleGroup::authoredButtons);
        f("setupOnStart", &ButtonBaseToggleGroup::setupOnStart);
    }

private:
    void OnStart() override;
    ButtonBaseController* ButtonAt(int index) const;

    ButtonList authoredButtons;
    bool setupOnStart = false; // whether the group sets itself up, without a delegate, when it starts
    ButtonList buttons;
    Engine::Handle<IButtonBaseToggleGroupDelegate> delegate;
    int selected = 0;
};

} // namespace Tzor::Trevane::UI
