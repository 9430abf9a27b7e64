/*
 * Plays single steps of the treasure reveal outside their usual sequence. Each layout needs its
 * Init before an animation can show its treasure, and each callback must come only when its
 * animation has ended.
 */
#include "extras/ui/store/RevealSteps.h"

#include "../../../ui/cards/CardScene.h"

using namespace Krel::UI;

using RevealSteps = CardScene;

TEST_F(RevealSteps, EachCanBePlayedByItself)
{
    auto& item = Load<TreasureRevealLayoutItem>(TreasureRevealLayoutBase::ITEM_LAYOUT);
    item.Init({.treasure = {.type = Tzor::Client::Consumables::Types::SOFT_CURRENCY, .quantity = 5}});
    PlayIdleAnim(item);
    EXPECT_TRUE(item.Object().Get<Engine::ClipPlayer>()->IsPlaying("ChestOpeningLayoutIdle"));
    PlayAddAnimation(item, 10, 30, Note("counted"));
    // Two steps are too short for the count from 10 to 30, so the callback must not have run yet.
    Step(2);
    EXPECT_THAT(calls, testing::IsEmpty());
    Settle();
    EXPECT_THAT(calls, testing::ElementsAre("counted"));
    EXPECT_EQ(TextOf(item.Object(), "AmountText"), "30");

    AddCard({});
    auto& card = Load<TreasureRevealLayoutCard>(TreasureRevealLayoutBase::CARD_LAYOUT);
    card.Init({.treasure = {.type = Tzor::Client::Consumables::Types::CARD, .key = "card_test", .quantity = 1}});
    // Fills from 8 to 12 with a goal of 10. The label isn't capped at the goal and ends as 12/10.
    PlayBarAnimation(card, 8, 12, 10, Note("filled"));
    Settle();
    EXPECT_EQ(calls.back(), "filled");
    EXPECT_EQ(TextOf(Named(card.Object(), "ProgressBar"), "Label"), "12/10");
}
