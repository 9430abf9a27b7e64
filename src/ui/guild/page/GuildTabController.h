#pragma once
// The hub's page of guilds. It fetches the player's guild into CurrentGuild, at most once a minute unless their
// membership has changed or a week has ended, and shows either that guild or the ways to join or found one. It also
// presents the levels and the experience that the guild has gained while the player was elsewhere. It does nothing
// while the page is locked.

#include "ui/framework/lists/ListStatus.h"
#include "ui/framework/tabs/TabView.h"
#include "ui/framework/windows/RefreshGate.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/guild/GuildHelpers.h"

namespace Krel::UI {

class GuildTabController : public Tzor::Trevane::UI::TabViewCell
{
public:
    // For a player whom the guild has removed, promoted or demoted: shows an alert, and loads their statistics and
    // guild again when they close it. While the alert is open, further calls do nothing.
    static void GetStatsAndReloadGuilds();

    void OnTabWillBecomeActive() override;
    void OnTabDidBecomeActive() override;
    void OnTabWillBecomeInactive() override;

    template <class F> static void Fields(F& f)
    {
        f("view", &GuildTabController::viewContainer);
        f("status", &GuildTabController::status);
        f.Method("GetGuildInfo", &GuildTabController::GetGuildInfo);
    }

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    void GetGuildInfo();
    void TakeGuild(const Guilds::Model::Guild* fetched);
    void SetUpGuildView();
    void FetchQuest();
    Engine::Routine FetchNextWeeks();
    void PresentProgress();

    void OnPlayerGuildChanged();
    void OnStatsUpdated();

    Engine::Handle<Engine::SceneObject> viewContainer;
    Engine::Handle<ListStatus> status;

    Engine::Handle<Engine::SceneObject> guildViewObject;
    Guilds::GuildPtr shownGuild; // null while the player is in none
    std::string fetchedFor;      // the id of the player's guild when the server last replied
    bool isInFront = false;      // whether the hub has come to rest on this page
    bool comesBack = false;      // the player has come back to the page, and no progress has been presented since
    bool isQuestNew = false;     // the player has just joined, so the quest's progress is new to them
    int64_t weekEnd = 0;         // when the guild's quest ends, in seconds since 1970; 0 if it isn't known
    RefreshGate gate;
    ServerRequest guildRequest{this, ServerRequest::NO_VIEW};
    ServerRequest questRequest{this, ServerRequest::NO_VIEW};
};

} // namespace Krel::UI
