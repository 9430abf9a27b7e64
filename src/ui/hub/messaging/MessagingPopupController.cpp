/*
 * Builds a tabbed window from page prefabs and passes control between its buttons, tab view and
 * pages. Showing the window requests gifts and news, and a good answer is announced with
 * ON_MESSAGING_UPDATE instead of being handed to the pages. A button press only moves the tab
 * view, and the tab change then sets the title. A page whose read view opens or closes reports it
 * through a callback, which hides or restores the tab buttons. The news check needs no window: it
 * compares the newest post held by GiftService with a time in the device preferences.
 */
#include "ui/hub/messaging/MessagingPopupController.h"

#include "engine/Log.h"
#include "engine/device/Preferences.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/services/GiftService.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/UIPrefabsManager.h"

namespace Krel::UI {

using Tzor::Client::ClientManager;
using Tzor::Client::GiftService;
using Tzor::Client::Model::NewsData;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::TutorialTriggers;

static const Engine::ComponentClasses<MessagingPopupController> messagingPopupClass;

static std::string LastLoginKey()
{
    // The id comes first, so players who share a device keep separate times.
    return LocalPlayer::User().id.value_or("") + "PLAYER_PREFS_USER_LAST_LOGIN_KEY";
}

void MessagingPopupController::AutoOpenLatestNewsPost(Callback onClose)
{
    // If the window can't be opened, the callback runs at once, so a caller that waits for it
    // still goes on.
    if (auto* popup = OpenPopup<MessagingPopupController>())
        popup->Init(std::move(onClose));
    else if (onClose)
        onClose();
}

const NewsData* MessagingPopupController::GetMostRecentNews()
{
    const ClientManager* client = ClientManager::Existing();
    if (!client || client->Get<GiftService>().News().empty())
        return nullptr;
    // The list must not be empty here, since max_element would then return the end, which can't be
    // dereferenced. Among posts with the same highest timestamp, the first wins.
    return &*std::ranges::max_element(client->Get<GiftService>().News(), {}, &NewsData::timestamp);
}

bool MessagingPopupController::CheckNewsAfterLastLogin()
{
    // The old time has to be read before it is overwritten. With 1000 stored, a newest post of
    // 1500 and a server time of 2000, the first call returns true; the next one compares 2000 with
    // 1500 and returns false.
    const double lastLogin = GetLastLoginDate();
    StoreLastLogin(LocalPlayer::ServerTime());
    const NewsData* newest = GetMostRecentNews();
    return newest && lastLogin < static_cast<double>(newest->timestamp);
}

double MessagingPopupController::GetLastLoginDate()
{
    const bool isKnown = !LocalPlayer::User().id.value_or("").empty();
    // atof gives 0 for a text that isn't a number, and max does the same for negative values. A
    // player without an id also gets 0, so a post with a positive timestamp then counts as new.
    return isKnown ? std::max(std::atof(Engine::Preferences::Instance().GetString(LastLoginKey()).c_str()), 0.0) : 0;
}

// The time is stored as a text, since a float would round today's times to two minutes.
void MessagingPopupController::StoreLastLogin(double seconds)
{
    // Without floor, 99.7 would be stored as 100, and a post stamped 100 would no longer count as
    // newer.
    Engine::Preferences::Instance().SetString(LastLoginKey(), fmt::format("{:.0f}", std::floor(seconds)));
}

void MessagingPopupController::OnCreate()
{
    tabView.Get()->SetDelegate(this);
    tabView.Get()->AddListener(this);

    const ReadViewHandler onReadView = [this](bool open) { OnReadViewOpen(open); };
    // The pages are added in the order of Tabs, because SetHeaderText compares the tab's index
    // with that enum: the news is 0, the inbox 1.
    if (const Engine::SceneObject* page = AddPage(NEWS_FEED_WIDGET); page && (newsFeed = page->Get<INewsFeed>()))
        newsFeed.Get()->Init(onReadView);
    if (const Engine::SceneObject* page = AddPage(MAILBOX_WIDGET); page && page->Get<IMailbox>())
        page->Get<IMailbox>()->Init(topBar.Get(), onReadView);
}

Engine::SceneObject* MessagingPopupController::AddPage(std::string_view path)
{
    auto* page = UIPrefabsManager::Load<Tzor::Trevane::UI::TabViewCell>(path, &tabView.Get()->Object());
    // A page that fails to load is still added, as null, so that the inbox keeps index 1 even
    // without a news page.
    pages.push_back(page);
    return page ? &page->Object() : nullptr;
}

void MessagingPopupController::OnEnable()
{
    if (const ClientManager* client = ClientManager::Existing())
        client->Get<GiftService>().GetGiftsAndNews(loading.Expect(
            [](const auto&) {
                GameEventsManager::Instance().BroadcastMessage(Tzor::Trevane::GameEventsConstants::ON_MESSAGING_UPDATE);
            },
            [](const auto&) { Engine::LogError("Error getting gifts and news"); }));
}

void MessagingPopupController::OnWindowIntroComplete()
{
    GameEventsManager::Instance().BroadcastMessage(TutorialTriggers::ON_MESSAGING_POPUP_INTRO_COMPLETE);
}

void MessagingPopupController::OnTabsSetup()
{
    tabButtons.Get()->Init(this, static_cast<int>(Tabs::NEWS));
}

void MessagingPopupController::OnButtonSelected(int index, Tzor::Trevane::UI::ButtonBaseController&)
{
    tabView.Get()->SelectTab(index);
}

void MessagingPopupController::SetHeaderText(int tab)
{
    title.Get()->SetText(Tzor::Trevane::Localize(tab == static_cast<int>(Tabs::NEWS) ? "ID_GLOBAL_NEWS_TITLE"
                                                                                     : "ID_GLOBAL_INBOX_TITLE"));
}

void MessagingPopupController::OnReadViewOpen(bool open)
{
    tabButtons.Get()->Object().SetActive(!open);
    if (open)
        return;
    tabButtons.Get()->ResetStates();
    SetHeaderText(tabView.Get()->CurrentTab());
}

void MessagingPopupController::OpenOnLatestNewsView()
{
    if (const NewsData* newest = GetMostRecentNews(); newest && newsFeed)
        newsFeed.Get()->ShowNewsView(*newest);
}

void MessagingPopupController::Close()
{
    // The member is emptied before the callback runs, so a second Close, even one made by the
    // callback itself, can't run it again.
    if (const Callback closed = std::exchange(onClosePopup, nullptr))
        closed();
    WindowController::Close();
}

} // namespace Krel::UI
