/*
 * Checks what the player's gems and energy come to: quantities, descriptions, badges and refill
 * times. The rules for energy arrive with the login, so results differ before and after LogInWith.
 */
#include "../../data/player/PlayerTest.h"
#include "extras/data/Energy.h"
#include "extras/data/Gems.h"

using namespace Tzor::Client;

using GemsAndEnergy = PlayerTest;

TEST_F(GemsAndEnergy, GemsDescribeThemselves)
{
    // Each tier doubles the one before, so tier 4 takes 8. Tier 0 takes none, and high tiers stop
    // at 2 to the 30th, which still fits an int.
    for (const auto& [tier, quantity] : std::vector<std::pair<int, int>>{{0, 0}, {1, 1}, {4, 8}, {99, 1 << 30}})
        EXPECT_EQ(Gamedata::GetCommonGemQuantity({.tier = tier}), quantity) << tier;
    EXPECT_EQ(Gamedata::GetStatsText({.health = 2, .luck = 5}), "Health: 2\nCrit Rate: 5\n");
    EXPECT_EQ(Gamedata::GetStatsText({}), "");
}

TEST_F(GemsAndEnergy, BadgesGemsThatCanBeMade)
{
    Own(R"([{"id":"dust","qty":3}])");
    LogInWith();
    Gamedata::UpdateGemNotifications(inventory);
    EXPECT_EQ(badges.GetNotificationsCountForID(Tzor::Events::NotificationType::GEM_CRAFTING, "ruby"), 1);
    inventory.TakeRecipe("dust");
    // The update also has to take back a badge once the dust is used up.
    Gamedata::UpdateGemNotifications(inventory);
    EXPECT_EQ(badges.GetNotificationsCountForID(Tzor::Events::NotificationType::GEM_CRAFTING, "ruby"), 0);
}

TEST_F(GemsAndEnergy, EnergyRefillsWithTime)
{
    const auto free = [](double recoveryTime) {
        return Model::GetFreeEnergyAvailable({.recoveryTime = recoveryTime, .maximum = 5}, 1000);
    };
    EXPECT_EQ(free(1090), 5) << "without a period nothing is ever missing";
    LogInWith();
    // At a period of 60 seconds, 90 seconds to go mean two missing points, as a begun one counts
    // in full. The next arrives in 90 - 60 = 30.
    EXPECT_EQ(free(1090), 3);
    EXPECT_EQ(free(900), 5);
    const Model::EnergyInfo energy{.recoveryTime = 1090, .maximum = 5, .extra = 1};
    EXPECT_EQ(Model::GetEnergyLeft(energy, 1000), 4);
    EXPECT_EQ(Model::GetTimeForNextEnergyPoint(energy, 1000), 30);
    EXPECT_EQ(Model::GetTimeForNextEnergyPoint(energy, 1060), 0) << "the extra point fills it";
}
