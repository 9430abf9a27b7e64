#pragma once
// The HUD of a replay: both hands are face up, and the viewer can pause the replay and speed it up.

#include "ui/battle/hand/BattleHudLoadoutController.h"
#include "ui/battle/watching/BattleWatchingHudBase.h"

namespace Krel::UI {

class BattleReplayPlayerHudController : public BattleWatchedSideController
{
public:
    BattleHudLoadoutController& Hand() const { return *loadoutController.Get(); }

    void PlayLoadoutIntro() override { Hand().PlayIntro(); }
    void UpdateLoadout() override { Hand().OnLoadoutUpdate(); }
    void AddNextCardToLoadoutQueue(const CardData* card, float cooldownSeconds) override;
    void DecreaseAbilityTimer(int ticks) override { Hand().AbilityCard()->DecreaseTimer(ticks); }
    void OnPlayerCardUsed(const std::string&, int) override { UpdateLoadout(); }
    void ActivateSpecial() override { Hand().AbilityCard()->PlayAbilityUsed(); }

    template <class F> static void Fields(F& f)
    {
        BattleWatchedSideController::Fields(f);
        f("hand", &BattleReplayPlayerHudController::loadoutController);
    }

private:
    void InitCards(PlayerTags owner, const CardData*) override { Hand().Init(owner, nullptr, {}); }
    void OnManaUpdate(float mana) override { Hand().OnManaUpdate(mana); }

    Engine::Handle<BattleHudLoadoutController> loadoutController;
};

class BattleReplayHudController : public BattleWatchingHudBase
{
public:
    void PauseGame(bool isPlaying); // false pauses the replay, true lets it run
    void ChangeSpeed(float speed);  // while the replay is paused, this sets the speed at which it goes on
    const char* GetEmoteLayerPath() const override { return "Krel/1.0_Battle/Emotes/EmotesLayer_Replay"; }

private:
    void OnDestroy() override;
    BattleHudViewControls::Config ViewActions() override;
    void OnCloseMenu() override { PauseGame(false); }
    void OnCloseQuit() override { PauseGame(true); }
    void PlayAudioForSpeed(float speed);

    float currentTimeScale = 1;
    int speedLoopId = -1;    // the sound that plays while the replay runs faster
    std::string speedStopId; // the sound that ends the loop
};

} // namespace Krel::UI
