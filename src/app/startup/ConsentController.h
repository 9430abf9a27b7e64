#pragma once
// The popup in which the player agrees to the privacy policy before they can play. It has no way to decline.

#include "canvas/controls/Toggle.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/windows/WindowController.h"

namespace Tzor::Trevane::UI {

class ConsentController : public Krel::UI::WindowController
{
public:
    static constexpr char PREFAB[] = "Krel/Windows/ConsentPopupDialogue";
    static constexpr char PRIVACY_POLICY[] = "https://www.vortiglade.example/privacy";

    // Asks for consent, and calls back when the player has agreed, which may be never. If the popup can't be opened, an
    // alert offers to try again.
    static void Ask(Callback accepted);

    virtual void SetUp(Callback accepted);
    void OnSelected();
    void OnClick();
    void OpenPrivatePolicy();

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("consentToggle", &ConsentController::consentToggle);
        f("consentButton", &ConsentController::consentButton);
        f.Method("OnSelected", &ConsentController::OnSelected);
        f.Method("OnClick", &ConsentController::OnClick);
        f.Method("OpenPrivatePolicy", &ConsentController::OpenPrivatePolicy);
    }

private:
    Engine::Handle<Engine::Toggle> consentToggle;
    Engine::Handle<ButtonBaseController> consentButton;
    Callback callback;
};

} // namespace Tzor::Trevane::UI
