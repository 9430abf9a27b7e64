/*
 * Fills the rows of the guild's chat, each from one shared message. Init stores the message,
 * writes the parts that the rows have in common and then calls Refresh, where a subclass fills its
 * own. The text comes from the virtual MessageText, so a notification can put a localized sentence
 * in place of the member's words. Payload, ShowAge and the click handlers read the message
 * unchecked, so Init has to come first.
 */
#include "ui/guild/chat/GuildChatCells.h"

#include "canvas/Image.h"
#include "canvas/text/Markup.h"
#include "chat/kit/text/TextWithEmoji.h"
#include "data/guild/CardRequests.h"
#include "data/guild/GuildTexts.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "net/services/GuildService.h"
#include "ui/battle/history/MatchHistoryCellController.h"
#include "ui/common/callouts/GlobalTooltipController.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/guild/GuildBattles.h"

namespace Krel::UI {

using namespace Guilds;
using Model::GuildMessageTypes;
using Tzor::Trevane::Localize;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<GuildChatCellBaseController, GuildChatNotificationController,
                                      GuildChatJoinRequestController, GuildChatShareReplayController>
    guildChatCellClasses;

void GuildChatCellBaseController::Init(std::shared_ptr<Model::ChatMessage> shown)
{
    // The message is null only before the first Init, so a reused cell doesn't start a second
    // repeating call.
    if (!message)
        Repeat(&GuildChatCellBaseController::ShowAge, 1, 1);
    message = std::move(shown);
    // Relies on the order of the enum: the ranks run from LEADER to MEMBER without a gap. A status
    // outside that range leaves the rank blank.
    const bool isMember = message->guildStatus >= Model::GuildUserStatus::LEADER &&
                          message->guildStatus <= Model::GuildUserStatus::MEMBER;
    const std::string words = MessageText();
    ShowName(player, message->from);
    RichTextExtension::Text(rank, isMember ? Model::GetLocalizedGuildUserStatus(message->guildStatus) : "");
    ShowAge();
    RichTextExtension::Text(text, words);
    SafeSetActive(text, !words.empty());
    Refresh();
}

void GuildChatCellBaseController::ShowAge()
{
    RichTextExtension::Text(time, Model::GetTimeStampInDeltaTextFormat(message->timestamp));
}

std::string GuildChatCellBaseController::MessageText() const
{
    // The result is shown as rich text, so the member's words are escaped as the last step.
    return Engine::EscapeMarkup(Quib::UI::TextWithEmoji::Tame(message->message));
}

const Model::ChatMessagePayload& GuildChatCellBaseController::Payload() const
{
    // Static, so that the returned reference stays valid after the call. All the cells share it.
    static const Model::ChatMessagePayload none;
    return message->payload ? *message->payload : none;
}

void GuildChatCellBaseController::ShowProfileTooltip(const Label& at, const std::string& nickname)
{
    if (at && !nickname.empty())
        ProfileTooltipController::Show(nickname, at.Get()->Object());
}

std::string GuildChatNotificationController::MessageText() const
{
    const auto tell = [](const char* key, const std::string& first, const std::string& second) {
        return Localize(key, {NameInRichText(first), NameInRichText(second)});
    };
    const Model::ChatMessagePayload& payload = Payload();
    switch (message->messageType) {
    case GuildMessageTypes::JOINED_GUILD:
        // The inviter goes before the approver if both are set. With neither, the plain joined
        // text gets an empty second name.
        if (!payload.inviter.empty())
            return tell("ID_GUILD_USER_JOINED_FROM_INVITE", message->from, payload.inviter);
        return tell(payload.approverNickname.empty() ? "ID_GUILD_USER_JOINED" : "ID_GUILD_USER_ACCEPTED", message->from,
                    payload.approverNickname);
    case GuildMessageTypes::LEFT_GUILD:
        return tell("ID_GUILD_USER_LEFT_GUILD", message->from, "");
    case GuildMessageTypes::USER_KICKED:
        // Here the sender is the one who acted, and the member concerned is the payload's target.
        // The target is therefore named first, as the member is in the texts above.
        return tell("ID_GUILD_USER_KICKED", payload.targetId, message->from);
    case GuildMessageTypes::PROMOTED:
        return tell("ID_GUILD_USER_PROMOTED", payload.targetId, message->from);
    case GuildMessageTypes::DEMOTED:
        return tell("ID_GUILD_USER_DEMOTED", payload.targetId, message->from);
    default:
        return GuildChatCellBaseController::MessageText();
    }
}

void GuildChatJoinRequestController::OnCreate()
{
    Events().RegisterWhileActive(Event::USER_STATS_UPDATED, this, &GuildChatJoinRequestController::OnStatsUpdated);
}

// A promotion or demotion changes whether the player may answer the request.
void GuildChatJoinRequestController::OnStatsUpdated()
{
    // A redraw while an answer is awaited could make the tapped button available again and let the
    // request be sent twice.
    if (message && !answer.IsWaiting())
        Refresh();
}

void GuildChatJoinRequestController::Refresh()
{
    for (const auto& button : {acceptButton, rejectButton})
        SetAvailable(button, message->statusCounter == Model::APPLICATION_OPEN && IsOfficer());
}

void GuildChatJoinRequestController::OnClickAccept()
{
    if (!IsOfficer())
        return;
    // Used for both outcomes. Refresh decides from the message's state, so the buttons come back
    // if the application is still open and the player is still an officer.
    const auto refresh = [this](const auto&) { Refresh(); };
    SetAvailable(acceptButton, false);
    Service().ApproveUser(message->timestamp, answer.Expect(refresh, refresh));
}

void GuildChatJoinRequestController::OnClickReject()
{
    if (!IsOfficer())
        return;
    // Goes through the event that GuildChatController listens to, instead of redrawing just this
    // cell. It captures nothing, so it doesn't depend on what the cell shows by then.
    const auto redraw = [](const auto&) { Events().BroadcastMessage(Event::GUILD_MESSAGE_RECEIVED); };
    SetAvailable(rejectButton, false);
    Service().DenyUser(message->timestamp, answer.Expect(redraw, redraw));
}

void GuildChatJoinRequestController::OnClickInfo()
{
    OpenPlayerProfile(message->from);
}

void GuildChatShareReplayController::Refresh()
{
    // Match returns a copy, so it is fetched once for all the labels. A message without match data
    // gives a default MatchInfo.
    const Model::MatchInfo match = Match();
    ShowName(player1Name, match.playerName);
    ShowName(player2Name, match.opponentName);
    RichTextExtension::PlainText(player1Guild, match.playerGuildName);
    RichTextExtension::PlainText(player2Guild, match.opponentGuildName);
    RichTextExtension::Text(views, Localize("ID_GLOBAL_VIEW_COUNT", {std::to_string(Payload().replayViews)}));
    MatchHistoryCellController::ShowBattleType(match, matchIcon, matchIconBg);
}

void GuildChatShareReplayController::OnClickInfo()
{
    ShowBattleResult(*message);
}

void GuildChatShareReplayController::OnClickWatch()
{
    WatchReplay(*message);
}

} // namespace Krel::UI
