#pragma once
// The course of every claim of rewards: the top bar is locked, the server is asked, the drops come out of a chest or
// fly to where they belong, and the bar is unlocked. A screen sets the details, and passes what Begin returns to the
// function that asks the server:
//
//     const RewardClaim claim{.owner = this, .chestId = chest->id, .onShown = [this] { Next(); }};
//     products.CallBuyProduct(chest, true, {}, claim.Begin());
//
// Whatever fails or is closed meanwhile, the bar is unlocked in the end and shows the server's amounts, and no loading
// view stays. The functions may be empty, and may use `this`: they aren't called once the owner has gone. Main thread
// only.

#include "net/requests/Answer.h"
#include "ui/framework/windows/LoadingViewType.h"
#include "ui/store/rewards/DropFx.h"

namespace Krel::UI {

struct RewardClaim
{
    using Callback = std::function<void()>;

    Engine::Handle<Engine::Tracked> owner{};
    Engine::Handle<PopupTopBarContainer> topBar{}; // the bar into which gains fly; null: the HUD's
    LoadingViewType waitingView = LoadingViewType::SERVER;

    // The id of the chest in which the reply's drops are revealed. Without a chest, the drops fly.
    std::string chestId{};
    int tournamentWins = 0;
    std::string tournamentName{};

    std::vector<ProductDrop> flying{}; // what flies in place of the reply's drops, or after their reveal
    bool blocksInput = false;          // nothing can be touched until all has flown in
    glm::vec3 origin{};                // where the flight begins, in the world
    std::string callout{};             // shown at the origin before anything flies

    std::function<void(const Tzor::Client::ResponseError&)> onFailed{}; // needn't show the error to the player
    Callback onGranted{};                                               // called before anything is shown
    Callback onShown{};                                                 // called at the end, even if nothing was shown

    // Locks the bar, and notes which cards the player has, so that new ones can be announced. The returned answer must
    // be called exactly once. If the server's reply has another type, pass it the drops alone:
    // `answer(error, {.drops = reply.drops})`.
    Tzor::Client::Answer<Tzor::Client::Model::ProductDropWrapper> Begin() const;
};

} // namespace Krel::UI
