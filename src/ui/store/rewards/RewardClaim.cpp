#include "ui/store/rewards/RewardClaim.h"

#include "foundation/Neighbour.h"
#include "net/neighbours/ICards.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/windows/HeldLoadingView.h"
#include "ui/store/reveal/TreasureRevealController.h"

namespace Krel::UI {

namespace {

void LockClaimBar(const RewardClaim& claim, bool locked)
{
    if (PopupTopBarContainer* bar = claim.topBar.Get()) {
        bar->LockUpdates(locked, true);
        bar->LockInput(locked);
    } else {
        GlobalHudController::LockTopBar(locked);
    }
}

void FinishClaim(const RewardClaim& claim)
{
    LockClaimBar(claim, false);
    if (claim.owner && claim.onShown)
        claim.onShown();
}

void FlyClaimedDrops(const RewardClaim& claim, const std::vector<ProductDrop>& drops)
{
    if (drops.empty())
        return FinishClaim(claim);
    const auto blocker = claim.blocksInput ? std::optional(HeldLoadingView(LoadingViewType::INVISIBLE)) : std::nullopt;
    const auto fly = [claim, blocker, configs = DropFx::CreateFxConfigsForDrops(drops)] {
        const auto done = [claim, blocker] {
            if (blocker)
                blocker->Release();
            FinishClaim(claim);
        };
        if (claim.topBar)
            DropFx::ShowFXForDrops(claim.topBar.Get(), configs, claim.origin, done);
        else
            DropFx::ShowFXForDrops(configs, claim.origin, done);
    };
    if (claim.callout.empty())
        fly();
    else
        GlobalCalloutsController::ShowCallout(claim.callout, {.worldPosition = claim.origin, .onComplete = fly});
}

void ShowClaimedDrops(const RewardClaim& claim, const std::vector<ProductDrop>& drops)
{
    if (claim.chestId.empty() || drops.empty())
        return FlyClaimedDrops(claim, claim.flying.empty() ? drops : claim.flying);
    TreasureRevealController::Open({.treasures = drops,
                                    .onComplete =
                                        [claim] {
                                            DropFx::ShowAllBut(claim.flying, claim.topBar.Get());
                                            FlyClaimedDrops(claim, claim.flying);
                                        },
                                    .chestId = claim.chestId,
                                    .tournamentWins = claim.tournamentWins,
                                    .tournamentName = claim.tournamentName});
}

} // namespace

Tzor::Client::Answer<Tzor::Client::Model::ProductDropWrapper> RewardClaim::Begin() const
{
    Tzor::Client::Neighbour<Tzor::Client::ICards>().StorePreviousCardIds();
    LockClaimBar(*this, true);
    return
        [claim = *this, waiting = HeldLoadingView(waitingView)](const Tzor::Client::Error& error, const auto& reply) {
            waiting.Release();
            if (error) {
                LockClaimBar(claim, false);
                if (claim.owner && claim.onFailed)
                    claim.onFailed(*error);
                return;
            }
            if (claim.owner && claim.onGranted)
                claim.onGranted();
            ShowClaimedDrops(claim, reply.drops.value_or(std::vector<ProductDrop>()));
        };
}

} // namespace Krel::UI
