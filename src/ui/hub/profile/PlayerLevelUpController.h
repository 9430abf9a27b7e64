#pragma once
// Celebrates a new level of the player: the number changes, both towers' stats count up, and the rewards appear. The
// HUD opens it.

#include "animation/ClipPlayer.h"
#include "ui/cards/stats/StatsDisplayController.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/windows/WindowController.h"
#include "ui/store/rewards/RewardGroupController.h"

namespace Krel::UI {

class PlayerLevelUpController : public WindowController, public IPlayerLevelUpPopup
{
public:
    void Init(LevelUpConfig config) override;

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("sequenceStartDelay", &PlayerLevelUpController::sequenceStartDelay);
        f("levelText", &PlayerLevelUpController::levelText);
        f("closeButton", &PlayerLevelUpController::closeButton);
        f("kingTower", &PlayerLevelUpController::kingTowerGroup);
        f("kingStats", &PlayerLevelUpController::kingStats);
        f("arenaTower", &PlayerLevelUpController::arenaTowerGroup);
        f("arenaStats", &PlayerLevelUpController::arenaStats);
        f("arenaTowerName", &PlayerLevelUpController::arenaTowerName);
        f("rewards", &PlayerLevelUpController::rewards);
        f.Method("ChangeText", &PlayerLevelUpController::ChangeText);
        f.Method("StartStatsAnimation", &PlayerLevelUpController::StartStatsAnimation);
    }

private:
    void OnWindowIntroComplete() override;
    void OnDestroy() override;

    bool ShowTowers(int oldLevel);
    bool ShowRewards();
    void ChangeText();          // called by the intro's clip
    void StartStatsAnimation(); // a clip may call this to count up both towers' stats early
    Engine::Routine Reveal(bool hasTowers, bool hasRewards);

    float sequenceStartDelay = 0.5f;

    // The template sets all of these. The groups and the rewards appear by their default clips.
    Engine::Handle<Engine::Label> levelText;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> closeButton;
    Engine::Handle<Engine::ClipPlayer> kingTowerGroup;
    Engine::Handle<StatsDisplayController> kingStats;
    Engine::Handle<Engine::ClipPlayer> arenaTowerGroup;
    Engine::Handle<StatsDisplayController> arenaStats;
    Engine::Handle<Engine::Label> arenaTowerName;
    Engine::Handle<RewardGroupController> rewards;

    int newLevel = 0;
};

} // namespace Krel::UI
