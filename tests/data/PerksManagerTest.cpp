/*
 * Checks how guild perks are worked out from the upgrades in the game data. The first two tests
 * pass a list of levels straight to the manager, while the last one goes through the shared
 * manager and a registered provider, to see that it keeps up with the data.
 */
#include "data/guild/PerksManager.h"
#include "data/gamedata/Gamedata.h"
#include "foundation/Providers.h"
#include "foundation/ServiceLocator.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using Krel::PerksManager;

TEST(PerksManager, KeepsOnlyWhatEachLevelAddsToTheOneBefore)
{
    const PerksManager manager(
        {{.level = 1, .freeChestQty = 2},
         {.level = 2, .expIncrease = 0.1f, .questItemsIncrease = {{"hc", "0.2"}}, .freeChestQty = 3},
         {.level = 3, .expIncrease = 0.1f, .questItemsIncrease = {{"hc", "0.2"}, {"sc", "x"}}},
         {.level = 4, .expIncrease = 0.05f, .questItemsIncrease = {{"hc", "0.3"}, {"sc", "0"}}},
         {.level = 5, .expIncrease = 0.08f}});
    std::vector<std::tuple<float, int, std::string>> added;
    // The key is noted only if the level adds exactly one item, so an empty string means none or
    // several.
    for (const PerksManager::GuildPerks& perks : manager.GetAllGuildPerks())
        added.emplace_back(perks.xpIncrease, perks.freeChestQty,
                           perks.questItemsIncrease.size() == 1 ? perks.questItemsIncrease[0].key : "");
    // A raised value is given whole, not as a difference: level 5 goes from 0.05 to 0.08 and shows
    // 0.08. Level 4 drops from 0.1 to 0.05 and shows 0. Items repeated unchanged are left out, as
    // "hc" is at level 3, and so is "sc" with "0". Level 1 shows nothing, despite its 2 chests.
    EXPECT_EQ(added, (decltype(added){{0, 0, ""}, {0.1f, 3, "hc"}, {0, 0, "sc"}, {0, 0, "hc"}, {0.08f, 0, ""}}));
    EXPECT_EQ(manager.GetPerksForLevel(6), nullptr);
}

TEST(PerksManager, TheLatestDiscountHolds)
{
    const PerksManager manager(
        {{.level = 3, .cardDiscount = 0.05f}, {.level = 4, .cardDiscount = 0.05f}, {.level = 6, .cardDiscount = 0.1f}});
    // Level 5 is not in the list and takes the discount of level 4, and level 7 that of level 6.
    // Before level 3 there is none.
    for (const auto& [level, discount] :
         {std::pair(0, 0.f), std::pair(2, 0.f), std::pair(5, 0.05f), std::pair(7, 0.1f)})
        EXPECT_EQ(manager.GetUserCardDiscount(level), discount) << level;
}

// When the server gets newer data, players go back to the title screen, and the same run of the program loads that
// data.
TEST(PerksManager, FollowsNewerGameData)
{
    using namespace Tzor::Client::Gamedata;
    using Tzor::Trevane::Services::IGamedataProvider;
    using Tzor::Trevane::Services::ServiceLocator;
    struct : IGamedataProvider
    {
        std::shared_ptr<const GamedataWrapper> Gamedata() const override { return gamedata; }
        bool Initialized() const override { return true; }
        std::shared_ptr<const GamedataWrapper> gamedata;
    } provider;
    ServiceLocator::Register<IGamedataProvider>(provider);
    // The provider stays the same and only its data changes. A manager that kept its first result
    // would still say 0.05 in the second round.
    for (const float discount : {0.05f, 0.2f}) {
        provider.gamedata =
            LoadGamedata(fmt::format(R"({{"guildperks": {{"items": [{{"id": 1, "card_dec": {}}}]}}}})", discount));
        EXPECT_EQ(PerksManager::Shared().GetUserCardDiscount(1), discount);
    }
    ServiceLocator::Unregister<IGamedataProvider>(provider);
}
