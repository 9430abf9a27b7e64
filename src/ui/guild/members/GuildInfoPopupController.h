#pragma once
// A guild's card: its description, its members, and the buttons to join, leave or manage it. It is a popup for any
// guild, and a part of the guild page for the player's own guild.

#include "ui/common/hub/HubWindows.h"
#include "ui/framework/lists/ListAdapter.h"
#include "ui/framework/lists/ListStatus.h"
#include "ui/framework/windows/RefreshGate.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/framework/windows/WindowController.h"
#include "ui/guild/members/GuildInfoGroupController.h"

namespace Krel::UI {

class GuildInfoPopupController : public WindowController, public IGuildInfoPopup
{
public:
    void Init(const Guilds::Model::Guild& shown) override; // keeps a copy
    void Init(Guilds::GuildPtr shown);

    void OnClickJoin();
    void OnClickLeave();
    void OnClickMessage();
    void OnSettingsClick();

    template <class F> static void Fields(F& f)
    {
        using This = GuildInfoPopupController;
        WindowController::Fields(f);
        f("embedded", &This::isEmbedded);
        f("header", &This::guildInfoGroup);
        f("members", &This::membersScrollView);
        f("status", &This::status);
        f("joinButton", &This::joinButton);
        f("settingsButton", &This::settingsButton);
        f("messageButton", &This::messageButton);
        f.Method("OnClickJoin", &This::OnClickJoin);
        f.Method("OnClickLeave", &This::OnClickLeave);
        f.Method("OnClickMessage", &This::OnClickMessage);
        f.Method("OnSettingsClick", &This::OnSettingsClick);
        f.Method("RefreshGuildMembersInfo", &This::RefreshGuildMembersInfo);
    }

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnGuildShouldCallServer();
    void OnCardsGiven();

    void ShowButtons();
    void RefreshGuildMembersInfo();
    void ShowMembers(const Guilds::Model::GuildLeaderboardResponse& reply);
    void AskForText(std::string_view popup, std::string_view suggestionKey,
                    void (GuildInfoPopupController::*send)(const std::string&));
    void Join(const std::string& message);
    void Leave();
    void SendMail(const std::string& message);
    void CloseIfPopup();

    // Whether the card is part of the guild page. If so, it never closes, and officers can manage the members in its
    // rows.
    bool isEmbedded = false;
    Engine::Handle<GuildInfoGroupController> guildInfoGroup;
    Engine::Handle<Tzor::Trevane::UI::ListView> membersScrollView;
    Engine::Handle<ListStatus> status;
    Engine::Handle<Guilds::Button> joinButton;
    Engine::Handle<Guilds::Button> settingsButton;
    Engine::Handle<Guilds::Button> messageButton;

    Guilds::GuildPtr guild;
    Tzor::Trevane::UI::ListAdapter<Guilds::Model::GuildLeaderboard> members;
    RefreshGate gate;
    ServerRequest membersRequest{this, ServerRequest::NO_VIEW};
    ServerRequest action{this};
};

} // namespace Krel::UI
