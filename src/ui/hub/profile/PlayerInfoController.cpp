/*
 * Fetches one player's profile, keeps the answer in `profile` and fills the window's sections from
 * it. Init sends the request; Show stores the answer, swaps the waiting view for the content and
 * runs the four Refresh methods. What the viewer may do is worked out by Actions from the profile
 * and the local player's data, both when the buttons are drawn and when an invitation is tapped.
 * Kick, promote and demote go through ConfirmAndSend, which asks first and closes the window on
 * success. An invitation leaves the window open and only redraws the buttons.
 */
#include "ui/hub/profile/PlayerInfoController.h"

#include "data/gamedata/Leagues.h"
#include "data/guild/GuildTexts.h"
#include "data/player/PlayerRecords.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/services/GuildService.h"
#include "net/services/UserService.h"
#include "ui/common/LeagueText.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/common/hub/GuildRights.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/popups/AlertController.h"
#include "ui/guild/GuildHelpers.h"

namespace Krel::UI {

using Tzor::Client::ClientManager;
using Tzor::Client::Done;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<PlayerInfoController> playerInfoClass;

void PlayerInfoController::Init(std::string playerId, bool showGuildManagementControls, bool showClanButton)
{
    // Both flags must be set before the request is sent, because the answer leads to Show, which
    // reads them through RefreshUserInfo and Actions.
    managesGuild = showGuildManagementControls;
    showsGuildButton = showClanButton;
    if (managesGuild)
        CloseWithRank(this, LocalPlayer::Stat().guildUserStatus);
    // A failed request closes the window, as there would be nothing to show but the waiting view.
    ClientManager::Instance().Get<Tzor::Client::UserService>().GetUserProfile(
        playerId, loading.Expect([this](const auto& answer) { Show(answer); }, [this](const auto&) { Close(); }));
}

void PlayerInfoController::Show(const Tzor::Client::Model::UserProfileResponse& answer)
{
    profile = answer;
    SafeSetActive(waiting, false);
    SafeSetActive(content, true);
    RefreshUserInfo();
    RefreshLeague();
    RefreshButtons();
    RefreshStatArea();
}

void PlayerInfoController::RefreshUserInfo()
{
    const auto& stat = profile.stat;
    const std::string nickname = profile.user.nickname.value_or("");
    // The display name is the leading part of the nickname, and what follows it goes to
    // playerCode. If the name in "Ann#12" is "Ann", substr(3) leaves "#12". The name must not be
    // longer than the nickname, or substr would throw.
    const std::string_view name = Tzor::Client::Model::GetDisplayName(nickname);
    playerName.Get()->SetPlainText(name);
    playerCode.Get()->SetPlainText(nickname.substr(name.size()));
    playerLevel.Get()->SetText(std::to_string(stat.level));
    trophies.Get()->SetText(std::to_string(stat.trophies));
    guildInfo.Get()->Set(stat.guildName, stat.guildIcon);
    // A player without a guild gets an empty rank, whatever guildUserStatus holds.
    guildRank.Get()->SetText(stat.guildId.empty() ? "" : GetLocalizedGuildUserStatus(stat.guildUserStatus));

    SafeSetActive(lastLogin, managesGuild);
    // GetLastLoginText receives the seconds that have passed, not a date. Login at 1000 and a
    // server time of 4600 give 3600.
    const std::string when = GetLastLoginText(LocalPlayer::ServerTime() - profile.user.lastLogin);
    lastLogin.Get()->SetText(Localize("ID_PLAYER_STATS_LAST_LOGIN_FORMAT", {when}));
}

void PlayerInfoController::RefreshLeague()
{
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    const auto* tier = gamedata ? GetTierByTrophies(*gamedata, profile.stat.trophies) : nullptr;
    const auto* league = gamedata ? GetLeagueByIndex(*gamedata, profile.stat.league) : nullptr;

    // A tier takes precedence over the league for both the name and the icon. With neither a tier
    // nor a league, the icon keeps the sprite it has.
    leagueName.Get()->SetText(tier ? Localize(tier->locId) : LeagueText(profile.stat.league));
    if (tier)
        leagueIcon.Get()->SetSprite(GetTierIconForTrophies(profile.stat.trophies));
    else if (league)
        leagueIcon.Get()->SetSprite(UIPrefabsManager::LoadSprite(Constants::LEAGUE_ICONS_DIR + league->id));
    // A rank of 0 or less counts as no rank. The text is still set below, but stays hidden.
    SafeSetActive(leagueRank, tier && profile.rank > 0);
    leagueRank.Get()->SetText(Localize("ID_PROFILE_RANK_FORMAT", {std::to_string(profile.rank)}));
    seasonSection.Get()->Init(profile);
}

ProfileActions PlayerInfoController::Actions() const
{
    // The viewer's own profile is recognised by the whole nickname, including the part shown as
    // the code, so another player with the same display name isn't taken for the viewer.
    return ProfileActions::For(profile, LocalPlayer::Stat(), profile.user.nickname == LocalPlayer::User().nickname,
                               managesGuild, showsGuildButton);
}

void PlayerInfoController::RefreshButtons()
{
    using Tzor::Trevane::UI::ButtonState;
    const ProfileActions actions = Actions();
    SafeSetActive(actionsRow, actions.guild || actions.invite || actions.kick);
    SafeSetActive(guildButton, actions.guild);
    SafeSetActive(inviteButton, actions.invite);
    SafeSetActive(kickButton, actions.kick);
    SafeSetActive(promoteButton, actions.promote);
    SafeSetActive(demoteButton, actions.demote);

    // If the player can't be invited, the button is grey, and a tap on it says why.
    inviteButton.Get()->SetState(actions.inviteObstacle.empty() ? ButtonState::ACTIVE : ButtonState::DISABLED);
    // This has to follow SetState, so that the disabled state can't have the last word. The tap
    // must reach OnClickInvite, which shows the obstacle.
    inviteButton.Get()->interactable = true;
}

void PlayerInfoController::RefreshStatArea()
{
    statsSection.Get()->Init(profile);
    // The parent is switched instead of the section itself, so whatever else it holds disappears
    // with the deck. Init below still runs without a deck and then gets a null pointer.
    SafeSetActive(deckSection.Get()->Object().Parent(), profile.deck != nullptr);
    deckSection.Get()->Init(profile.deck.get(), profile.cards, profile.stat.level);

    // A tower has the level of its owner.
    const CardModelPtr tower =
        profile.deck && !profile.deck->towers.empty() ? CardRules::Find(profile.deck->towers.front()) : nullptr;
    SafeSetActive(towerSection.Get()->Object().Parent(), tower != nullptr);
    // A profile with level 0 shows the tower as it is at level 1.
    if (tower)
        towerSection.Get()->SetStats(tower, std::max(profile.stat.level, 1));
}

void PlayerInfoController::OnClickGuild()
{
    // If the answer holds no guild, no popup is opened.
    Guilds::Service().GetGuildInfo(profile.stat.guildId, action.Expect([](const auto& answer) {
        if (auto* popup = answer.guild ? OpenPopup<IGuildInfoPopup>() : nullptr)
            popup->Init(*answer.guild);
    }));
}

void PlayerInfoController::OnClickInvite()
{
    // The obstacle is worked out again at the tap, so it reflects the data of this moment and not
    // that of the last redraw.
    if (const std::string_view obstacle = Actions().inviteObstacle; !obstacle.empty())
        return GlobalCalloutsController::ShowMessage(Localize(obstacle));
    Guilds::Service().InviteUser(profile.user.nickname.value_or(""), action.Expect([this] {
        GlobalCalloutsController::ShowMessage(Localize("ID_MESSAGE_SENT"));
        // The profile isn't fetched again, so the new invitation is added to the local copy. This
        // must come before RefreshButtons, which works out the actions from that copy.
        profile.guildInvites.push_back(LocalPlayer::Stat().guildId);
        RefreshButtons();
    }));
}

void PlayerInfoController::OnClickKick()
{
    ConfirmAndSend("ID_KICK_PLAYER_TITLE", "ID_KICK_PLAYER_DESC", [](const std::string& nickname, Done done) {
        // KickUser reports a second value that Done doesn't take, so this lambda passes on the
        // error alone.
        Guilds::Service().KickUser(nickname, [done](const Tzor::Client::Error& error, const auto&) { done(error); });
    });
}

void PlayerInfoController::OnClickPromote()
{
    // The rank tested is the one the shown player has before the promotion, and it only selects
    // the message; the request is the same in both cases.
    const bool becomesLeader = profile.stat.guildUserStatus == Tzor::Client::Model::GuildUserStatus::CO_LEADER;
    ConfirmAndSend(
        "ID_GUILD_PROMOTE_CONFIRM_TITLE",
        becomesLeader ? "ID_GUILD_PROMOTE_COLEADER_MESSAGE" : "ID_GUILD_PROMOTE_MESSAGE",
        [](const std::string& nickname, Done done) { Guilds::Service().PromoteUser(nickname, std::move(done)); });
}

void PlayerInfoController::OnClickDemote()
{
    ConfirmAndSend("ID_DEMOTE_PLAYER_TITLE", "ID_DEMOTE_PLAYER_DESC", [](const std::string& nickname, Done done) {
        Guilds::Service().DemoteUser(nickname, std::move(done));
    });
}

void PlayerInfoController::ConfirmAndSend(std::string_view titleKey, std::string_view messageKey, GuildRequest send)
{
    // The question may outlive this window, so the lambda keeps a handle instead of `this` and
    // sends nothing if the window is gone. The window closes only when the request succeeds.
    const auto onConfirm = [window = Engine::Handle(this), send = std::move(send)] {
        if (PlayerInfoController* self = window.Get())
            send(self->profile.user.nickname.value_or(""), self->action.Expect([self] { self->Close(); }));
    };
    auto* question = Alert::Show({.title = Localize(titleKey),
                                  .message = Localize(messageKey),
                                  .windowActions = {onConfirm},
                                  .buttonInfo = {Localize("ID_BUTTON_CONFIRM")},
                                  .uiLayer = UILayer::POPUP});
    CloseWithRank(question, LocalPlayer::Stat().guildUserStatus);
}

} // namespace Krel::UI
