/*
 * Shows the reward for allowing push messages, registers the device when the player agrees, and
 * celebrates the reward. OnStart reads the amount that the button and the later callout both show.
 * A successful registration leads to OnRegistered, which closes the popup. A failed one shows an
 * alert and leaves the popup open, so the player can try again.
 */
#include "ui/hub/prompts/AllowNotificationsPopupController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/popups/Alert.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<AllowNotificationsPopupController> allowNotificationsClass;

void AllowNotificationsPopupController::OnStart()
{
    WindowController::OnStart();
    rewardAmount = Tzor::Client::Gamedata::ConstantWrapper().GetPushReward();
    rewardText.Get()->SetText(Localize("ID_BUTTON_ENABLEANDGET", {std::to_string(rewardAmount)}));
}

void AllowNotificationsPopupController::OnWindowIntroComplete()
{
    // A player who already has the reward is sent on through OnClose, so the tutorial still gets
    // its event.
    if (LocalPlayer::User().pushRewarded)
        OnClose();
}

void AllowNotificationsPopupController::OnClickEnable()
{
    const auto onFailure = [](const auto&) {
        Alert::Show({.title = Localize("ID_PUSH_PROMPT_FAILED_TITLE"),
                     .message = Localize("ID_PUSH_PROMPT_FAILED"),
                     .isFailure = true,
                     .uiLayer = UILayer::POPUP});
    };
    const Engine::Handle bar = GlobalHudController::TopBar();
    if (bar)
        bar.Get()->LockUpdates(true);
    Tzor::Client::ClientManager::Instance().Push().RegisterPush(
        [bar, answer = registering.Expect([this] { OnRegistered(); }, onFailure)](const Tzor::Client::Error& error) {
            // This runs on success and on failure, and before the answer is handled, so the bar is
            // unlocked when OnRegistered starts the effects that animate it.
            if (bar)
                bar.Get()->LockUpdates(false); // even if the popup was closed
            answer(error);
        });
}

void AllowNotificationsPopupController::OnRegistered()
{
    // The position is copied now because the popup closes below, while the flying effect starts
    // only when the callout completes. For the same reason the callback captures the bar and not
    // the popup.
    const glm::vec3 origin = rewardText.Get()->Object().WorldPosition();
    const auto fly = [origin, bar = Engine::Handle(GlobalHudController::TopBar())] {
        if (bar)
            bar.Get()->PlayFlyFX(origin, FXStatType::HARD_CURRENCY, [bar] { bar.Get()->AnimateBarValues(); });
    };
    GlobalCalloutsController::ShowCallout("+" + std::to_string(rewardAmount),
                                          {.worldPosition = origin, .onComplete = fly});
    OnClose();
}

void AllowNotificationsPopupController::OnClose()
{
    // OnRegistered and the template can both lead here. The check keeps the event from being sent
    // twice.
    if (IsClosing())
        return;
    Close();
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
        Tzor::Trevane::TutorialTriggers::ALLOW_NOTIFICATIONS_POPUP_CLOSED);
}

} // namespace Krel::UI
