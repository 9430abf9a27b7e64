#pragma once
// The base of the HUDs of a replay and of a watched match: a panel for each side, which gets that side's events, and
// the view controls. All templates have these parts, so none of them is null.

#include "simulation/match/AIEvent.h"
#include "ui/battle/hand/BattleHudManaBarController.h"
#include "ui/battle/hud/BattleHudController.h"
#include "ui/battle/watching/BattleHudViewControls.h"

namespace Krel::UI {

// The panel of one side, with its name and mana. Subclasses add the side's cards.
class BattleWatchedSideController : public Engine::Component
{
public:
    using CardData = BattleHudController::CardData;

    // The ability's card is null for a side that has none. It must outlive the panel.
    void Init(PlayerTags owner, const UserInfoController::Config& info, const CardData* ability, int startMana);
    void UpdateMana(const ManaUpdateConfig& config) { manaBarController.Get()->UpdateManaBar(config); }
    void ToggleTrophies(bool enable) { playerInfo.Get()->ToggleTrophies(enable); }

    virtual void PlayLoadoutIntro() = 0;
    virtual void UpdateLoadout() {}
    virtual void AddNextCardToLoadoutQueue(const CardData* /*card*/, float /*cooldownSeconds*/) {}
    virtual void DecreaseAbilityTimer(int ticks) = 0;
    virtual void OnPlayerCardUsed(const std::string& cardId, int level) = 0;
    virtual void ActivateSpecial() = 0;

    template <class F> static void Fields(F& f)
    {
        f("info", &BattleWatchedSideController::playerInfo);
        f("manaBar", &BattleWatchedSideController::manaBarController);
    }

private:
    virtual void InitCards(PlayerTags owner, const CardData* ability) = 0;
    virtual void OnManaUpdate(float /*mana*/) {}

    Engine::Handle<UserInfoController> playerInfo;
    Engine::Handle<BattleHudManaBarController> manaBarController;
};

class BattleWatchingHudBase : public BattleHudController
{
public:
    void Init(const Setup& setup) override;
    void UpdateMana(const ManaUpdateConfig& config) override;
    void UpdateLoadout() override;
    void AddNextCardToLoadoutQueue(PlayerTags owner, const CardData* card, float cooldownSeconds) override;
    void DecreaseAbilityTimer(PlayerTags player, int ticks) override { Side(player).DecreaseAbilityTimer(ticks); }

    BattleWatchedSideController& Side(PlayerTags side) const;

    template <class F> static void Fields(F& f)
    {
        BattleHudController::Fields(f);
        f("playerHud", &BattleWatchingHudBase::playerHud);
        f("opponentHud", &BattleWatchingHudBase::opponentHud);
        f("viewControls", &BattleWatchingHudBase::viewControls);
    }

protected:
    virtual BattleHudViewControls::Config ViewActions();

private:
    const char* HiddenClip() const override { return "ScreenBattleHudReplayHidden"; }
    void OnIntroSequenceComplete() override;
    void ToggleTrophies(bool enable) override;
    void OnAIEvent(const Tzor::Simulation::AIEvent& event);

    Engine::Handle<BattleWatchedSideController> playerHud;
    Engine::Handle<BattleWatchedSideController> opponentHud;
    Engine::Handle<BattleHudViewControls> viewControls;
};

} // namespace Krel::UI
