/*
 * Runs a challenge from the sender's waiting window to the row that the guild sees in the chat.
 * The window sends the request and ends on a timeout or an answer; isOpen records whether a
 * challenge would still have to be withdrawn when the window goes away. The row derives its look
 * from the message's state and from ChatManager's match statuses, and redraws when either is
 * announced. Its buttons start the battle, the spectating or the replay, and are disabled when
 * that fails.
 */
#include "ui/guild/chat/GuildChallenge.h"

#include "battle/game/MatchService.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/services/GuildService.h"
#include "ui/battle/matchmaking/BattleConfirmPopupController.h"
#include "ui/common/hub/GuildRights.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/guild/GuildBattles.h"
#include "ui/guild/chat/ChatManager.h"

namespace Krel::UI {

using namespace Guilds;
using Tzor::Client::Error;

namespace {

const Engine::ComponentClasses<FriendlyBattleWaitController, GuildChatFriendlyBattleController> friendlyBattleClasses;

constexpr double MATCH_DUE_SECONDS = 5;

// A nickname without an entry counts as not in a match. Looking it up this way doesn't add it to
// the map.
bool IsMemberInMatch(const std::string& nickname)
{
    const auto& statuses = ChatManager::Instance().membersMatchStatus;
    return statuses.contains(nickname) && statuses.at(nickname);
}

} // namespace

void FriendlyBattleWaitController::Init(const FriendlyBattlePopupController::Config& challenge)
{
    // Both callbacks may run after the popup is gone, hence the handle. The timeout withdraws the
    // challenge even then.
    const Engine::Handle<FriendlyBattleWaitController> self(this);
    const auto onTimeout = [self] {
        Service().FriendlyCancel([](const Error&) {});
        if (self)
            self.Get()->End();
    };
    const auto onAnswer = [self](const auto& match, const Error& error) {
        if (!self || !self.Get()->isOpen)
            return;
        // End comes before the battle is entered: it clears isOpen, so that OnDestroy doesn't
        // cancel the match that is about to start.
        self.Get()->End();
        if (match && !error)
            EnterFriendlyBattle(*match);
    };
    // Must be set before the request is sent, since onAnswer drops whatever comes while isOpen is
    // false.
    isOpen = true;
    Service().FriendlyRequest(challenge.message, challenge.selectedDeck, challenge.levelId, onTimeout, onAnswer);
}

void FriendlyBattleWaitController::End()
{
    isOpen = false;
    Close();
}

// The popup closes once the server has withdrawn the challenge. If the server refuses, somebody has just accepted it,
// and the popup closes when the match comes, or after some seconds.
void FriendlyBattleWaitController::OnClickCancel()
{
    // The flag isn't reset, so a tap followed by a pause sends one cancellation.
    if (std::exchange(isCancelling, true))
        return;
    cancel.Get()->SetText(Tzor::Trevane::Localize("ID_BUTTON_CANCELLING"));
    Service().FriendlyCancel([self = Engine::Handle(this)](const Error& error) {
        // Uses Close, not End, so isOpen stays set. If no match has come by then, OnDestroy still
        // withdraws the challenge and stops waiting for the match.
        if (self && error)
            self.Get()->CallAfter(MATCH_DUE_SECONDS, [self] { self.Get()->Close(); });
    });
}

void FriendlyBattleWaitController::OnPause(bool paused)
{
    if (paused)
        OnClickCancel();
}

// Withdraws a challenge that is still open, since nobody would play the match.
void FriendlyBattleWaitController::OnDestroy()
{
    if (!isOpen || !Tzor::Client::ClientManager::Existing())
        return;
    Service().FriendlyCancel([](const Error&) {});
    SearchService().StopWaitingForMatch();
}

void GuildChatFriendlyBattleController::OnCreate()
{
    // The match status matters too: it decides whether an accepted challenge is shown as running,
    // though the message itself hasn't changed.
    for (const char* event : {Event::ON_GUILD_FRIENDLY_BATTLE_MESSAGE, Event::ON_GUILD_MEMBER_MATCH_STATUS})
        Events().RegisterListener(event, {this, &GuildChatFriendlyBattleController::Refresh});
}

// Needs a message; Refresh checks for one first.
bool GuildChatFriendlyBattleController::CanAcceptBattle() const
{
    return message->statusCounter == Model::CHALLENGE_OPEN && !IsPlayer(message->from) &&
           ChatManager::Instance().IsFriendlyBattleMessageValid(*message);
}

void GuildChatFriendlyBattleController::Refresh()
{
    if (!message)
        return;
    const int state = message->statusCounter;
    // One of the two players being in a match is enough. Until then an accepted challenge keeps
    // the look of a request, but its accept button is unavailable because the state is no longer
    // open.
    const bool isRunning =
        state == Model::CHALLENGE_ACCEPTED && (IsMemberInMatch(message->from) || IsMemberInMatch(Payload().targetId));
    SafeSetActive(requestGroup, state == Model::CHALLENGE_OPEN || (state == Model::CHALLENGE_ACCEPTED && !isRunning));
    SafeSetActive(playersGroup, isRunning || state == Model::CHALLENGE_FOUGHT);
    SafeSetActive(spectateButton, isRunning);
    SafeSetActive(resultsGroup, state == Model::CHALLENGE_FOUGHT);

    ShowNumber(trophies, Payload().userTrophies);
    ShowName(player1Name, message->from);
    ShowName(player2Name, Payload().targetId);
    SetAvailable(acceptButton, CanAcceptBattle());
    // Makes buttons available again that a failed tap had disabled, perhaps for another challenge
    // shown in this cell.
    for (const auto& button : {spectateButton, watchButton, infoButton})
        SetAvailable(button, true);
}

// Returns a callback for the failure of a request. It disables the button, unless the cell shows another challenge by
// then.
std::function<void()> GuildChatFriendlyBattleController::Disabler(const Engine::Handle<Button>& button)
{
    // Remembers the challenge shown at the time of the tap. The comparison is by object, so a
    // failure that arrives after the cell has received another message object is ignored.
    return [self = Engine::Handle<GuildChatFriendlyBattleController>(this), challenge = message, button] {
        if (self && self.Get()->message == challenge)
            SetAvailable(button, false);
    };
}

void GuildChatFriendlyBattleController::OnClickFight()
{
    // Checked again at the tap, because the invitation may have run out since the last Refresh.
    if (!CanAcceptBattle())
        return SetAvailable(acceptButton, false);
    if (auto* popup = OpenWithRank<BattleConfirmPopupController>(GuildUserStatus::MEMBER))
        popup->OnlyDeckSelectInit(
            [id = message->timestamp, onFailure = Disabler(acceptButton)] { AcceptFriendlyBattle(id, onFailure); });
}

void GuildChatFriendlyBattleController::OnClickSpectate()
{
    Spectate(message->from, true, Disabler(spectateButton));
}

void GuildChatFriendlyBattleController::OnClickWatch()
{
    // The result is known at once here, so no Disabler is needed: if the replay can't be shown,
    // the button stays disabled until the next Refresh.
    SetAvailable(watchButton, WatchReplay(*message));
}

void GuildChatFriendlyBattleController::OnClickResultsInfo()
{
    SetAvailable(infoButton, ShowBattleResult(*message));
}

} // namespace Krel::UI
