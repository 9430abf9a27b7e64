/*
 * Fills the rewards tab of an event with one cell for each range of ranks. The tab copies the
 * event's brackets from the game data, and the cell shows a bracket's ranks, medal and rewards.
 */
#include "ui/events/live/LiveEventTabRewards.h"

#include "data/gamedata/Leagues.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/CurrentGamedata.h"
#include "ui/events/EventHelpers.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

static const Engine::ComponentClasses<LiveEventRewardsCell, LiveEventTabRewards> liveEventRewardsClasses;

void LiveEventRewardsCell::Init(const LiveOpsEventRewardData& bracket)
{
    // Ranks 1 to 1 give "1", ranks 4 to 10 give "4 - 10".
    positionText.Get()->SetText(bracket.from == bracket.to ? std::to_string(bracket.from)
                                                           : fmt::format("{} - {}", bracket.from, bracket.to));
    const auto medal = FindMedal(bracket.from);
    positionIcon.Get()->SetSprite(medal);
    SafeSetActive(positionIcon, static_cast<bool>(medal));

    auto rewards = bracket.rewardItemList;
    // The product goes first, so it takes the first widget and is the last to be cut off when
    // there are too few widgets.
    if (!bracket.rewardProduct.empty())
        rewards.insert(rewards.begin(), {bracket.rewardProduct, "1"});
    ShowRewardDrops(dropWidgets, rewards);
}

void LiveEventTabRewards::Init(const LiveOpsEvent& liveEvent)
{
    std::vector<LiveOpsEventRewardData> brackets;
    if (const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata())
        for (const auto* bracket : GetRewardsForEventId(*gamedata, LiveOpsEventsManager::GetEventData(liveEvent).id))
            brackets.push_back(*bracket);
    rewardsList.Attach<LiveEventRewardsCell>(scrollView, "Krel/14.0_Events/EventRewardsCell",
                                             [](auto& cell, const auto& bracket, int) { cell.Init(bracket); });
    rewardsList.SetItems(std::move(brackets));
}

} // namespace Krel::UI
