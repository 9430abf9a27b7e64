#include "ui/hub/prompts/AllowNotificationsPopupController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/common/hud/GlobalTopBarController.h"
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
    if (LocalPlayer::User().pushRewarded)
        OnClose();
}

void AllowNotificationsPopupController::OnClickEnable()
{
    const auto onFailure = [](const auto&) {
        Alert::Show({.title = Localize("ID_PUSH_PROMPT_FAILED_TITLE"),
                     .message = Localize("ID_PUSH_PROMPT_FAILED"),
                     .uiLayer = UILayer::POPUP});
    };
    GlobalTopBarController::LockUpdates(true);
    Tzor::Client::ClientManager::Instance().Push().RegisterPush(
        [answer = registering.Expect([this] { OnRegistered(); }, onFailure)](const Tzor::Client::Error& error) {
            GlobalTopBarController::LockUpdates(false); // also if the popup has gone
            answer(error);
        });
}

void AllowNotificationsPopupController::OnRegistered()
{
    const glm::vec3 origin = rewardText.Get()->Object().WorldPosition();
    GlobalCalloutsController::ShowCallout(
        fmt::format("+{}", rewardAmount), origin, GlobalCalloutsController::HUD_TEXT, [origin] {
            GlobalTopBarController::PlayFlyFX(origin, FXStatType::HARD_CURRENCY,
                                              [] { GlobalTopBarController::AnimateBarValues(); });
        });
    OnClose();
}

void AllowNotificationsPopupController::OnClose()
{
    if (IsClosing())
        return;
    Close();
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage("ALLOW_NOTIFICATIONS_POPUP_CLOSED");
}

} // namespace Krel::UI
