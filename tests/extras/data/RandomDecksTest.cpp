/*
 * Checks the three random picks that make up a bot's deck: eight distinct plain cards, the king
 * tower with a second tower, and one ability, the last three at the requested level.
 */
#include "extras/data/RandomDecks.h"

#include "../../data/player/PlayerTest.h"

using RandomDecksTest = PlayerTest;

TEST_F(RandomDecksTest, ABotGetsEachCardOnceAndATowerAndAnAbilityOfThePlayersLevel)
{
    LogInWith();
    // The picks are random, so one round could pass by luck; twenty make a repeated or misplaced
    // card likely to show.
    for (int i = 0; i < 20; ++i) {
        std::set<std::string> ids;
        for (const auto& card : Krel::GetRandomCardsForDeck(cards)) {
            EXPECT_TRUE(ids.insert(card->id).second) << card->id;
            EXPECT_FALSE(cards.IsTower(card->id) || cards.IsAbility(card->id)) << card->id;
        }
        EXPECT_EQ(ids.size(), 8u);

        const auto towers = Krel::GetRandomTowersForDeck(cards, 3);
        ASSERT_EQ(towers.size(), 2u);
        EXPECT_TRUE(towers[0]->id == "card_tower_king" && cards.IsTower(towers[1]->id)) << towers[1]->id;
        const auto abilities = Krel::GetRandomAbilitiesForDeck(cards, 3);
        ASSERT_EQ(abilities.size(), 1u);
        EXPECT_TRUE(cards.IsAbility(abilities[0]->id)) << abilities[0]->id;
        EXPECT_TRUE(towers[0]->level == 3 && towers[1]->level == 3 && abilities[0]->level == 3);
    }
}
