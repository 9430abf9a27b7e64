/*
 * Lets the loser of a battle ask for another one and leads both sides to it through messages. The
 * loser asks, the winner answers in a popup, and both then choose a deck. Each side sends
 * START_REVENGE when it is ready, and the loser's message carries the code with which the winner
 * joins. `state` only moves forward and ends at TERMINAL; the steps check it, so that late or
 * repeated clicks and answers have no effect. Callbacks given to the services hold a handle and
 * test it, because they may come after the screen has gone.
 */
#include "ui/battle/results/RevengeOptionsController.h"

#include "battle/game/IBattleHud.h"
#include "battle/game/MatchService.h"
#include "battle/records/BattleRecord.h"
#include "data/player/SelectedDeck.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Neighbour.h"
#include "foundation/text/Text.h"
#include "ui/battle/matchmaking/BattleConfirmPopupController.h"
#include "ui/battle/results/NextBattle.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/windows/WindowsManager.h"

namespace UI {

using Krel::MatchService;
using Krel::SearchService;
using Krel::UI::UILayer;
using Krel::UI::WindowsManager;
using Tzor::Client::Model::KrelMatchFoundResponse;
using Tzor::Client::Model::RevengeMessage;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<RevengeOptionsController, RevengeRequestPopupController> revengeClasses;

namespace {

// Used for each wait on a player: for the answer, for the choice of a deck and for the opponent to
// get ready.
constexpr double REVENGE_SECONDS = 10;
constexpr double SECONDS_TO_ASK = 3; // nobody can leave during this time, so that the loser can ask for a revenge

// A moment in server time and not a duration, since the timers are given the time at which they
// end.
double RevengeExpiry()
{
    return Krel::LocalPlayer::ServerTime() + REVENGE_SECONDS;
}

void AllowButton(const Engine::Handle<Tzor::Trevane::UI::ButtonBaseController>& button, bool allowed)
{
    using Tzor::Trevane::UI::ButtonState;
    if (button)
        button.Get()->SetState(allowed ? ButtonState::ACTIVE : ButtonState::DISABLED);
}

} // namespace

void RevengeOptionsController::DisableRevengeUI()
{
    SafeSetActive(revengeButton, false);
    SafeSetActive(timer, false);
}

void RevengeOptionsController::Init(bool won)
{
    isWinner = won;
    const KrelMatchFoundResponse* match = MatchService().CurrentMatch();
    // Without a match to refer to, nothing is subscribed, and the controls stay as
    // DisableRevengeUI left them.
    if (!match || match->matchId.empty())
        return;
    matchId = match->matchId;
    isSubscribed = true;
    MatchService().SubscribeToRevengeMessages([self = Engine::Handle(this)](const RevengeMessage& message) {
        if (self)
            self.Get()->OnRevengeMessage(message);
    });
    ConfigureDefaultState();
}

void RevengeOptionsController::OnDestroy()
{
    Unsubscribe();
}

void RevengeOptionsController::Unsubscribe()
{
    // The flag makes this work only once, however often it is called. When the object is
    // destroyed, the client may already be gone, hence the second check.
    if (std::exchange(isSubscribed, false) && Tzor::Client::ClientManager::Existing())
        MatchService().UnsubscribeToRevengeMessages();
}

void RevengeOptionsController::ConfigureDefaultState()
{
    SafeSetActive(revengeButton, !isWinner);
    AllowButton(revengeButton, !isWinner);
    AllowButton(continueButton, false);
    CallAfter(SECONDS_TO_ASK, [this] {
        // Once a request has been made or has come in, the later steps decide when the player can
        // leave.
        if (state == State::NONE)
            AllowButton(continueButton, true);
    });
}

void RevengeOptionsController::OnRevengeClick()
{
    if (state != State::NONE || isWinner || !isSubscribed)
        return;
    state = State::LOSER_WAITING_RESPONSE;
    Tzor::Client::Neighbour<Krel::IBattleHud>().CloseEmoteLayer();
    AllowButton(revengeButton, false);
    // Comes before Send, whose error callback allows leaving. In the opposite order, an error that
    // came at once would be undone here.
    AwaitOpponent([this] { state = State::TERMINAL; });
    Send(RevengeMessage::REQUEST_REVENGE);
}

void RevengeOptionsController::OnContinueClick()
{
    state = State::TERMINAL;
    // Has to come before Unsubscribe, which clears the flag. The flag is already false after a
    // match was found or the revenge was declined, and the search is then left alone.
    if (isSubscribed)
        SearchService().StopWaitingForMatch();
    Unsubscribe();
}

void RevengeOptionsController::OnRevengeMessage(const RevengeMessage& message)
{
    if (message.matchId != matchId)
        return;
    if (message.message == RevengeMessage::REQUEST_REVENGE)
        OnRequest();
    else if (message.message == RevengeMessage::RESPONSE_REVENGE_ACCEPT)
        OnResponse(true);
    else if (message.message == RevengeMessage::RESPONSE_REVENGE_DECLINE)
        OnResponse(false);
    else if (message.message == RevengeMessage::START_REVENGE)
        OnRevengeStart(message.matchCode);
}

void RevengeOptionsController::OnRequest()
{
    // Only a winner who hasn't handled a request yet reacts, so a repeated one opens no second
    // popup.
    if (!isWinner || state != State::NONE)
        return;
    state = State::WINNER_SUBMITTING_RESPONSE;
    Tzor::Client::Neighbour<Krel::IBattleHud>().CloseEmoteLayer();
    const auto respond = [self = Engine::Handle(this)](bool accept) {
        if (self)
            self.Get()->Respond(accept);
    };
    using Popup = RevengeRequestPopupController;
    // If the popup can't be opened, the request is declined, so that the loser gets an answer and
    // needn't wait for the countdown.
    if (auto* popup = WindowsManager::Open<Popup>(Popup::PATH, UILayer::POPUP))
        popup->Init([=] { respond(true); }, [=] { respond(false); });
    else
        Respond(false);
}

void RevengeOptionsController::Respond(bool accept)
{
    if (state != State::WINNER_SUBMITTING_RESPONSE)
        return;
    state = State::WINNER_RESPONSE_SUBMITTED;
    // After declining, the winner can leave at once. After accepting, the button stays locked for
    // the steps that follow.
    AllowButton(continueButton, !accept);
    Send(accept ? RevengeMessage::RESPONSE_REVENGE_ACCEPT : RevengeMessage::RESPONSE_REVENGE_DECLINE);

    // The server sends the answer back, and OnResponse goes on from there. If that message gets lost, the winner can
    // leave after REVENGE_SECONDS.
    CallAfter(REVENGE_SECONDS, [this] {
        if (state == State::WINNER_RESPONSE_SUBMITTED)
            AllowButton(continueButton, true);
    });
}

void RevengeOptionsController::OnResponse(bool accepted)
{
    // Both sides pass through here: the loser with the answer, the winner with the echo of their
    // own.
    if (state != State::LOSER_WAITING_RESPONSE && state != State::WINNER_RESPONSE_SUBMITTED)
        return;
    // Only the loser has a countdown running at this point. ShowStatus also stops it; otherwise
    // its end would set TERMINAL in the middle of the deck selection.
    if (!isWinner)
        ShowStatus(accepted ? "ID_REVENGE_ACCEPTED" : "ID_REVENGE_NOT_ACCEPTED");
    if (accepted)
        return DisplayDeckSelector();
    state = State::TERMINAL;
    AllowButton(continueButton, true);
    Unsubscribe();
}

void RevengeOptionsController::DisplayDeckSelector()
{
    using Popup = Krel::UI::BattleConfirmPopupController;
    // Set before the popup is opened, because OnFight does nothing in any other state.
    state = State::DECK_SELECTION;
    auto* popup = WindowsManager::Open<Popup>(Popup::PATH, UILayer::POPUP);
    // Without the popup, the player goes on with the deck that is already selected.
    if (!popup)
        return OnFight();
    confirmPopup = popup;
    popup->Init(RevengeExpiry(), [self = Engine::Handle(this)] {
        if (self)
            self.Get()->OnFight();
    });
}

void RevengeOptionsController::OnFight()
{
    if (state != State::DECK_SELECTION)
        return;
    state = State::READY_TO_FIGHT;
    AwaitOpponent([this] {
        state = State::TERMINAL; // a late START_REVENGE would lead into a battle without the opponent
        // Until the server has withdrawn the offer, the opponent may get into the battle, and would be alone in it.
        AllowButton(continueButton, false);
        // Called by the timer and by the answer to the cancellation, whichever comes first. A
        // second call changes nothing.
        const auto allowLeaving = [self = Engine::Handle(this)] {
            if (self && self.Get()->isSubscribed) // otherwise the battle begins
                AllowButton(self.Get()->continueButton, true);
        };
        CallAfter(REVENGE_SECONDS, allowLeaving);
        SearchService().SendMatchRequestCancel([=](const Tzor::Client::Error&) { allowLeaving(); });
    });
    // The winner has no code to send. The loser first has the battle created and sends
    // START_REVENGE only when its code is known.
    if (isWinner)
        return Send(RevengeMessage::START_REVENGE);
    const auto onCreated = [self = Engine::Handle(this)](const std::string& code) {
        if (self)
            self.Get()->Send(RevengeMessage::START_REVENGE, code);
    };
    SearchService().DirectBattleRequest(Krel::SelectedDeckId(), onCreated, MatchAnswer());
}

// Counts the START_REVENGE messages of both sides, in either order. If the loser's comes first,
// the count is 1 and the code is stored. The winner's own message, which has no code, then makes
// it 2, and the winner joins with the stored code. The loser only counts, since their own request
// brings the match.
void RevengeOptionsController::OnRevengeStart(const std::string& code)
{
    if (playersReady >= 2)
        return;
    ++playersReady;
    if (!code.empty())
        matchCode = code;
    if (isWinner && state == State::READY_TO_FIGHT && playersReady == 2 && !matchCode.empty())
        SearchService().AcceptDirectBattleRequest(Krel::SelectedDeckId(), matchCode, MatchAnswer());
}

Tzor::Client::Answer<std::optional<KrelMatchFoundResponse>> RevengeOptionsController::MatchAnswer()
{
    return [self = Engine::Handle(this)](const Tzor::Client::Error& error,
                                         const std::optional<KrelMatchFoundResponse>& match) {
        // An error is passed on as "no match", so OnMatchFound has just two cases to handle.
        if (self)
            self.Get()->OnMatchFound(error ? std::nullopt : match);
    };
}

// Without a match, the countdown of AwaitOpponent goes on. The player can leave when it ends. A match that the server
// has begun just then still takes place.
void RevengeOptionsController::OnMatchFound(const std::optional<KrelMatchFoundResponse>& match)
{
    if (!match) {
        if (confirmPopup)
            confirmPopup.Get()->Close();
        return;
    }
    // Clears isSubscribed, which keeps a pending cancellation from unlocking the button again.
    // ShowStatus then stops the countdown, whose end would unlock it too. Only after both is the
    // button locked for good.
    Unsubscribe();
    ShowStatus("ID_REVENGE_ACCEPTED");
    AllowButton(continueButton, false);
    Krel::KrelData record = Krel::BuildDataFromResponse(*match, false);
    record.hubScreen = Tzor::Client::Model::HubScreens::BATTLE;
    Krel::UI::StartNextBattle(std::move(record));
}

void RevengeOptionsController::Send(const char* message, std::string code)
{
    MatchService().SendRevengeMessage({matchId, message, std::move(code)},
                                      [self = Engine::Handle(this)](const Tzor::Client::Error& error) {
                                          // A message that failed may never reach the opponent, so
                                          // the player needn't wait for a reply.
                                          if (error && self)
                                              AllowButton(self.Get()->continueButton, true);
                                      });
}

void RevengeOptionsController::AwaitOpponent(std::function<void()> onExpire)
{
    AllowButton(continueButton, false);
    SafeSetActive(timer, true);
    // Leaving is allowed before onExpire is called, so that onExpire can take it back, as the one
    // from OnFight does.
    const auto expire = [this, onExpire = std::move(onExpire)] {
        AllowButton(continueButton, true);
        RichTextExtension::Text(timer.Get()->timeLabel, Localize("ID_REVENGE_NOT_ACCEPTED"));
        onExpire();
    };
    if (timer)
        timer.Get()->Init(RevengeExpiry(), expire, Localize("ID_GLOBAL_WAITINGFOROPPONENT_TIMER"));
}

// Stops the countdown and shows a text in its place.
void RevengeOptionsController::ShowStatus(std::string_view key)
{
    if (auto* widget = timer.Get()) {
        widget->StopRoutines();
        RichTextExtension::Text(widget->timeLabel, Localize(key));
    }
}

void RevengeRequestPopupController::Init(Callback confirmed, Callback cancelled)
{
    onConfirm = std::move(confirmed);
    onCancel = std::move(cancelled);
    // Letting the time run out counts as a refusal.
    if (timer)
        timer.Get()->Init(
            RevengeExpiry(), [this] { OnCancel(); }, Localize("ID_REVENGE_ACCEPT_TIME_REMAINING"));
}

void RevengeRequestPopupController::Answer(Callback answer)
{
    // Only the first answer counts. A click or the end of the countdown while the popup is closing
    // is dropped.
    if (IsClosing())
        return;
    // `answer` is a copy, so it can still be called after closing, whatever becomes of the popup's
    // own callbacks.
    Close();
    if (answer)
        answer();
}

} // namespace UI
