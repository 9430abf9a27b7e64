#pragma once
// Asks for the player's nickname, checks it and tells the server. Needs no set-up after it is opened. At the end it
// sends the game event FTE_PVP_USERNAME_CONFIRMED.

#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/controls/TextInputController.h"
#include "ui/framework/widgets/TextValidationController.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class EditAccountNameController : public WindowController
{
public:
    using OnSelected = std::function<void(const std::optional<std::string>& name)>; // no name if it is unchanged

    void Init(OnSelected selected) { onUsernameSelected = std::move(selected); }

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("confirm", &EditAccountNameController::confirmButton);
        f("input", &EditAccountNameController::input);
        f("validator", &EditAccountNameController::validator);
        f.Method("OnConfirmUsername", &EditAccountNameController::OnConfirmUsername);
        f.Method("OnEnter", &EditAccountNameController::OnEnter);
    }

private:
    void OnStart() override;
    void TextValueChanged();
    void OnEnter();
    void OnConfirmUsername();
    void Submit(const std::string& name);
    void Finish(const std::optional<std::string>& name);

    // The template sets all of these, so none of them is null.
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> confirmButton;
    Engine::Handle<TextInputController> input;
    Engine::Handle<TextValidationController> validator;

    OnSelected onUsernameSelected;
    std::string previousUsername;
    ServerRequest renaming{this};
};

} // namespace Krel::UI
