/*
 * Runs the calendar of login rewards. OnStart locks the top bar's input, attaches the list and
 * fills both the level rewards and the days; SetUpDailyRewards then rebuilds the days whenever the
 * timer ends or a claim turns out to be outdated. A tap on the open day goes from the cell through
 * its config to ClaimReward, which asks the server, and a granted reward comes back through
 * OnRevealComplete, which stamps the cell and starts the wait for the next day.
 */
#include "ui/events/calendar/DailyLoginController.h"

#include "animation/ClipPlayer.h"
#include "audio/AudioManager.h"
#include "data/gamedata/Progression.h"
#include "data/gamedata/TableLookup.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/text/Culture.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/services/UserService.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/common/hub/DailyLogin.h"
#include "ui/events/EventHelpers.h"
#include "ui/events/EventInfoPopupController.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/lists/ScrollView.h"
#include "ui/store/cells/StoreItemCell.h"
#include "ui/store/rewards/RewardClaim.h"

namespace Krel::UI {

using namespace Tzor::Client;
using Tzor::Trevane::Localize;
using DayCell = DailyLoginCellController;

static const Engine::ComponentClasses<DailyLoginCellController, DailyLoginController> dailyLoginClasses;

void DailyLoginCellController::Init(const Config& newConfig)
{
    using Tzor::Trevane::UI::UIUtility;
    config = newConfig;
    dayText.Get()->SetText(Localize("ID_DAY_NUMBER", {std::to_string(config.day)}));
    // Init can run again on a cell that already shows a reward, so the old one is removed first. A
    // config without a drop leaves the container empty.
    UIUtility::ClearChildren(dropContainer.Get());
    if (auto* item = config.drop ? StoreItemCell::Create(*config.drop, dropContainer.Get()) : nullptr)
        UIUtility::ExpandToParent(dropContainer.Get(), &Engine::RectTransform::Of(item->Object()));
    Object().Get<Engine::ClipPlayer>()->Replay(config.animState);
}

void DailyLoginCellController::OnClickCell()
{
    // Only the open day can be claimed. The others explain why not: they are claimed already, or
    // their day is still to come.
    if (config.animState == ANIM_READY)
        return config.onClaim();
    GlobalCalloutsController::ShowMessage(
        Localize(config.animState == ANIM_CLAIMED ? "ID_ALREADY_CLAIMED" : "ID_LOGIN_TO_CLAIM"));
}

void DailyLoginCellController::OnRevealComplete()
{
    // Plays only the clip and the effect; the controller has already changed the state in the
    // list.
    Object().Get<Engine::ClipPlayer>()->Replay("DailySlotStamp");
    endFx.Get()->PlayEC();
}

void DailyLoginController::OnStart()
{
    WindowController::OnStart();
    if (GlobalTopBarController* bar = popupTopBar.Get()->TopBar())
        bar->ToggleStoreButtons(false);
    popupTopBar.Get()->LockInput(true);
    days.Attach<DayCell>(scrollView, "Krel/13.0_DailyLogin/DayCell",
                         [](DayCell& cell, const DayCell::Config& config, int) { cell.Init(config); });
    // Both functions below use the gamedata without checking it, so they must not run before it is
    // there.
    if (!Gamedata::CurrentGamedata())
        return;
    SetUpNextLevelRewards();
    SetUpDailyRewards();
}

void DailyLoginController::SetUpDailyRewards()
{
    using Tzor::Trevane::Culture;
    const auto culture = Culture::GetCultureInfo();
    const auto now = static_cast<int64_t>(LocalPlayer::ServerTime());
    // The month is named in UTC, not in the player's time zone, so near midnight at a month's end
    // it can differ from the player's own calendar.
    calendarHeader.Get()->SetText(
        culture ? Localize("ID_24_DAILYLOGIN_HEADER_FORMAT", {culture->FormatDate(now, "MMMM", Culture::Zone::UTC)})
                : Localize("ID_24_DAILYLOGIN_HEADER"));
    SetUpNextRewardGroup();

    const auto gamedata = Gamedata::CurrentGamedata();
    const int claimed = DailyLogin::ClaimsThisMonth();
    std::vector<DayCell::Config> configs;
    for (const auto& row : gamedata->dailyLoginRewards.items) {
        // With 4 days claimed and a claim possible, days 1 to 4 are claimed, day 5 is open and the
        // rest are idle. Once day 5 is claimed, day 6 stays idle until the next claim is possible.
        const bool isOpen = row.day == claimed + 1 && DailyLogin::HasClaimableReward();
        // The size is read before the new config is added, so it equals the index that this config
        // will have in the list.
        configs.push_back({row.day <= claimed ? DayCell::ANIM_CLAIMED
                           : isOpen           ? DayCell::ANIM_READY
                                              : DayCell::ANIM_IDLE,
                           row.day, GetRewardDrop(*gamedata, row, LocalPlayer::Stat().league), !row.chest.empty(),
                           [this, index = static_cast<int>(configs.size())] { ClaimReward(index); }});
    }
    days.SetItems(std::move(configs));
    // Indices begin at 0 and days at 1, so with 4 days claimed, index 4 is the cell of day 5. When
    // all 30 of 30 are claimed, the last cell, 29, is used.
    scrollView.Get()->Object().Get<Tzor::Trevane::UI::ScrollView>()->ScrollToIndex(
        std::min(claimed, days.CellCount() - 1), true);
}

void DailyLoginController::SetUpNextRewardGroup()
{
    const bool isClaimable = DailyLogin::HasClaimableReward();
    // The claim group and the timer take turns. When the timer ends, it rebuilds the days, which
    // calls this function again and brings the claim group back.
    SafeSetActive(claimRewardGroup, isClaimable);
    SafeSetActive(nextRewardTimer, !isClaimable);
    if (!isClaimable)
        nextRewardTimer.Get()->Init(
            DailyLogin::NextClaimTime(), [this] { SetUpDailyRewards(); }, Localize("ID_DAILY_NEXT_IN"));
}

void DailyLoginController::SetUpNextLevelRewards()
{
    const auto gamedata = Gamedata::CurrentGamedata();
    const Model::UserStat& stat = LocalPlayer::Stat();
    // At the highest level there is no next row, so the whole group is hidden.
    const auto* next = FindByPK(gamedata->playerExperience, stat.level + 1);
    SafeSetActive(levelRewardsGroup, next != nullptr);
    if (!next)
        return;
    nextLevelText.Get()->SetText(Localize("ID_REACH_LEVEL", {std::to_string(next->level)}));
    nextLevelRewardsText.Get()->SetText(Localize("ID_LEVEL_REWARDS", {std::to_string(next->level)}));
    currentLevel.Get()->SetText(std::to_string(stat.level));
    currentXpBar.Get()->Set(CompletedLevelPercentage(gamedata->playerExperience, stat.level, stat.xp),
                            fmt::format("{}/{}", stat.xp, next->xpReq));
    // The cells are added without clearing the container, so this function may run only once per
    // window.
    for (const ProductDrop& drop : GetLevelDrops(*gamedata, *next))
        StoreItemCell::Create(drop, levelRewardsContainer.Get());
}

void DailyLoginController::ClaimReward(int index)
{
    const DayCell::Config& day = days.Items().at(index);
    // The tap is still running inside the cell's own callback, which a rebuilt list could replace,
    // so the rebuild is put off until the call has returned.
    if (day.day != DailyLogin::ClaimsThisMonth() + 1) // a new month has begun, or another device took the reward
        return CallAfter(0, &DailyLoginController::SetUpDailyRewards);
    RewardClaim claim{
        .owner = this,
        .topBar = popupTopBar,
        .blocksInput = true,
        .origin = scrollView.Get()->CellAt(index)->Object().WorldPosition(),
    };
    const auto stamp = [this, index] { OnRevealComplete(index); };
    const auto lockBar = [this] { // a claim unlocks the bar when it ends, so lock it again
        popupTopBar.Get()->LockInput(true);
    };
    // If the reward can still be claimed, the days stay as they are. Otherwise it was taken
    // elsewhere, and the list is rebuilt to show that.
    claim.onFailed = [this, lockBar](const auto&) {
        lockBar();
        if (DailyLogin::HasClaimableReward())
            return; // the player can try again
        GlobalCalloutsController::ShowMessage(Localize("ID_ALREADY_CLAIMED"));
        SetUpDailyRewards();
    };
    claim.onShown = lockBar;
    // A chest is opened in front of the player, so its cell is stamped only after the reward has
    // been shown. Other rewards fly from the cell, which is stamped as soon as they are granted.
    if (day.isChest && day.drop) {
        claim.chestId = day.drop->key;
        claim.onShown = [=] {
            lockBar();
            stamp();
        };
    } else {
        if (day.drop)
            claim.flying = {*day.drop};
        claim.callout = Localize("ID_10_MAIL_CLAIMED");
        claim.onGranted = stamp;
    }
    // Begin() runs while the callback is being built, so the claim has begun before the request is
    // sent.
    ClientManager::Instance().Get<UserService>().CheckLoginRewards(
        [answer = claim.Begin()](const Error& error, const Model::CheckLoginRewardResponse& reply) {
            DailyLogin::UpdateDailyLoginNotifications();
            // An answer without an error but also without drops counts as a failure, so that
            // onFailed runs and no cell is stamped for nothing.
            answer(!error && reply.drops.empty() ? ResponseError() : error, {.drops = reply.drops});
        });
}

void DailyLoginController::OnRevealComplete(int index)
{
    DayCell::Config day = days.Items().at(index);
    day.animState = DayCell::ANIM_CLAIMED;
    // The list's item changes first, so that the cell is still claimed when it is filled again
    // later. The stamp is played only if the list has a cell for this index.
    days.Replace(index, std::move(day));
    if (auto* cell = dynamic_cast<DayCell*>(scrollView.Get()->CellAt(index)))
        cell->OnRevealComplete();
    AudioManager::PlayIdFromAudioBank("ui_purchase");
    SetUpNextRewardGroup();
}

void DailyLoginController::OnClickCalendarInfo()
{
    OpenEventInfo("daily_login", "ID_HEADER_DAILYREWARD");
}

} // namespace Krel::UI
