/*
 * Loads battle HUD parts from their templates and drives them frame by frame. Slot animations are
 * checked by the clip that is playing, and callbacks by the notes they leave in calls.
 */
#include "extras/ui/battle/HudTools.h"

#include "../../../ui/cards/CardScene.h"
#include "extras/arena/HealthBarTools.h"

using namespace Krel::UI;

TEST_F(CardScene, ASlotPlaysTheClipsThatOthersAskFor)
{
    auto& slot = Load<BattleHudLoadoutSlot>("Krel/Cards/LoadoutSlot");
    DelayedAction(slot, Note("a second later"), 1);
    PlaySlotAnim(slot, SlotAnim::READY, false, {});
    EXPECT_TRUE(slot.CardAnimation().IsPlaying("BtnLoadoutSlotDown"));
    // With true the clip waits its turn, so it isn't playing yet here but is 40 frames later.
    PlaySlotAnim(slot, SlotAnim::WIGGLE, true, {});
    EXPECT_FALSE(slot.CardAnimation().IsPlaying("BtnLoadoutSlotSelected"));
    Step(40);
    EXPECT_TRUE(slot.CardAnimation().IsPlaying("BtnLoadoutSlotSelected"));
    PlaySlotAnim(slot, SlotAnim::IDLE, false, Note("at rest"));
    Step(30);
    // The delay and the clip run independently, so the order of their callbacks is left open.
    EXPECT_THAT(calls, testing::UnorderedElementsAre("at rest", "a second later"));
}

TEST_F(CardScene, EachTypeOfHealthBarHasItsTemplate)
{
    // Load names the controller expected on the template, so a type mapped to the wrong template
    // would fail here.
    EXPECT_TRUE(Load<HealthBarUnitController>(GetHealthBarPrefabForType(BarType::UNIT)).IsShown());
    EXPECT_TRUE(Load<HealthBarTowerController>(GetHealthBarPrefabForType(BarType::TOWER)).IsShown());
    EXPECT_TRUE(Load<HealthBarKingTowerController>(GetHealthBarPrefabForType(BarType::KING_TOWER)).IsShown());
}
