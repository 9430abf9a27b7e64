/*
 * Shows the result of a season and claims the gift that came with it. Init stores the gift and the
 * callback, marks the mail as read and fills the labels. ClaimGift sends the claim; once it is
 * granted, the popup gives its callback to the claim and closes, so that the caller goes on only
 * after the reward has been shown. If it fails, the popup stays open and the button works again.
 */
#include "ui/events/leagues/SeasonResultsPopupController.h"

#include "audio/AudioManager.h"
#include "data/gamedata/Leagues.h"
#include "data/notifications/NotificationsManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/services/Drops.h"
#include "net/services/GiftService.h"
#include "ui/events/EventHelpers.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/store/chests/ChestViews.h"

namespace Krel::UI {

using namespace Tzor::Client;
using Tzor::Trevane::UI::ButtonState;

static const Engine::ComponentClasses<SeasonResultsPopupController> seasonResultsClass;

void ClaimGiftReward(const Model::Gift& gift, RewardClaim claim)
{
    claim.chestId = gift.productId;
    claim.flying = GetGiftDrops(gift);
    // Begin() runs while the lambda is being made, so the chest id and the flying drops have to be
    // set before this call.
    ClientManager::Instance().Get<GiftService>().ClaimGift(
        gift, [answer = claim.Begin()](const Error& error, const Model::ClaimGiftResponse& reply) {
            answer(error, {.drops = reply.drops});
        });
}

void SeasonResultsPopupController::Init(const Model::Gift& seasonGift, Callback onComplete)
{
    gift = seasonGift;
    completion = std::move(onComplete);
    Tzor::Events::NotificationsManager::Instance().MarkAsRead(Tzor::Events::NotificationType::MAIL, gift.uid);
    // A gift may come without a payload; the labels then show the values of a default one.
    SetView(gift.payload.value_or(Model::GiftMessagePayload()));
    if (FindProductById(gift.productId))
        rewardIcon.Get()->SetSprite(GetChestPicture(gift.productId, true));
}

void SeasonResultsPopupController::SetView(const Model::GiftMessagePayload& result)
{
    rankingText.Get()->SetText(std::to_string(result.userRank));
    finalTrophiesText.Get()->SetText(TrophiesText(result.seasonTrophies));
    highestTrophiesText.Get()->SetText(TrophiesText(result.highestTrophies));

    const auto gamedata = Gamedata::CurrentGamedata();
    // The trophies from the season's end count here, not the player's present ones. The tier is
    // tried first and then the league; if neither fits, the label and icon stay as they are.
    if (const auto* tier = GetTierByTrophies(*gamedata, result.seasonTrophies)) {
        tierText.Get()->SetText(Tzor::Trevane::Localize(tier->locId));
        rankIcon.Get()->SetSprite(FindNamedIcon("icon_" + tier->id + "_small"));
    } else if (const auto* league = GetLeagueByTrophies(*gamedata, result.seasonTrophies)) {
        tierText.Get()->SetText(Tzor::Trevane::Localize(league->locId));
        rankIcon.Get()->SetSprite(FindNamedIcon("Leagues/" + league->id));
    }
}

void SeasonResultsPopupController::ClaimGift()
{
    AudioManager::PlayIdFromAudioBank("ui_fx_progress_bar_end");
    claimParticle.Get()->PlayEC();
    // Disabled before the request goes out, so a second tap can't claim the same gift again while
    // the answer is pending.
    claimButton.Get()->SetState(ButtonState::DISABLED);

    // The reward is still shown after this popup has closed, so the claim's owner is the WindowsManager.
    const Engine::Handle self(this);
    const auto onFailed = [self](const ResponseError&) {
        if (self)
            self.Get()->claimButton.Get()->SetState(ButtonState::ACTIVE);
    };
    // Shared by the two callbacks below. The popup may no longer exist when the reward has been
    // shown, so its completion is moved in here. It stays empty until the claim is granted.
    const auto onShown = std::make_shared<Callback>();
    const auto onGranted = [self, onShown] {
        // Comes before the check of the handle: the claim is granted whether or not the popup
        // still exists, and listeners need to know.
        Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
            Tzor::Trevane::GameEventsConstants::ON_SEASON_RESET);
        if (!self)
            return;
        *onShown = std::exchange(self.Get()->completion, nullptr);
        // The completion has just been moved out, so this passes on an empty callback and the
        // caller isn't told too early.
        self.Get()->Close();
    };
    ClaimGiftReward(gift, {.owner = WindowsManager::Existing(),
                           .origin = claimButton.Get()->Object().WorldPosition(),
                           .onFailed = onFailed,
                           .onGranted = onGranted,
                           .onShown = [onShown] {
                               // Empty if the popup had gone, or had already used up its callback,
                               // before the grant.
                               if (*onShown)
                                   (*onShown)();
                           }});
}

} // namespace Krel::UI
