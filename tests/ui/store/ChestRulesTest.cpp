// What chests cost, which one is shown, and how their drops are counted.

#include "ui/store/chests/ChestArt.h"
#include "ui/store/chests/ChestSlotController.h"
#include "ui/store/reveal/RevealPlan.h"
#include "ui/store/rewards/DropFx.h"

#include <gmock/gmock.h>

namespace Krel::UI {

using Tzor::Client::Consumables::Types;

TEST(ChestRules, ThePriceFallsWithTheTimeThatIsLeft)
{
    struct Case
    {
        float hours;
        int countdown;
        int price;
    };
    constexpr int NOW = 1'800'000'000;
    // With 5400 of 10800 seconds left, the price is half of 60, and a single second rounds up to
    // 1. A countdown of 0 costs the full price, while one in the past is free. More time than the
    // full span still costs 60, and a span of 0 hours must not be divided by.
    for (const Case& each : {Case{3, 0, 60}, Case{3, NOW + 10800, 60}, Case{3, NOW + 5400, 30}, Case{3, NOW + 1, 1},
                             Case{3, NOW - 500, 0}, Case{3, NOW + 99999, 60}, Case{0, NOW + 5, 60}, Case{0, NOW, 0}}) {
        ChestSlotConfig slot;
        slot.countdown = each.countdown;
        slot.product = std::make_shared<Tzor::Client::Model::Product>();
        slot.product->price = 60;
        slot.product->tokenRefresh = each.hours;
        EXPECT_EQ(GetScalingEmeraldCost(slot, NOW), each.price) << each.hours << " h, " << each.countdown - NOW;
    }
    // A slot without a product costs nothing.
    EXPECT_EQ(GetScalingEmeraldCost({}, NOW), 0);
}

TEST(ChestRules, TheFirstKindThatAnIdContainsChoosesTheChest)
{
    // Matching heeds case, so Gold falls back to 1 just as an empty id does.
    for (const auto& [id, number] : std::vector<std::pair<const char*, int>>{
             {"quest_silver_2", 14}, {"gold_quest", 3}, {"super_magical", 6}, {"tournament", 12}, {"Gold", 1}, {"", 1}})
        EXPECT_EQ(GetToasterNumber(id), number) << id;
    // The way there and back must give the same number, so no id may contain a kind that is tried
    // before its own.
    for (int number = 1; number <= 23; ++number)
        EXPECT_EQ(GetToasterNumber(GetToasterIdFromNumber(number)), number);
    EXPECT_EQ(GetToasterIdFromNumber(24), "bronze");
    EXPECT_EQ(GetChestArt("store_chest_moon_3"), "moon");
}

TEST(ChestRules, DropsMergeAndEachCountsOnFromTheOneBefore)
{
    const std::vector<TreasureConfig> drops = {{Types::CARD, "wasp", 4, 0, 1, 20},
                                               {Types::SOFT_CURRENCY, "sc", 100},
                                               {Types::CARD, "toad", 9},
                                               {Types::SOFT_CURRENCY, "", 50},
                                               {Types::CARD, "wasp", 4, 0, 1, 20}};
    // The owned amounts already include the drops, so start counts are found by going back: 1190
    // less 150 of currency and less 20 for the surplus of each wasp drop is 1000. Sorted, the
    // currency counts first, to 1150, and the wasps' 40 follow.
    const auto owned = [](const TreasureConfig& treasure) { return treasure.type == Types::CARD ? 8 : 1190; };

    const auto sorted = PlanReveal(drops, true, owned);
    ASSERT_EQ(sorted.size(), 3U);
    EXPECT_EQ(std::pair(sorted[0].startCount, sorted[0].EndCount()), std::pair(1000, 1150));
    EXPECT_EQ(std::pair(sorted[1].startCount, sorted[1].EndCount()), std::pair(0, 8));
    EXPECT_EQ(sorted[1].treasure.overflowQty, 2);
    EXPECT_EQ(sorted[1].softCurrencyBefore, 1150);
    EXPECT_EQ(sorted[2].startCount, 0) << "never below 0";

    // In the given order the wasps come first, so their 40 raise the currency to 1040 before its
    // own count begins.
    const auto asGiven = PlanReveal(drops, false, owned);
    ASSERT_EQ(asGiven.size(), 3U);
    EXPECT_EQ(asGiven[0].softCurrencyBefore, 1000);
    EXPECT_EQ(asGiven[1].startCount, 1040);
}

TEST(ChestRules, CurrenciesFlyAndAllElseIsCalledOut)
{
    // For a RECIPE the id decides about the sprite: the tournament token gets one, the chest none.
    const auto effect = [](Types type, std::string id) {
        Consumable reward;
        reward.id = std::move(id);
        reward.type = type;
        reward.quantity = 5;
        reward.name = "Thing";
        return DropFx::CreateFxConfigForConsumable(reward);
    };
    EXPECT_EQ(effect(Types::HARD_CURRENCY, "hc").fxType, FXStatType::HARD_CURRENCY);
    EXPECT_EQ(effect(Types::SOFT_CURRENCY, "").calloutText, "");
    EXPECT_EQ(effect(Types::CARD, "wasp").calloutText, R"(<sprite="currency" index=15> + 5 Thing)");
    EXPECT_EQ(effect(Types::RECIPE, "tournament_token_1").calloutText, R"(<sprite="currency" index=4> + 5 Thing)");
    EXPECT_EQ(effect(Types::RECIPE, "pvp_chest_bark_1").calloutText, "+ 5 Thing");
    EXPECT_EQ(effect(Types::TEAM_XP, "").calloutText, "+ 5 Thing");
}

} // namespace Krel::UI
