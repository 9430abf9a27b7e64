// A replay computes its match again, so it is right only while the same plays still have the same results. Each match
// therefore keeps the "gameplay_data_version" under which it was played, and neither the server nor the game shows a
// match of another version. That constant is a digest of the data that matches read and of how they end. When a change
// alters either, this test fails and prints the new version.

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/LoadContent.h"
#include "data/simulation/AISystemClientGameDataProvider.h"
#include "foundation/ConstantWrapper.h"
#include "simulation/AISystem.h"
#include "simulation/maths/AIHashCode.h"
#include "support/Folders.h"
#include "json/Json.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace Tzor::Client::Gamedata {

using GameplayCommon::CardTypes;
using Simulation::AISystem;

// Both sides play each card as soon as they have the mana for it, down every path in turn.
static uint64_t PlayEveryCard(const GamedataWrapper& gamedata)
{
    constexpr int TOWER_LEVEL = 15; // keeps the towers standing until the last card is played
    AISystem match(std::make_shared<AISystemClientGameDataProvider>(gamedata, "content"),
                   {.matchID = "every card", .isFTE = true});
    for (int slot : {0, 1})
        for (const auto& [tower, objective] :
             {std::pair("card_tower_king", 4), {"card_tower_arena", 1}, {"card_tower_arena", 2}})
            match.AddAISystemCommand(match.NewTowerCommand(slot, tower, TOWER_LEVEL, objective));
    uint64_t digest = 0;
    const auto tickUntil = [&](const auto& isDone) {
        do {
            match.Tick();
            match.LateTick();
        } while (match.ShouldTick() && !isDone());
        digest = digest * 31 + match.Digest();
    };
    int played = 0;
    for (const CardModel& card : gamedata.cards.items) {
        if (card.cardType == CardTypes::TOWER || card.cardType == CardTypes::SPANWED)
            continue;
        for (int slot : {0, 1}) {
            tickUntil([&] { return match.GetEnergy(slot) >= card.cost; });
            match.AddAISystemCommand(match.NewUseCardCommand(slot, 1 + played % 13, card.id, match.TotalTicks(), 0,
                                                             1500 + played * 2500 % 15000, 12500));
            ++played;
        }
    }
    const int end = match.TotalTicks() + AISystem::SecondsToTicks(30);
    tickUntil([&] { return match.TotalTicks() >= end; });
    EXPECT_TRUE(match.ShouldTick()) << "a king tower fell before the last card";
    return digest;
}

TEST(ReplayVersionTest, BelongsToTheRulesAndTheUnits)
{
    constexpr int RARE_RULES = 1; // to be raised when a change alters some matches, but not the one that is played here
    const auto gamedata = LoadGamedata(LoadContent(SourcePath("content")).gamedata);
    const std::string tables = Json::WriteText(gamedata->units) + Json::WriteText(gamedata->programs) +
                               Json::WriteText(gamedata->layouts) + Json::WriteText(gamedata->battleModes);
    const auto version =
        static_cast<uint32_t>(PlayEveryCard(*gamedata) * 31 + Simulation::AIHashCode(tables) + RARE_RULES);
    EXPECT_EQ(ConstantWrapper(*gamedata).GetGameplayDataVersion(), fmt::format("{:08x}", version))
        << "Matches go another way than before. If that is meant, put the new version in "
           "content/gamedata/constant.json.";
}

} // namespace Tzor::Client::Gamedata
