/*
 * Checks how a deck is dealt into a tray of four cards, one next card and a queue, and how cards
 * move between them. UseCard empties a tray slot and puts the card at the end of the queue;
 * LoadCard fills the gap from the next card and draws a new next card from the front of the queue.
 * The special card is kept apart from this cycle. LogInfo shows the whole state as text, which
 * most checks compare.
 */
#include "simulation/match/AICardLoadout.h"

#include "simulation/data/GameDataCache.h"
#include "simulation/maths/SeededRandom.h"

#include "../TestGameData.h"

#include <gtest/gtest.h>

namespace Tzor::Simulation {

struct AICardLoadoutTest : testing::Test
{
    // Has to be declared before the cache, whose initializer uses it.
    std::shared_ptr<TestGameData> gameData = std::make_shared<TestGameData>();
    std::shared_ptr<GameDataCache> cache = GameDataCache::For(*gameData);
    SeededRandom random{7};

    std::vector<AICardData> Cards(const std::string& ids)
    {
        std::vector<AICardData> cards;
        for (const char id : ids) {
            gameData->AddCard({.id = {id}, .cost = 3, .unit = {"guard"}});
            cards.emplace_back(*cache, *gameData, gameData->GetCardModel({id}), 1);
        }
        return cards;
    }
    std::vector<AICardData> Ability()
    {
        gameData->AddCard({.id = "storm", .cardType = GameplayCommon::CardTypes::SPECIAL});
        std::vector<AICardData> cards;
        cards.emplace_back(*cache, *gameData, gameData->GetCardModel("storm"), 1);
        return cards;
    }
};

TEST_F(AICardLoadoutTest, PlayedCardsGoToTheBackOfTheQueue)
{
    AICardLoadout loadout(Cards("pqrsnabc"), Ability(), false, random);
    // T is the tray, N the next card and D the queue, which prints eight places with a comma after
    // each, filled or not.
    EXPECT_EQ(loadout.LogInfo(), "[T: p,q,r,s,][N: n][D:a,b,c,,,,,,");
    ASSERT_NE(loadout.Special(), nullptr);
    EXPECT_EQ(loadout.Special()->model->id, "storm");

    loadout.LoadCard(); // does nothing: the hand is full
    loadout.UseCard("x");
    loadout.UseCard("q");
    // The unknown "x" changed nothing. A slot that waits for a card prints as NULL, unlike an
    // empty place.
    EXPECT_EQ(loadout.LogInfo(), "[T: p,NULL,r,s,][N: n][D:a,b,c,q,,,,,");
    EXPECT_EQ(loadout.GetCardFromTray(1), nullptr);
    EXPECT_FALSE(loadout.CanUseCard(1, 10));
    loadout.Reset();
    loadout.Reset();
    // Both resets together fill one gap: n enters slot 1, a becomes the next card and the queue
    // moves up.
    EXPECT_EQ(loadout.LogInfo(), "[T: p,n,r,s,][N: a][D:b,c,q,,,,,,");
    EXPECT_TRUE(loadout.CanUseCard(1, 3));
    EXPECT_FALSE(loadout.CanUseCard(1, 2));
    EXPECT_FALSE(loadout.CanUseCard(4, 10));
    EXPECT_EQ(loadout.GetCardFromTray(-1), nullptr);
}

TEST_F(AICardLoadoutTest, AFewCardsLeaveEmptyPlaces)
{
    AICardLoadout loadout(Cards("pqr"), {}, false, random);
    EXPECT_EQ(loadout.LogInfo(), "[T: p,q,r,,][N: ][D:,,,,,,,,");
    EXPECT_EQ(loadout.Special(), nullptr);
    loadout.UseCard("p");
    loadout.LoadCard(); // there is no next card, so the slot stays empty for good
    loadout.LoadCard();
    EXPECT_EQ(loadout.LogInfo(), "[T: ,q,r,,][N: p][D:,,,,,,,,");
}

TEST_F(AICardLoadoutTest, ShufflesAlikeWhateverTheOrderOfTheDeck)
{
    // Copied before the first shuffle, because a loadout advances the generator it is given.
    SeededRandom same = random;
    const std::string shuffled = AICardLoadout(Cards("hgfedcba"), {}, true, random).LogInfo();
    EXPECT_EQ(AICardLoadout(Cards("abcdefgh"), {}, true, same).LogInfo(), shuffled);
    EXPECT_NE(AICardLoadout(Cards("abcdefgh"), {}, true, same).LogInfo(), shuffled); // a second shuffle differs
}

TEST_F(AICardLoadoutTest, ACardKnowsItsUnitsAndTheirLevels)
{
    const auto card = [&](AICardModel model, int level) {
        std::string units;
        for (const AgentDataPtr& data :
             AICardData(*cache, *gameData, std::make_shared<AICardModel>(model), level).agentDatas)
            units += data->dataID + std::to_string(data->level) + " ";
        return units;
    };
    // Counts and offsets go by position, and missing ones default: guard gets 2 and -1, wasp gets
    // 1 and 0.
    EXPECT_EQ(card({.id = "c", .unit = {"guard", "wasp"}, .summonCount = {2}, .levelOffset = {-1}}, 5),
              "guard4 guard4 wasp5 ");
    EXPECT_EQ(card({.id = "c", .unit = {"nobody", "wasp"}, .summonCount = {1, 1}}, 5), "wasp5 ");
}

} // namespace Tzor::Simulation
