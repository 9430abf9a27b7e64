/*
 * Extends the general battle HUD with parts for a player who acts. Most overrides only forward a
 * call to the hand or the placement; those that need a check or a fixed order are in the .cpp
 * file. Init must come first, since it gives the parts their player and their callbacks.
 */
#pragma once
// The HUD of a battle that the player fights: their mana, their hand, the placing of cards, and the opponent's name.

#include "ui/battle/hand/BattleHudLoadoutController.h"
#include "ui/battle/hand/BattleHudManaBarController.h"
#include "ui/battle/hud/BattleHudController.h"
#include "ui/battle/placement/BattleHudSpawnController.h"

namespace Krel::UI {

// The parts are components of their own, and this class holds only handles to them. What concerns
// two parts at once, such as mana and card cost, is joined in Init, so the parts needn't hold each
// other.
class BattleModeHudController : public BattleHudController
{
public:
    void Init(const Setup& setup) override;
    void UpdateMana(const ManaUpdateConfig& config) override;
    void UpdateLoadout() override { Hand().OnLoadoutUpdate(); }
    void AddNextCardToLoadoutQueue(PlayerTags owner, const CardData* card, float cooldownSeconds) override;
    void DecreaseAbilityTimer(PlayerTags player, int ticks) override;
    void IncreaseDropZone(bool left) override { Placement().IncreaseDropZone(left); }
    void CleanUpSpawn(const std::string& unitId) override { Placement().CleanUpSpawnInfo(unitId); }
    void DebugSetCardSlot(int index, const CardData* card) override { Hand().DebugSetCardSlot(index, card); }
    void DebugSetNextCard(const CardData* card) override { Hand().DebugSetNextCard(card); }

    // The HUD's template sets these three, so none of them is null.
    BattleHudManaBarController& ManaBar() const { return *manaBarController.Get(); }
    // Dereferenced without a check, so a template for this HUD has to fill the field "hand".
    BattleHudLoadoutController& Hand() const { return *loadoutController.Get(); }
    BattleHudSpawnController& Placement() const { return *spawnController.Get(); }

    template <class F> static void Fields(F& f)
    {
        // The base class adds its own fields first; without this call a template couldn't set
        // them.
        BattleHudController::Fields(f);
        f("manaBar", &BattleModeHudController::manaBarController);
        f("hand", &BattleModeHudController::loadoutController);
        f("placement", &BattleModeHudController::spawnController);
        f("opponent", &BattleModeHudController::opponentInfo);
    }

private:
    // The hand plays its own intro only once the base class reports that the intro sequence is
    // over.
    void OnIntroSequenceComplete() override { Hand().PlayIntro(); }
    void ToggleTrophies(bool enable) override { opponentInfo.Get()->ToggleTrophies(enable); }

    Engine::Handle<BattleHudManaBarController> manaBarController;
    Engine::Handle<BattleHudLoadoutController> loadoutController;
    Engine::Handle<BattleHudSpawnController> spawnController;
    // Used without a null check in Init and ToggleTrophies, so the template has to set this one as
    // well.
    Engine::Handle<UserInfoController> opponentInfo;
};

} // namespace Krel::UI
