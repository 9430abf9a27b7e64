// What the hub shows by itself when the menu has faded in: after the login, and on the way back from a battle.

#include "engine/time/Awaited.h"
#include "modes/MenuMode.h"
#include "net/client/ClientManager.h"
#include "net/services/GiftService.h"
#include "tutorial/FtueManager.h"
#include "ui/common/hub/DailyLogin.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/windows/LoadingLayerController.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/guild/chat/ChatManager.h"
#include "ui/hub/battle/PreBattleScreenController.h"
#include "ui/hub/frame/MainHubController.h"
#include "ui/hub/messaging/MessagingPopupController.h"
#include "ui/hub/rating/RateMyAppUtil.h"

#include <algorithm>

namespace Krel::UI {

using Tzor::FTE::FtueManager;

namespace {

// The path is taken by value, so it lives in the coroutine's frame however late the routine runs.
Engine::Routine ShowUntilClosed(std::string path)
{
    const Engine::Handle window = OpenPopup(path);
    // The handle becomes empty when the window closes. If no window opened, it is empty from the
    // start and the wait ends at once.
    co_await Engine::Wait::IfNot([&] { return !window; });
}

Engine::Routine ShowSeasonRewards()
{
    auto gifts =
        Tzor::Client::ClientManager::Instance().Get<Tzor::Client::GiftService>().GetSortedPlayerSeasonRewards();
    // The popups appear one at a time, in the reverse of the service's order. An empty list shows
    // nothing.
    std::ranges::reverse(gifts);
    for (const auto& gift : gifts) {
        const Engine::Handle popup = OpenPopup<ISeasonResultsPopup>();
        const Engine::Awaited<> shown;
        // Without a popup nobody sets `shown`, and the wait ends through its second condition.
        if (popup)
            popup.Get()->Init(gift, shown);

        // The popup calls back after the opening of its chest and the flight of its items. If other code closes the
        // popup, it never calls back, so the wait also ends when no popup and no loading view is left.
        co_await Engine::Until([&] {
            const LoadingLayerController* loading = WindowsManager::Instance()->LoadingLayer();
            return shown.IsThere() ||
                   (WindowsManager::GetWindowCountForLayer(UILayer::POPUP) == 0 && !(loading && loading->HasAnyView()));
        });
    }
}

} // namespace

void MainHubController::OnFadeInComplete()
{
    // Until this is set, OnTabChange leaves the rankings' intro alone, so a hub that opens on that
    // page does not play it ahead of ReturnToHubIntroFlow. IsIntroOver needs the flag too, since
    // `intro` is not running before its start either.
    hasIntroBegun = true;
    if (config->AskForRating)
        ::UI::RateMyAppUtil::Flag();
    intro = StartRoutine(MenuMode::LoginFlow() ? LoginIntroFlow() : ReturnToHubIntroFlow());
}

// Ends when the battle page calls back, or at once if there is no such page.
Engine::Routine MainHubController::PlayBattleRewards()
{
    if (PreBattleScreenController* battle = GetBattleScreen()) {
        const Engine::Awaited<> presented;
        battle->PlayBattleRewards(presented);
        co_await presented;
    }
}

// Each step is awaited before the next begins, so the popups do not overlap. In the tutorial the
// whole flow is skipped.
Engine::Routine MainHubController::LoginIntroFlow()
{
    if (FtueManager::InTutorial())
        co_return;
    co_await ShowSeasonRewards();

    DailyLogin::UpdateDailyLoginNotifications();
    if (DailyLogin::HasClaimableReward())
        co_await ShowUntilClosed(DailyLogin::PATH);
    if (MessagingPopupController::CheckNewsAfterLastLogin())
        co_await ShowUntilClosed(MessagingPopupController::PATH);
    // Asked only now, because the player may have reached another page while the popups were open.
    if (GetCurrentTabType() == HubScreens::BATTLE)
        co_await PlayBattleRewards();

    ChatManager::Instance().CheckForDonationsWhileAway({});
}

Engine::Routine MainHubController::ReturnToHubIntroFlow()
{
    // Lets popups that are already open close before the hub adds its own.
    co_await Engine::Wait::IfNot([] { return WindowsManager::GetWindowCountForLayer(UILayer::POPUP) == 0; });
    // Unlike after the login, the tutorial skips only this part; battle rewards are still
    // presented.
    if (!FtueManager::InTutorial()) {
        DailyLogin::UpdateDailyLoginNotifications();
        co_await ShowSeasonRewards();
    }

    if (GetCurrentTabType() == HubScreens::BATTLE) {
        co_await PlayBattleRewards();
        // The request for a rating waits for the donation check to call back, so the two do not
        // compete for the screen.
        const Engine::Awaited<> checked;
        ChatManager::Instance().CheckForDonationsWhileAway(checked);
        co_await checked;
        ::UI::RateMyAppUtil::Trigger();
    } else if (GetCurrentTabType() == HubScreens::RANKINGS) {
        if (auto* rankings = GetHubTabController<IRankingsPage>(HubScreens::RANKINGS)) {
            const Engine::Awaited<> played;
            rankings->PlayIntro(played);
            co_await played;
        }
        // Same order as on the battle page, but the rating is passed on as the callback, so the
        // quest's update below does not wait for it.
        ChatManager::Instance().CheckForDonationsWhileAway(::UI::RateMyAppUtil::Trigger);
        if (PreBattleScreenController* battle = GetBattleScreen())
            battle->UpdateQuest();
    } else {
        ChatManager::Instance().CheckForDonationsWhileAway({});
    }
}

} // namespace Krel::UI
