/*
 * Shows the state of the current tournament run and plays the change that the last match made to
 * it. OnCreate takes the shared tournament, and OnStart takes the match result and draws the score
 * as it was before that match. PlayResultsAnimation starts the Present routine, which animates the
 * difference, brings in the claim button if the run is over and then turns to the one-time
 * rewards. If the page is disabled before that, OnDisable jumps to the final state and calls the
 * waiting callbacks.
 */
#include "ui/events/tournaments/TournamentInfoController.h"

#include "animation/AnimatorExtension.h"
#include "audio/AudioManager.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "modes/MenuMode.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/windows/LoadingLayerController.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

namespace AnimatorExtension = Tzor::Trevane::AnimatorExtension;

static const Engine::ComponentClasses<TournamentLossPipController, TournamentInfoController> tournamentInfoClasses;

// Pips that fail to load are left out, so the list can be shorter than count. Code that picks a
// pip by a number of wins or losses must compare with the size of the list first.
template <class Pip>
static std::vector<Engine::Handle<Pip>> MakePips(std::string_view path, int count, Engine::SceneObject* container)
{
    std::vector<Engine::Handle<Pip>> pips;
    for (int index = 0; index < count; ++index)
        if (Pip* pip = UIPrefabsManager::Load<Pip>(path, container))
            pips.emplace_back(pip);
    return pips;
}

void TournamentLossPipController::ToggleIcon(bool on)
{
    // Samples the loss clip at its end to show the icon and at 0 to hide it. Without a player or a
    // clip, nothing happens.
    if (const Engine::ClipState* clip = lossAnim ? lossAnim.Get()->State(ANIM_LOSS) : nullptr)
        AnimatorExtension::SampleAtTime(lossAnim.Get(), ANIM_LOSS, on ? clip->Length() : 0);
}

void TournamentLossPipController::PlayLoss()
{
    if (!lossAnim)
        return;
    AudioManager::PlayIdFromAudioBank("ui_tournamentloss");
    lossAnim.Get()->Play(ANIM_LOSS);
}

void TournamentInfoController::OnCreate()
{
    const TournamentManager* manager = TournamentManager::Existing();
    if (!manager || !manager->Tournament())
        return;
    // This is the manager's own object, not a copy, so a change to it here is seen by the manager
    // too.
    tournament = manager->Tournament();
    data = FindTournamentData(tournament->activeTournamentId);
    if (const TournamentConfig* instance = manager->GetTournamentConfigForCurrentInstance())
        tournamentConfig = *instance;
}

void TournamentInfoController::OnEnable()
{
    if (!tournament)
        return;
    tournamentTimer.Get()->Show(tournamentConfig.startTime, tournamentConfig.endTime, [this](EventState state) {
        if (state == EventState::COMPLETE)
            OnTournamentExpired();
    });
    UpdateOneTimeRewards();
}

void TournamentInfoController::OnStart()
{
    // Set even if there is no data, or else Present would wait for it without end.
    hasStarted = true;
    if (!data)
        return;
    // Has to come before SetUpInfo, which leaves the pending result out of the score.
    pendingResult = TakeLastResult();
    // The run is over, but the claim button would give away the result, so it is held back until
    // the result is presented.
    if (pendingResult != Result::NONE && tournament->completed)
        ShowClaimButton(false);
    SetUpInfo();
    // With a result pending, Present shows these after the animation.
    if (pendingResult == Result::NONE)
        ShowOneTimeRewards();
}

// A result that hasn't been presented when the player leaves the page won't be presented later. So this shows the new
// score and the button that claims the prize at once, without an animation.
void TournamentInfoController::OnDisable()
{
    // A pending result implies that data was found, as OnStart takes the result after that check.
    // The score can therefore be shown here without another one.
    if (std::exchange(pendingResult, Result::NONE) != Result::NONE && claimButton) {
        ShowScore(tournament->wins, tournament->losses);
        if (tournament->completed)
            ShowClaimButton(true);
    }
    CloseOneTimeRewardPrompt();
    FinishPresenting();
}

void TournamentInfoController::OnTournamentExpired()
{
    // Broadcasts just when the run changes to completed. If it had already ended through its wins
    // or losses, the message isn't sent.
    if (!std::exchange(tournament->completed, true))
        Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
            Tzor::Trevane::GameEventsConstants::ON_CURRENT_TOURNAMENT_TIMER_ENDED);
}

TournamentInfoController::Result TournamentInfoController::TakeLastResult() const
{
    using Tzor::Client::Model::GameResults;
    const auto menu = MenuMode::CurrentConfig();
    if (!menu || !menu->MatchResponse || !menu->MatchResponse->isTournament)
        return Result::NONE;
    // Clears the response in the shared menu config, so that the same match isn't presented again
    // when the page is next made.
    menu->MatchResponse = nullptr;
    // Requiring at least one win keeps the score before the match from becoming -1, and so does
    // the check of the losses below. Any other outcome counts as no result.
    if (menu->GameResults == GameResults::PLAYER_WIN && tournament->wins >= 1)
        return Result::WIN;
    return menu->GameResults == GameResults::OPPONENT_WIN && tournament->losses >= 1 ? Result::LOSS : Result::NONE;
}

