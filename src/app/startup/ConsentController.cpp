/*
 * Asks for consent in one shared popup and calls back once the player has ticked the toggle and
 * clicked. Ask opens or reuses the popup and SetUp gives it the callback, while OnSelected keeps
 * the button in step with the toggle.
 */
#include "app/startup/ConsentController.h"

#include "engine/Port.h"
#include "engine/ports/Shell.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/common/hub/DeepLinksManager.h"
#include "ui/framework/popups/Alert.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Tzor::Trevane::UI {

namespace {

const Engine::ComponentClasses<ConsentController> consentClass;

} // namespace

void ConsentController::Ask(Callback accepted)
{
    // The popup is still open if an earlier login has asked for consent and was then replaced by this one.
    static Engine::Handle<ConsentController> popup;
    if (!popup || popup.Get()->IsClosing())
        popup = Krel::UI::WindowsManager::Open<ConsentController>(PREFAB, Krel::UI::UILayer::CRITICAL);
    // A reused popup gets the new callback in place of the old one, so only the latest caller is
    // answered.
    if (popup)
        return popup.Get()->SetUp(std::move(accepted));

    Alert::Config failure{.title = Localize("ID_BOOT_DAMAGED_TITLE"),
                          .message = Localize("ID_BOOT_DAMAGED"),
                          .windowActions = {[accepted] { Ask(accepted); }},
                          .buttonInfo = {Localize("ID_BOOT_RETRY")},
                          .isFailure = true,
                          .showClose = false};
    // If even the alert can't be shown, the system's own dialog tells the player, without a retry.
    if (!Alert::Show(failure))
        Engine::Port<Engine::Shell>::Get().ShowAlert(failure.title, failure.message, Localize("ID_BUTTON_OKAY"));
}

void ConsentController::SetUp(Callback accepted)
{
    callback = std::move(accepted);
    // The toggle may still be on in a reused popup, so the button's state is worked out afresh.
    OnSelected();
}

void ConsentController::OnSelected()
{
    consentButton.Get()->SetState(consentToggle.Get()->IsOn() ? ButtonState::ACTIVE : ButtonState::DISABLED);
}

void ConsentController::OnClick()
{
    if (!consentToggle.Get()->IsOn() || !callback)
        return;
    // The callback is emptied before it runs, so another click while the popup closes does
    // nothing.
    std::exchange(callback, {})();
    Close();
}

void ConsentController::OpenPrivatePolicy()
{
    Krel::DeepLinksManager::OpenOutside(PRIVACY_POLICY);
}

} // namespace Tzor::Trevane::UI
