#pragma once
// The popup in which the player agrees to the privacy policy before they can play. It has no way to decline.

#include "canvas/controls/Toggle.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/windows/WindowController.h"

namespace Engine {
class ClipPlayer;
}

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
    void PointAtAgreement(); // called by a tap on the disabled button; shows what the player must agree to first
    void OpenPrivatePolicy();

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("consentToggle", &ConsentController::consentToggle);
        f("consentButton", &ConsentController::consentButton);
        f.Method("OnSelected", &ConsentController::OnSelected);
        f("agreement", &ConsentController::agreement);
        f("missing", &ConsentController::missing);
        f.Method("OnClick", &ConsentController::OnClick);
        f.Method("PointAtAgreement", &ConsentController::PointAtAgreement);
        f.Method("OpenPrivatePolicy", &ConsentController::OpenPrivatePolicy);
    }

private:
    Engine::Handle<Engine::Toggle> consentToggle;
    Engine::Handle<ButtonBaseController> consentButton;
    Engine::Handle<Engine::ClipPlayer> agreement;
    Engine::Handle<Engine::SceneObject> missing; // covers the disabled button and takes its taps
    Callback callback;
};

} // namespace Tzor::Trevane::UI