void TournamentInfoController::SetUpInfo()
{
    tournamentName.Get()->SetText(Tzor::Trevane::Localize(data->nameLocId));
    ShowTournamentIcons(*data, icon, bgIcon);
    lossPips =
        MakePips<TournamentLossPipController>("Krel/10.0_Tournament/LossPip", data->maxLosses, lossContainer.Get());
    progressPips =
        MakePips<ProgressPipController>("Krel/10.0_Tournament/ProgressPip", data->maxWins, progressContainer.Get());
    // Each comparison counts as 1 or 0. With 4 wins, 1 loss and a pending WIN, this shows 3 wins
    // and 1 loss.
    ShowScore(tournament->wins - (pendingResult == Result::WIN), tournament->losses - (pendingResult == Result::LOSS));
    SetUpOneTimePips();
    SetUpPrizes();
}

// Fills the labels of all prizes. Those of the current and the next prize are visible during the run. The run may end
// while the page is open; then TournamentMainController shows those of the final prize.
void TournamentInfoController::SetUpPrizes()
{
    ShowTournamentPrize(*data, tournament->wins, currentCurrency, currentCards);
    // At 3 wins, the current prize is the one for 3 and the next the one for 4. A completed run
    // has no next prize.
    if (!tournament->completed)
        ShowTournamentPrize(*data, tournament->wins + 1, nextCurrency, nextCards);
    ShowTournamentPrize(*data, tournament->wins, prizeCurrency, prizeCards);
}

void TournamentInfoController::ShowScore(int wins, int losses)
{
    winsText.Get()->SetText(std::to_string(wins));
    ShowProgressText(wins);
    // With 3 wins, the pips at index 0 to 2 are on and the rest are off. The losses work in the
    // same way.
    for (int index = 0; index < std::ssize(progressPips); ++index)
        progressPips[index].Get()->ToggleBar(index < wins);
    for (int index = 0; index < std::ssize(lossPips); ++index)
        lossPips[index].Get()->ToggleIcon(index < losses);
}

void TournamentInfoController::ShowProgressText(int wins)
{
    progressText.Get()->SetText(
        Localize("ID_TOURNAMENT_PROGRESS", {std::to_string(wins), std::to_string(data->maxWins)}));
}

void TournamentInfoController::ShowClaimButton(bool shown)
{
    if (const Engine::ClipState* clip = buttonGroupAnim.Get()->State(ANIM_TOASTER_INTRO))
        AnimatorExtension::SampleAtTime(buttonGroupAnim.Get(), ANIM_TOASTER_INTRO, shown ? clip->Length() : 0);
    // The battle button is off in both cases, since this is called just for completed runs.
    battleButton.Get()->interactable = false;
    claimButton.Get()->interactable = shown;
}

void TournamentInfoController::PlayResultsAnimation(Callback onComplete)
{
    if (onComplete)
        whenPresented.push_back(std::move(onComplete));
    // On an inactive page nothing would be animated, so the callbacks are called at once. If a
    // routine is already running, the new callback simply joins the list.
    if (!IsActive())
        FinishPresenting();
    else if (!presenting.IsRunning())
        presenting = StartRoutine(Present());
}

Engine::Routine TournamentInfoController::Present()
{
    // The call may come before OnStart, which is where pendingResult gets its value.
    co_await Engine::Wait::IfNot([this] { return hasStarted; });
    if (pendingResult != Result::NONE) {
        // Lives until the end of this block, so input is free again before the one-time rewards
        // are offered.
        const std::shared_ptr<void> inputBlock =
            WindowsManager::Instance()->LoadingLayer()->Hold(LoadingViewType::INVISIBLE);
        // The second loss belongs to the pip at index 1. Its animation isn't awaited, whereas a
        // win is played to its end.
        if (pendingResult == Result::WIN)
            co_await AnimateWin();
        else if (tournament->losses <= std::ssize(lossPips))
            lossPips[tournament->losses - 1].Get()->PlayLoss();
        if (tournament->completed) {
            // The button group slides in first, and the claim button can be pressed after that.
            co_await AnimatorExtension::PlayWithCallback(buttonGroupAnim, ANIM_TOASTER_INTRO);
            ShowClaimButton(true);
        }
        // Cleared last, so that OnDisable still finds the result if the player leaves during an
        // animation.
        pendingResult = Result::NONE;
    }
    ShowOneTimeRewards();
}

Engine::Routine TournamentInfoController::AnimateWin()
{
    const int wins = tournament->wins;
    // Registered before the animation plays, so its event can't be missed. The number changes at
    // the moment the clip chooses, not at the start.
    winsAnimController.Get()->RegisterCallback([this, wins](const std::string& event) {
        if (event == "ChangeText")
            winsText.Get()->SetText(std::to_string(wins));
    });
    winsAnim.Get()->Play();
    if (!tournament->completed)
        nextWinAnim.Get()->Replay(ANIM_NEXT_WIN);
    // The third win fills the pip at index 2. If there is no pip for this win, the fill is skipped
    // and the text below still changes.
    if (wins <= std::ssize(progressPips)) {
        const Engine::Awaited<> filled;
        progressPips[wins - 1].Get()->PlayFill(filled);
        co_await filled;
    }
    // The progress text follows after the pip is full.
    ShowProgressText(wins);
}

void TournamentInfoController::FinishPresenting()
{
    // The list is emptied before the calls, so each callback runs once, and one that asks for
    // another presentation adds to a new list instead of the one being walked.
    for (const Callback& callback : std::exchange(whenPresented, {}))
        callback();
}

} // namespace Krel::UI
