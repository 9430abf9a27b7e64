/*
 * Shows one guild with its members and carries out joining, leaving, mailing and opening the
 * settings. Init gives the same guild pointer to the header, so the totals that ShowMembers writes
 * into the record appear there as well. Members are fetched through RefreshGuildMembersInfo, which
 * the gate limits; a new guild, a server event or a failed request opens the gate again. Texts
 * that the player types come back through AskForText to Join or SendMail. The same class serves as
 * popup and as page part, and isEmbedded decides which events it follows and whether it closes.
 */
#include "ui/guild/members/GuildInfoPopupController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "net/services/GuildService.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/GuildRights.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/popups/AlertController.h"
#include "ui/framework/popups/InputMessagePopupController.h"
#include "ui/guild/chat/ChatManager.h"
#include "ui/guild/joining/GuildForms.h"
#include "ui/guild/members/GuildMemberCells.h"

#include <boost/algorithm/string/trim.hpp>

namespace Krel::UI {

using namespace Guilds;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<GuildInfoPopupController> guildInfoPopupClasses;

void GuildInfoPopupController::OnCreate()
{
    members.Attach<PlayerCellController>(
        membersScrollView, TemplatePath("PlayerCell"),
        [this](PlayerCellController& cell, const auto& member, int) { cell.Init(member, isEmbedded); });
    Events().RegisterListener(Event::ON_GUILD_SHOULD_CALL_SERVER,
                              {this, &GuildInfoPopupController::OnGuildShouldCallServer});
    Events().RegisterListener(Event::USER_STATS_UPDATED, {this, &GuildInfoPopupController::ShowButtons});
    // Only the embedded card is sure to show the player's own guild, so only it follows the gifts.
    if (isEmbedded)
        Events().RegisterListener(Event::ON_GUILD_XP_UPDATE, {this, &GuildInfoPopupController::OnCardsGiven});
}

void GuildInfoPopupController::OnEnable()
{
    // The gate is restarted before the refresh that has to pass it. If the card is enabled before
    // Init, there is no guild yet and nothing is fetched; Init then does it.
    gate.Restart(*this);
    RefreshGuildMembersInfo();
}

void GuildInfoPopupController::Init(const Model::Guild& shown)
{
    // The card writes its own totals into the guild, so it works on a copy and leaves the caller's
    // record alone.
    Init(std::make_shared<Model::Guild>(shown));
}

void GuildInfoPopupController::Init(GuildPtr shown)
{
    // This compares pointers, not ids: the same record keeps its rows during the refresh, while
    // another one clears them, so that no members of the previous guild stand under the new name.
    // It must come before the move below.
    if (guild != shown)
        members.SetItems({});
    guild = std::move(shown);
    if (guildInfoGroup)
        guildInfoGroup.Get()->Init(guild);
    ShowButtons();
    // Opens the gate too, so the members of a new guild are fetched even if others were fetched a
    // moment ago.
    OnGuildShouldCallServer();
}

void GuildInfoPopupController::ShowButtons()
{
    SafeSetActive(settingsButton, IsOfficer());
    SafeSetActive(messageButton, IsOfficer());
    // Joining is offered only to a player without a guild. Too few trophies do not hide the
    // button, and OnClickJoin answers such a tap with a message.
    SafeSetActive(joinButton, LocalPlayer::Stat().guildId.empty());
    SetAvailableButTappable(joinButton, guild && LocalPlayer::Stat().trophies >= guild->minPoints);
}

void GuildInfoPopupController::OnGuildShouldCallServer()
{
    gate.Open();
    RefreshGuildMembersInfo();
}

// Each gift of a member brings the guild experience.
void GuildInfoPopupController::OnCardsGiven()
{
    gate.OpenAndRefreshSoon(*this, &GuildInfoPopupController::RefreshGuildMembersInfo);
}

void GuildInfoPopupController::RefreshGuildMembersInfo()
{
    // The gate is asked last, so a call without a guild or on an inactive card never reaches it.
    if (!guild || !Object().IsActive() || !gate.Pass())
        return;
    const auto onFailure = [this](const auto&) {
        // Without this, the next attempt would still be subject to the gate although no members
        // arrived.
        gate.Open();
        ShowListStatus(status, !members.Items().empty(), ListStatus::State::FAILED);
        CloseIfPopup();
    };
    ShowListStatus(status, !members.Items().empty(), ListStatus::State::WAITING);
    Service().GetGuildLeaderboard(guild->id.value_or(""),
                                  membersRequest.Expect([this](const auto& reply) { ShowMembers(reply); }, onFailure));
}

void GuildInfoPopupController::ShowMembers(const Model::GuildLeaderboardResponse& reply)
{
    for (const Model::GuildLeaderboard& member : reply.leaderboard)
        ChatManager::Instance().membersMatchStatus[member.id] = member.matchStatus > 0; // a push may have been lost
    const std::vector<Model::GuildLeaderboard> ranked = RankMembers(reply, &Model::GuildLeaderboard::guildTrophies);
    members.UpdateItems(ranked);
    ShowListStatus(status, !ranked.empty(), ListStatus::State::EMPTY);

    // The list is often newer than the guild's record, whose figures stand above it.
    guild->totalUsers = static_cast<int>(ranked.size());
    // The sums are built anew from the list, as the record already holds earlier figures. Each
    // comparison adds 0 or 1, so online statuses of 0, 1 and 2 count as two members online.
    guild->onlineUsers = guild->weeklyDonations = 0;
    for (const Model::GuildLeaderboard& member : ranked) {
        guild->onlineUsers += member.onlineStatus > 0;
        guild->weeklyDonations += member.weeklyDonations;
    }
    // The event reaches the page's other views, such as the ranking boards, which then fetch
    // again. This card must not refresh on it, or each reply would lead to the next request. A
    // popup's changes concern only its own header.
    if (isEmbedded)
        Events().BroadcastMessage(Event::ON_CURRENT_GUILD_UPDATED);
    else if (guildInfoGroup)
        guildInfoGroup.Get()->UpdateView();
}

void GuildInfoPopupController::OnClickJoin()
{
    // Checked again at the tap, since the button shows the state of the last ShowButtons.
    if (!guild || !LocalPlayer::Stat().guildId.empty())
        return;
    // The first obstacle decides the message. With 500 trophies required, 499 are refused and 500
    // go on to the check for a free place. An open guild is then joined at once with an empty
    // message, and others ask for a text first.
    if (LocalPlayer::Stat().trophies < guild->minPoints)
        ShowMessage("ID_GUILD_REQUIREMENTS_NOT_MET_MESSAGE");
    else if (guild->totalUsers >= guild->maxUsers)
        ShowMessage("ID_ERROR_GUILD_FULL");
    else if (guild->guildType == Model::GuildTypes::OPEN)
        Join("");
    else
        AskForText("AskToJoinMessagePopup", "ID_GUILD_JOIN_REQUEST_MESSAGE", &GuildInfoPopupController::Join);
}

void GuildInfoPopupController::Join(const std::string& message)
{
    const auto onSuccess = [this](const auto&) {
        CloseIfPopup();
        Events().BroadcastMessage(Event::ON_GUILD_PLAYER_GUILD_CHANGE);
    };
    // A popup closes after a refusal as well, so the player has to open the card again for another
    // try.
    Service().JoinGuild(guild->id.value_or(""), message,
                        action.Expect(onSuccess, [this](const auto&) { CloseIfPopup(); }));
}

void GuildInfoPopupController::OnClickLeave()
{
    if (!guild)
        return;
    // A member who is alone gets the texts about deletion instead of leaving. A leader with others
    // in the guild is turned away below, while a leader who is alone may go on.
    const bool hasOthers = guild->totalUsers > 1;
    if (hasOthers && LocalPlayer::Stat().guildUserStatus == Model::GuildUserStatus::LEADER) {
        Alert::Show({.title = Localize("ID_GUILD_DELETE_ERROR_USER_IS_LEADER"),
                     .message = Localize("ID_GUILD_DELETE_ERROR_USER_IS_LEADER_MESSAGE"),
                     .windowActions = {[] {}},
                     .buttonInfo = {Localize("ID_BUTTON_OKAY")},
                     .uiLayer = UILayer::POPUP});
        return;
    }
    // The question can outlast the card, so the lambda holds a handle and checks it rather than
    // keeping a bare pointer.
    const auto leave = [self = Engine::Handle<GuildInfoPopupController>(this)] {
        if (self)
            self.Get()->Leave();
    };
    auto* question = Alert::Show(
        {.title = Localize(hasOthers ? "ID_GUILD_LEAVE_CONFIRM_TITLE" : "ID_GUILD_DELETION_CONFIRM_TITLE"),
         .message = Localize(hasOthers ? "ID_GUILD_LEAVE_CONFIRM_MESSAGE" : "ID_GUILD_DELETION_CONFIRM_MESSAGE"),
         .windowActions = {leave},
         .buttonInfo = {Localize("ID_BUTTON_CONFIRM")},
         .uiLayer = UILayer::POPUP});
    CloseWithRank(question, GuildUserStatus::MEMBER);
}

void GuildInfoPopupController::Leave()
{
    // The card is not closed or changed here; views that depend on membership have to react to the
    // event.
    Service().LeaveGuild(action.Expect([] { Events().BroadcastMessage(Event::ON_GUILD_PLAYER_GUILD_CHANGE); }));
}

void GuildInfoPopupController::OnClickMessage()
{
    // The rank is tested at the tap too, as it may have changed since the button was shown.
    if (guild && IsOfficer())
        AskForText("GuildInboxMessagePopup", "ID_SEND_INBOX_MESSAGE_TO_MEMBERS", &GuildInfoPopupController::SendMail);
}

void GuildInfoPopupController::SendMail(const std::string& message)
{
    Service().MessageGuild(message, action.Expect([this] {
        ShowMessage("ID_MESSAGE_SENT");
        CloseIfPopup();
    }));
}

void GuildInfoPopupController::OnSettingsClick()
{
    // The settings get the player's current guild rather than the one on the card, and do not open
    // if there is none.
    if (const GuildPtr own = CurrentGuild::Get())
        if (auto* settings = OpenWithRank<GuildSettingsController>(GuildUserStatus::CO_LEADER))
            settings->Init(*own);
}

void GuildInfoPopupController::AskForText(std::string_view popup, std::string_view suggestionKey,
                                          void (GuildInfoPopupController::*send)(const std::string&))
{
    // The member pointer selects what happens to the text. Trimming also removes the space that is
    // added to the suggestion below, so an unchanged "Hello " is sent as "Hello", and a text of
    // blanks alone arrives empty.
    const auto onConfirm = [self = Engine::Handle<GuildInfoPopupController>(this), send](const std::string& text) {
        if (self)
            (self.Get()->*send)(boost::trim_copy(text));
    };
    if (auto* input = OpenWithRank<InputMessagePopupController>(GuildUserStatus::CO_LEADER, TemplatePath(popup)))
        input->Init(onConfirm, Localize(suggestionKey) + ' '); // what the player adds comes right behind it
}

void GuildInfoPopupController::CloseIfPopup()
{
    if (!isEmbedded)
        Close();
}

} // namespace Krel::UI
