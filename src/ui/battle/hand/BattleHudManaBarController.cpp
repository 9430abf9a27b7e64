/*
 * Draws a mana bar from the last known whole points and a share computed per frame. Init builds
 * the pips and shows the starting mana, but OnUpdate does nothing until the first UpdateManaBar
 * has supplied ticksPerMana and the match is running. Both paths read currentMana, which may be
 * negative, so drawing goes through clamps.
 */
#include "ui/battle/hand/BattleHudManaBarController.h"

#include "battle/game/KrelGame.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

static const Engine::ComponentClasses<BattleHudManaBarController, BattleHudManaPip> manaBarClasses;

void BattleHudManaPip::ToggleFilled(bool filled)
{
    SafeSetActive(fullManaPip, filled);
}

void BattleHudManaPip::SetGrowth(float share)
{
    if (growing)
        growing.Get()->SetFillAmount(share);
}

void BattleHudManaBarController::Init(PlayerTags side, int startMana, std::function<void()> onTimeTick)
{
    owner = side;
    timeTick = std::move(onTimeTick);
    currentMana = startMana;
    // Makes the first update count as new, so the bar pulses even if the mana equals startMana.
    hasUpdate = false;

    manaPips.clear();
    Tzor::Trevane::UI::UIUtility::ClearChildren(manaContainer.Get());
    for (int i = 0; i < MAX_MANA && manaContainer; ++i)
        if (auto* pip = UIPrefabsManager::Load<BattleHudManaPip>("Krel/1.0_Battle/ManaBarPip", manaContainer.Get()))
            manaPips.emplace_back(pip);
    ShowPoints(false);
    ShowManaPreview(0);
}

void BattleHudManaBarController::UpdateManaBar(const UpdateConfig& config)
{
    const bool isNew = !hasUpdate || config.currentMana != currentMana;
    currentMana = config.currentMana;
    ticksPerMana = config.ticksPerMana;
    hasUpdate = true;
    ShowPoints(isNew);
    if (auto* clips = Object().Get<Engine::ClipPlayer>(); clips && isNew)
        clips->Replay(currentMana >= MAX_MANA ? "ManaBar_Full" : "ManaBar_Idle");
}

void BattleHudManaBarController::ShowPoints(bool pulse)
{
    // With 3 mana, pips 0 to 2 are filled; a negative amount fills none, and the number then shows
    // 0.
    for (int i = 0; i < std::ssize(manaPips); ++i)
        manaPips[i].Get()->ToggleFilled(i < currentMana);
    if (PulseTextController* number = manaCountText.Get()) {
        number->SetText(std::to_string(std::max(ManaCount(), 0))); // changes at once, not after the pulse
        if (pulse)
            number->PulseOnce();
    }
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(Tzor::Trevane::GameEventsConstants::ON_MANA_CHANGED);
}

void BattleHudManaBarController::ShowManaPreview(int manaCost)
{
    SafeSetActive(manaCostPreview, manaCost > 0);
    // The right anchor is the cost's share of the whole row: a cost of 4 gives 0.4, and costs
    // above MAX_MANA stop at 1.
    if (manaCostPreview)
        manaCostPreview.Get()->SetAnchors({0, 0}, {Engine::Clamp01(static_cast<float>(manaCost) / MAX_MANA), 1});
}

float BattleHudManaBarController::ShareOfNextPoint() const
{
    KrelGame& game = KrelGame::Instance();
    // With 60 ticks per point and 15 left, the share is 45 / 60 = 0.75. On a full bar the target
    // stays at MAX_MANA, as no further point can come.
    const int target = std::min(ManaCount() + 1, MAX_MANA);
    const int ticks = game.Simulation().GetTicksUntilEnoughEnergy(game.GetPlayerByTag(owner).slot, target, false);
    // Just before the tick that brings the point, the simulation returns a whole interval instead of 0.
    return ticks == ticksPerMana ? 1 : Engine::Clamp01((ticksPerMana - ticks) / ticksPerMana);
}

float BattleHudManaBarController::CurrentMana() const
{
    return currentMana + ShareOfNextPoint();
}

void BattleHudManaBarController::OnUpdate()
{
    const KrelGame* game = KrelGame::Existing();
    if (!hasUpdate || !game || game->GameState() != KrelGame::GameStates::RUNNING)
        return;
    // Rises are eased, but when a point arrives the share drops back, and the smoother shows that
    // at once.
    const float share = growth.Follow(ShareOfNextPoint());
    for (int i = 0; i < std::ssize(manaPips); ++i)
        manaPips[i].Get()->SetGrowth(i == ManaCount() ? share : 0);
    if (timeTick)
        timeTick();
}

} // namespace Krel::UI
