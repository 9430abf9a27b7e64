// The rewards on the track of wins, which can be claimed once in each instance of a tournament.

#include "ui/events/tournaments/TournamentInfoController.h"
#include "ui/events/tournaments/TournamentOneTimeRewardTooltipController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

// Returns an empty string when there is no game data or no reward at that number of wins.
std::string TournamentInfoController::GetOneTimeRewardAtWins(int wins) const
{
    if (!data)
        return {};
    // The two lists run in parallel, so the place of a win count is also the place of its product.
    // With win counts {3, 6, 9}, wins = 6 gives index 1, while wins = 4 gives index 3, one past
    // the end.
    const size_t index = std::ranges::find(data->oneTimeRewardsAtWins, wins) - data->oneTimeRewardsAtWins.begin();
    // Taking the shorter length keeps the lookup in range if the lists differ: with three win
    // counts and two products, index 2 counts as no reward.
    const bool exists = index < std::min(data->oneTimeRewardsAtWins.size(), data->oneTimeRewardsProduct.size());
    return exists ? data->oneTimeRewardsProduct[index] : "";
}

bool TournamentInfoController::HasClaimableOneTimeRewardAtWins(int wins) const
{
    if (!HasOneTimeRewardAtWins(wins))
        return false;
    // winsClaimed holds one number for each tournament instance, so a claim in one instance leaves
    // the rewards of the next one open. No entry means that nothing has been claimed yet.
    const auto claimed = tournament->winsClaimed.find(tournament->instanceTournamentId);
    // A claim also covers the lower win counts: with 6 stored, the rewards at 3 and 6 are gone and
    // the one at 9 is still open.
    return claimed == tournament->winsClaimed.end() || claimed->second < wins;
}

// Each reward is a child of its pip on the track, so it stays there in every layout.
void TournamentInfoController::SetUpOneTimePips()
{
    // Pips are counted from 0 and wins from 1, so the pip at index 2 stands for the third win.
    for (int index = 0; index < std::ssize(progressPips); ++index) {
        if (!HasOneTimeRewardAtWins(index + 1))
            continue;
        if (auto* pip = UIPrefabsManager::Load<OneTimeRewardPip>(
                OneTimeRewardPip::TOURNAMENTS_ONE_TIME_REWARD_PIP_PREFAB, &progressPips[index].Get()->Object())) {
            pip->index = index;
            pip->onClaim = [this] { PlayResultsAnimation({}); };
            pip->SetReward(GetOneTimeRewardAtWins(index + 1));
            oneTimePips.emplace_back(pip);
        }
    }
    UpdateOneTimeRewards();
}

// With 3 wins and nothing claimed, the pip at 3 is CLAIMABLE and the one at 6 is IDLE. If 6 is
// already stored as claimed in this instance, the pip at 3 becomes CLAIMED_FILL and the one at 6
// CLAIMED_NO_FILL, since the current wins have not reached it.
void TournamentInfoController::UpdateOneTimeRewards()
{
    using State = OneTimeRewardPip::State;
    for (const auto& pip : oneTimePips) {
        const int wins = pip.Get()->index + 1;
        if (HasClaimableOneTimeRewardAtWins(wins))
            pip.Get()->SetState(wins == tournament->wins ? State::CLAIMABLE : State::IDLE);
        else
            pip.Get()->SetState(wins > tournament->wins ? State::CLAIMED_NO_FILL : State::CLAIMED_FILL);
    }
}

void TournamentInfoController::ShowOneTimeRewards()
{
    if (oneTimeRewardDimmer) // a reward is already on offer; claiming it calls FinishPresenting
        return;
    // The range check comes first because the routine uses wins - 1 as an index into progressPips;
    // at 0 wins there is no pip to point at.
    if (data && tournament->wins >= 1 && tournament->wins <= std::ssize(progressPips) &&
        HasClaimableOneTimeRewardAtWins(tournament->wins))
        StartRoutine(ShowOneTimeRewardsRoutine());
    else
        FinishPresenting();
}

Engine::Routine TournamentInfoController::ShowOneTimeRewardsRoutine()
{
    // Stored before the wait, so that another call of ShowOneTimeRewards during the half second
    // finds the dimmer and returns.
    oneTimeRewardDimmer = UIPrefabsManager::Load("Krel/Loading/DimmerBlocker");
    if (oneTimeRewardDimmer)
        WindowsManager::AddToCanvas(*oneTimeRewardDimmer.Get(), UILayer::DIALOGUE);
    co_await Engine::Seconds(0.5);

    // The tooltip's callbacks can run after this controller is gone, so they hold a Handle and
    // test it before use.
    const Engine::Handle self(this);
    const auto close = [self] {
        if (!self)
            return;
        self.Get()->CloseOneTimeRewardPrompt();
        self.Get()->UpdateOneTimeRewards();
    };
    const auto finish = [self] {
        if (self)
            self.Get()->FinishPresenting();
    };
    const int wins = tournament->wins;
    oneTimeRewardTooltip = TournamentOneTimeRewardTooltipController::Create({.wins = wins,
                                                                             .product = GetOneTimeRewardAtWins(wins),
                                                                             .claimable = true,
                                                                             .onClaim = close,
                                                                             .onComplete = finish});
    if (oneTimeRewardTooltip) {
        GlobalTooltipController::ShowStaticTooltip(oneTimeRewardTooltip.Get(), progressPips[wins - 1].Get()->Object(),
                                                   UILayer::DIALOGUE);
    } else {
        // With no tooltip there is nothing to click, so both steps run here in their usual order.
        // Otherwise the dimmer would stay up and FinishPresenting would not be called.
        close();
        finish();
    }
}

void TournamentInfoController::CloseOneTimeRewardPrompt()
{
    GlobalTooltipController::CloseTooltip(oneTimeRewardTooltip.Get());
    if (oneTimeRewardDimmer)
        WindowsManager::RemoveFromCanvas(*oneTimeRewardDimmer.Get());
}

} // namespace Krel::UI
