/*
 * Declares a window that is filled from one server answer. Fields ties the names in the template
 * to the handles and click handlers, and Init starts the request whose answer Show spreads over
 * those handles. The stored profile and the two flags from Init are the state behind the buttons.
 * Loading the profile and sending the viewer's actions use separate ServerRequest members.
 */
#pragma once
// The public profile of any player, with buttons to invite, kick, promote or demote them in the viewer's guild.
// OpenPlayerProfile opens it. It closes by itself if the server doesn't know the player, and after a kick, a promotion
// or a demotion.

#include "ui/cards/decks/PlayerDeckDisplayController.h"
#include "ui/cards/stats/StatsDisplayController.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/widgets/InfoWidgets.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/framework/windows/WindowController.h"
#include "ui/hub/profile/PlayerInfoSections.h"
#include "ui/hub/profile/ProfileActions.h"

namespace Krel::UI {

// Init belongs to IPlayerInfoPopup, so a caller can fill the window through that interface without
// knowing this class.
class PlayerInfoController : public WindowController, public IPlayerInfoPopup
{
public:
    // showGuildManagementControls also decides whether the last login is visible. Both flags are
    // only inputs to ProfileActions, which has the final say on the buttons.
    void Init(std::string playerId, bool showGuildManagementControls, bool showClanButton) override;

    // The strings must match the template and can differ from the members: "profile" is `content`,
    // "seasons" is `seasonSection` and "totals" is `statsSection`. Renaming a member is harmless
    // as long as its string stays.
    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("waiting", &PlayerInfoController::waiting);
        f("profile", &PlayerInfoController::content);
        f("playerName", &PlayerInfoController::playerName);
        f("playerCode", &PlayerInfoController::playerCode);
        f("playerLevel", &PlayerInfoController::playerLevel);
        f("guildInfo", &PlayerInfoController::guildInfo);
        f("guildRank", &PlayerInfoController::guildRank);
        f("trophies", &PlayerInfoController::trophies);
        f("lastLogin", &PlayerInfoController::lastLogin);
        f("leagueIcon", &PlayerInfoController::leagueIcon);
        f("leagueName", &PlayerInfoController::leagueName);
        f("leagueRank", &PlayerInfoController::leagueRank);
        f("seasons", &PlayerInfoController::seasonSection);
        f("totals", &PlayerInfoController::statsSection);
        f("deck", &PlayerInfoController::deckSection);
        f("towerStats", &PlayerInfoController::towerSection);
        f("actions", &PlayerInfoController::actionsRow);
        f("guildButton", &PlayerInfoController::guildButton);
        f("invite", &PlayerInfoController::inviteButton);
        f("kick", &PlayerInfoController::kickButton);
        f("promote", &PlayerInfoController::promoteButton);
        f("demote", &PlayerInfoController::demoteButton);
        f.Method("OnClickGuild", &PlayerInfoController::OnClickGuild);
        f.Method("OnClickInvite", &PlayerInfoController::OnClickInvite);
        f.Method("OnClickKick", &PlayerInfoController::OnClickKick);
        f.Method("OnClickPromote", &PlayerInfoController::OnClickPromote);
        f.Method("OnClickDemote", &PlayerInfoController::OnClickDemote);
    }

private:
    using GuildRequest = std::function<void(const std::string& nickname, Tzor::Client::Done done)>;

    void Show(const Tzor::Client::Model::UserProfileResponse& answer);
    void RefreshUserInfo();
    void RefreshLeague();
    void RefreshButtons();
    void RefreshStatArea();
    // Nothing is cached, since an accepted invitation changes `profile` while the window is open.
    ProfileActions Actions() const;

    void OnClickGuild();
    void OnClickInvite();
    void OnClickKick();
    void OnClickPromote();
    void OnClickDemote();
    // `send` runs only after the viewer confirms. It must report its result through `done`,
    // because that is what closes the window.
    void ConfirmAndSend(std::string_view titleKey, std::string_view messageKey, GuildRequest send);

    // The template sets all of these, so none of them is null.
    Engine::Handle<Engine::SceneObject> waiting;
    Engine::Handle<Engine::SceneObject> content; // inactive until the profile has arrived
    Engine::Handle<Engine::Label> playerName;
    // the rest of the nickname after the display name; empty if nothing follows it
    Engine::Handle<Engine::Label> playerCode;
    Engine::Handle<Engine::Label> playerLevel;
    Engine::Handle<GuildInfoWidgetController> guildInfo;
    Engine::Handle<Engine::Label> guildRank;
    Engine::Handle<Engine::Label> trophies;
    // visible only if managesGuild is set
    Engine::Handle<Engine::Label> lastLogin;
    Engine::Handle<Engine::Image> leagueIcon;
    Engine::Handle<Engine::Label> leagueName;
    // hidden unless the player has both a tier and a rank above 0
    Engine::Handle<Engine::Label> leagueRank;
    Engine::Handle<PlayerInfoSeasonSectionController> seasonSection;
    Engine::Handle<PlayerInfoStatsSectionController> statsSection;
    Engine::Handle<PlayerDeckDisplayController> deckSection;
    Engine::Handle<StatsDisplayController> towerSection;
    Engine::Handle<Engine::SceneObject> actionsRow;
    Engine::Handle<Engine::SceneObject> guildButton;
    // A controller instead of a plain object, because this button can be grey as well as hidden.
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> inviteButton;
    Engine::Handle<Engine::SceneObject> kickButton;
    Engine::Handle<Engine::SceneObject> promoteButton;
    Engine::Handle<Engine::SceneObject> demoteButton;

    // Holds defaults until Show stores the answer. OnClickInvite later adds the viewer's guild to
    // its guildInvites.
    Tzor::Client::Model::UserProfileResponse profile;
    bool managesGuild = false;
    bool showsGuildButton = false;
    // Has no view of its own, since `waiting` is on screen until the answer arrives.
    ServerRequest loading{this, ServerRequest::NO_VIEW};
    // Shared by the guild lookup, the invitation and the three confirmed guild changes.
    ServerRequest action{this};
};

} // namespace Krel::UI
