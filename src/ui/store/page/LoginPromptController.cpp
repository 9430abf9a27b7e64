/*
 * Decides when the sign-in prompt is wanted and runs an attempt to sign in. Init stores what to do
 * on each of the two answers. A tap on sign-in starts an attempt at the phone's authentication
 * manager, whose answer updates the button and then informs the page, which can fetch its offers
 * again.
 */
#include "ui/store/page/LoginPromptController.h"

#include "engine/Port.h"
#include "engine/ports/GamePlatform.h"
#include "engine/scene/ComponentClass.h"
#include "net/telemetry/TelemetryManager.h"
#include "phone/AuthenticationManager.h"
#include "store/billing/InAppPurchaseManager.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

namespace {

const Engine::ComponentClasses<LoginPromptController> loginPromptClasses;

void ReportSignInStep(const std::string& detail)
{
    using Tzor::Client::TelemetryManager;
    TelemetryManager::Instance().ReportDebugEvent(TelemetryManager::TELEMETRY_DEBUG_GPG, "LoginPromptController",
                                                  "OnSignIn_Android", detail);
}

} // namespace

bool LoginPromptController::ShouldShow()
{
    // Both must hold: a player who is signed in, or who can already buy for real money, isn't
    // asked.
    return !Engine::Port<Engine::GamePlatform>::Get().IsSignedIn() && !InAppPurchaseManager::InAppPurchaseAvailable();
}

void LoginPromptController::Init(Callback ignore, Callback login)
{
    onIgnore = std::move(ignore);
    onLogin = std::move(login);
    Refresh();
}

void LoginPromptController::Refresh()
{
    SafeSetActive(signInButton, !Engine::Port<Engine::GamePlatform>::Get().IsSignedIn());
}

void LoginPromptController::OnIgnore()
{
    if (onIgnore)
        onIgnore();
}

void LoginPromptController::OnSignIn_Android()
{
    AuthenticationManager* platform = AuthenticationManager::Existing();
    // A further tap while an attempt runs is ignored, so attempts don't overlap.
    if (!platform || platform->AuthState() == AuthenticationManager::AuthenticationState::AUTHENTICATING)
        return;
    ReportSignInStep("Stating Authenticate");
    platform->Authenticate(
        [self = Engine::Handle(this)](bool signedIn) {
            ReportSignInStep(fmt::format("Authenticate with result {}", signedIn ? "True" : "False"));
            // The answer can arrive after the prompt is gone. The report above needs no prompt, so
            // it is sent first.
            if (!self)
                return;
            self.Get()->Refresh();
            if (self.Get()->onLogin)
                self.Get()->onLogin();
        },
        true);
}

} // namespace Krel::UI
