#pragma once
// How far the player has come in their tournament: wins, losses, the prize so far and the time that is left. It
// presents the result of the match that they come back from, offers the one-time rewards, and completes the run on this
// device when the time is up. It is on the object of TournamentMainController.

#include "ui/events/EventCountdown.h"
#include "ui/events/tournaments/OneTimeRewardPip.h"
#include "ui/events/tournaments/TournamentHelpers.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/widgets/ProgressPipController.h"
#include "ui/framework/widgets/UIAnimEventController.h"

namespace Krel::UI {

class GlobalTooltipController;

class TournamentLossPipController : public Engine::Component
{
public:
    static constexpr char ANIM_LOSS[] = "TournamentLoss";

    void ToggleIcon(bool on); // shows or hides the icon without an animation
    void PlayLoss();

    template <class F> static void Fields(F& f) { f("lossAnim", &TournamentLossPipController::lossAnim); }

private:
    Engine::Handle<Engine::ClipPlayer> lossAnim;
};

class TournamentInfoController : public Engine::Component
{
public:
    using Callback = std::function<void()>;

    static constexpr char ANIM_NEXT_WIN[] = "TournamentsNextWinUpdate";
    static constexpr char ANIM_TOASTER_INTRO[] = "TournamentsShowToastr";

    // Presents the last match if the player hasn't seen its result yet, and then the one-time reward for their wins.
    // The callback may be empty. It is called once, even if the player leaves the screen.
    void PlayResultsAnimation(Callback onComplete);

    template <class F> static void Fields(F& f)
    {
        using This = TournamentInfoController;
        f("tournamentName", &This::tournamentName);
        f("wins", &This::winsText);
        f("progressText", &This::progressText);
        f("currentCurrency", &This::currentCurrency);
        f("currentCards", &This::currentCards);
        f("nextCurrency", &This::nextCurrency);
        f("nextCards", &This::nextCards);
        f("prizeCurrency", &This::prizeCurrency);
        f("prizeCards", &This::prizeCards);
        f("tournamentTimer", &This::tournamentTimer);
        f("icon", &This::icon);
        f("bgIcon", &This::bgIcon);
        f("winsAnim", &This::winsAnim);
        f("winsAnimController", &This::winsAnimController);
        f("nextWinAnim", &This::nextWinAnim);
        f("buttonGroupAnim", &This::buttonGroupAnim);
        f("progressContainer", &This::progressContainer);
        f("lossContainer", &This::lossContainer);
        f("battleButton", &This::battleButton);
        f("claimButton", &This::claimButton);
    }

private:
    enum class Result
    {
        NONE,
        WIN,
        LOSS,
    };

    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

    void OnTournamentExpired();

    Result TakeLastResult() const;
    void SetUpInfo();
    void SetUpPrizes();
    void ShowScore(int wins, int losses);
    void ShowProgressText(int wins);
    void ShowClaimButton(bool shown); // if false, shows a disabled battle button instead
    Engine::Routine Present();
    Engine::Routine AnimateWin();
    void FinishPresenting();

    // Defined in TournamentInfoControllerOneTimeRewards.cpp.
    bool HasOneTimeRewardAtWins(int wins) const { return !GetOneTimeRewardAtWins(wins).empty(); }
    std::string GetOneTimeRewardAtWins(int wins) const; // the id of a product; empty if these wins have no reward
    bool HasClaimableOneTimeRewardAtWins(int wins) const;
    void SetUpOneTimePips();
    void UpdateOneTimeRewards();
    void ShowOneTimeRewards();
    Engine::Routine ShowOneTimeRewardsRoutine();
    void CloseOneTimeRewardPrompt();

    // The template sets all of these, so none of them is null.
    Engine::Handle<Engine::Label> tournamentName;
    Engine::Handle<Engine::Label> winsText;
    Engine::Handle<Engine::Label> progressText;
    Engine::Handle<Engine::Label> currentCurrency;
    Engine::Handle<Engine::Label> currentCards;
    Engine::Handle<Engine::Label> nextCurrency;
    Engine::Handle<Engine::Label> nextCards;
    Engine::Handle<Engine::Label> prizeCurrency;
    Engine::Handle<Engine::Label> prizeCards;
    Engine::Handle<EventCountdown> tournamentTimer;
    Engine::Handle<Engine::Image> icon;
    Engine::Handle<Engine::Image> bgIcon;
    Engine::Handle<Engine::ClipPlayer> winsAnim;
    Engine::Handle<::UI::UIAnimEventController> winsAnimController;
    Engine::Handle<Engine::ClipPlayer> nextWinAnim;
    Engine::Handle<Engine::ClipPlayer> buttonGroupAnim;
    Engine::Handle<Engine::SceneObject> progressContainer;
    Engine::Handle<Engine::SceneObject> lossContainer;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> battleButton;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> claimButton;

    std::shared_ptr<Tournament> tournament; // shared with TournamentManager
    TournamentDataPtr data;                 // while it is null, nothing is shown
    TournamentConfig tournamentConfig;      // empty if the server no longer lists the tournament, which is then over

    std::vector<Engine::Handle<ProgressPipController>> progressPips;
    std::vector<Engine::Handle<TournamentLossPipController>> lossPips;
    std::vector<Engine::Handle<OneTimeRewardPip>> oneTimePips;
    Engine::Handle<Engine::SceneObject> oneTimeRewardDimmer; // shown while a reward is offered
    Engine::Handle<GlobalTooltipController> oneTimeRewardTooltip;

    bool hasStarted = false;
    Result pendingResult = Result::NONE; // of the last match; the score leaves it out until it is presented
    Engine::RoutineHandle presenting;
    std::vector<Callback> whenPresented;
};

} // namespace Krel::UI
