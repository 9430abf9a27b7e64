#pragma once
// A part of the screen after a battle between two players: arranges the revenge that the loser may ask for. The server
// sends each message to both players, including its sender.
//
// 1. The loser sends a request, and the winner accepts or declines it.
// 2. Both choose a deck. Then the loser creates a match and sends "start" with its code; the winner sends only "start".
// 3. When the winner has received both "start" messages, the winner joins the match.
//
// Each wait ends after ten seconds, and the player can then leave.

#include "engine/scene/Component.h"
#include "model/match/MatchFound.h"
#include "net/requests/Answer.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/widgets/TimerWidgetController.h"
#include "ui/framework/windows/WindowController.h"

namespace Tzor::Client::Model {
struct RevengeMessage;
}

namespace UI {

class RevengeOptionsController : public Engine::Component
{
public:
    enum class State
    {
        NONE,
        LOSER_WAITING_RESPONSE,
        WINNER_SUBMITTING_RESPONSE,
        WINNER_RESPONSE_SUBMITTED,
        DECK_SELECTION,
        READY_TO_FIGHT,
        TERMINAL,
    };

    void Init(bool won); // does nothing without a current match
    void DisableRevengeUI();
    State CurrentState() const { return state; }

    void OnRevengeClick();
    void OnContinueClick();

    template <class F> static void Fields(F& f)
    {
        f("revengeButton", &RevengeOptionsController::revengeButton);
        f("continueButton", &RevengeOptionsController::continueButton);
        f("timer", &RevengeOptionsController::timer);
        f.Method("OnRevengeClick", &RevengeOptionsController::OnRevengeClick);
    }

private:
    using Button = Engine::Handle<Tzor::Trevane::UI::ButtonBaseController>;

    void OnDestroy() override;
    void ConfigureDefaultState();
    void OnRevengeMessage(const Tzor::Client::Model::RevengeMessage& message);
    void OnRequest();
    void Respond(bool accept);
    void OnResponse(bool accepted);
    void DisplayDeckSelector();
    void OnFight();
    void OnRevengeStart(const std::string& code);
    void OnMatchFound(const std::optional<Tzor::Client::Model::KrelMatchFoundResponse>& match);

    void Send(const char* message, std::string code = {});
    Tzor::Client::Answer<std::optional<Tzor::Client::Model::KrelMatchFoundResponse>> MatchAnswer();
    void AwaitOpponent(std::function<void()> onExpire);
    void ShowStatus(std::string_view key);
    void Unsubscribe();

    Button revengeButton;
    Button continueButton;
    Engine::Handle<TimerWidgetController> timer;

    State state = State::NONE;
    std::string matchId; // the id of the match that has just ended
    std::string matchCode;
    int playersReady = 0;
    bool isWinner = false;
    bool isSubscribed = false;
    Engine::Handle<Krel::UI::WindowController> confirmPopup;
};

// Asks the winner for a revenge. It calls exactly one of its callbacks; if no answer comes in time, it declines.
class RevengeRequestPopupController : public Krel::UI::WindowController
{
public:
    static constexpr char PATH[] = "Krel/1.0_Battle/ConfirmRevengePopup";

    void Init(Callback confirmed, Callback cancelled);
    void OnConfirm() { Answer(onConfirm); }
    void OnCancel() { Answer(onCancel); }

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("timer", &RevengeRequestPopupController::timer);
        f.Method("OnConfirm", &RevengeRequestPopupController::OnConfirm);
        f.Method("OnCancel", &RevengeRequestPopupController::OnCancel);
    }

private:
    void Answer(Callback answer);

    Engine::Handle<TimerWidgetController> timer;
    Callback onConfirm;
    Callback onCancel;
};

} // namespace UI
