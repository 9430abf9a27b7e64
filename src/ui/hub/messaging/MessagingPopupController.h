#pragma once
// The window around the news and the player's inbox, which it fetches whenever it is shown. It also stores when
// the game last checked for fresh news; the functions call this the last login.

#include "canvas/text/Label.h"
#include "model/store/News.h"
#include "ui/common/hub/HubWidgets.h"
#include "ui/common/hud/GlobalTopBarController.h"
#include "ui/framework/controls/ButtonBaseToggleGroup.h"
#include "ui/framework/tabs/TabView.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class MessagingPopupController : public WindowController,
                                 public Tzor::Trevane::UI::ITabViewDelegate,
                                 public Tzor::Trevane::UI::ITabViewListener,
                                 public Tzor::Trevane::UI::IButtonBaseToggleGroupDelegate
{
public:
    enum class Tabs
    {
        NEWS,
        INBOX,
    };

    static constexpr char PATH[] = "Krel/5.0_Messaging/5.0_MOTD_v2";

    // Opens the popup, which begins with the news, and calls back when it closes.
    static void AutoOpenLatestNewsPost(Callback onClose);
    static const Tzor::Client::Model::NewsData* GetMostRecentNews(); // null if there is none; don't keep the pointer

    // Whether there is news since the last call for this player on this device.
    static bool CheckNewsAfterLastLogin();
    static double GetLastLoginDate(); // when CheckNewsAfterLastLogin was last called, in seconds since 1970, or 0
    static void StoreLastLogin(double seconds);

    void Init(Callback onClose) { onClosePopup = std::move(onClose); }
    void OpenOnLatestNewsView(); // shows the newest post in full

    using WindowController::Close;
    void Close() override;

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("topBar", &MessagingPopupController::topBar);
        f("title", &MessagingPopupController::title);
        f("pages", &MessagingPopupController::tabView);
        f("tabs", &MessagingPopupController::tabButtons);
    }

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnWindowIntroComplete() override;

    Tzor::Trevane::UI::TabList GetTabs() override { return pages; }
    void OnTabsSetup() override;
    void OnTabChange(int, int currentTab) override { SetHeaderText(currentTab); }
    void OnButtonSelected(int index, Tzor::Trevane::UI::ButtonBaseController&) override;
    void OnReadViewOpen(bool open);
    void SetHeaderText(int tab);
    Engine::SceneObject* AddPage(std::string_view path);

    // The template sets all of these, so none of them is null.
    Engine::Handle<PopupTopBarContainer> topBar;
    Engine::Handle<Engine::Label> title;
    Engine::Handle<Tzor::Trevane::UI::TabView> tabView;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseToggleGroup> tabButtons;

    Tzor::Trevane::UI::TabList pages;
    Engine::Handle<INewsFeed> newsFeed;
    Callback onClosePopup;
    ServerRequest loading{this, LoadingViewType::UI};
};

} // namespace Krel::UI
