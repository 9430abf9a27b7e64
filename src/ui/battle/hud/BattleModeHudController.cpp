/*
 * Connects the player's mana bar, hand and card placement, and passes the battle's updates on to
 * them. The mana bar and the hand inform each other through the callbacks set in Init: new mana
 * goes to the hand, and the cost of the hand's current card goes back as a preview.
 */
#include "ui/battle/hud/BattleModeHudController.h"

#include "engine/scene/ComponentClass.h"

namespace Krel::UI {

static const Engine::ComponentClasses<BattleModeHudController> battleModeHudClass;

void BattleModeHudController::Init(const Setup& setup)
{
    BattleHudController::Init(setup);
    ManaBar().Init(PlayerTags::PLAYER, setup.startMana, [this] { Hand().OnManaUpdate(ManaBar().CurrentMana()); });
    Hand().Init(PlayerTags::PLAYER, &Placement(), [this] { ManaBar().ShowManaPreview(Hand().CurrentManaCost()); });
    // The mana bar was set up before the hand, so the hand is given the starting mana here itself.
    Hand().OnManaUpdate(setup.startMana);
    opponentInfo.Get()->Init(setup.opponentInfo);
}

void BattleModeHudController::UpdateMana(const ManaUpdateConfig& config)
{
    BattleHudController::UpdateMana(config);
    // The opponent's mana goes no further than the base class.
    if (config.owner == PlayerTags::PLAYER)
        ManaBar().UpdateManaBar(config);
}

void BattleModeHudController::AddNextCardToLoadoutQueue(PlayerTags, const CardData* card, float cooldownSeconds)
{
    // The owner isn't looked at: whatever card arrives joins this hand's queue.
    Hand().AddNextCardToQueue(card, cooldownSeconds);
}

void BattleModeHudController::DecreaseAbilityTimer(PlayerTags player, int ticks)
{
    // There may be no ability card, and then the ticks are dropped.
    if (player == PlayerTags::PLAYER && Hand().AbilityCard())
        Hand().AbilityCard()->DecreaseTimer(ticks);
}

} // namespace Krel::UI
