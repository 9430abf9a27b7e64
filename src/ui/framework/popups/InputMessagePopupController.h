#pragma once
// A popup that asks for a line of text, such as the words that go with a request to join a guild.

#include "ui/framework/controls/TextInputController.h"
#include "ui/framework/windows/WindowController.h"

class InputMessagePopupController : public Krel::UI::WindowController
{
public:
    using OnConfirm = std::function<void(const std::string& text)>;

    // Calls back at most once, and not at all if the popup is just closed.
    void Init(OnConfirm confirmed, std::string_view defaultText);
    void OnClickConfirm();

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("message", &InputMessagePopupController::message);
        f.Method("OnClickConfirm", &InputMessagePopupController::OnClickConfirm);
    }

private:
    Engine::Handle<TextInputController> message;
    OnConfirm onConfirm;
};
