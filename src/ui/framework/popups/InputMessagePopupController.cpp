/*
 * Hands the entered text to the callback given to Init, then closes the popup.
 */
#include "ui/framework/popups/InputMessagePopupController.h"

#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<InputMessagePopupController> inputPopupClasses;

void InputMessagePopupController::Init(OnConfirm confirmed, std::string_view defaultText)
{
    onConfirm = std::move(confirmed);
    if (TextInputController* input = message.Get())
        input->SetCurrentText(defaultText);
}

void InputMessagePopupController::OnClickConfirm()
{
    if (IsClosing())
        return;
    // The callback is taken out before it is called, so a second click finds none. Without an
    // input field it receives an empty string.
    if (const OnConfirm confirmed = std::exchange(onConfirm, nullptr))
        confirmed(message ? message.Get()->GetCurrentText() : std::string());
    Close();
}
