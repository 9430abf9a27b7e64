#pragma once
// Opens the HUD that goes with a battle and passes the battle's events on to it. It also plays the title cards of the
// intro, and shows the result. It is the last of the battle's managers to be set up; Existing() is null outside of a
// battle.

#include "battle/events/BattleEvents.h"
#include "battle/game/IBattleHud.h"
#include "battle/game/KrelManager.h"
#include "engine/scene/Singleton.h"
#include "simulation/match/AIEvent.h"
#include "ui/battle/hud/BattleHudController.h"

namespace Krel::UI {

class BattleHudManager : public Engine::Singleton<BattleHudManager, KrelManager>, public IBattleHud
{
public:
    BattleHudController* Hud() const { return battleHudController.Get(); } // null once the match is over

    void ToggleHUD(bool enable, bool immediate);
    void OpenEmoteLayer();
    void CloseEmoteLayer() override;
    void ShowEmoteLayer(bool show); // false hides the emotes for a popup, which would otherwise lie below them
    void OnClickContinue();         // leaves the battle for the menu

    Engine::Routine Init() override;
    bool IntroFinished() const override { return introFinished; }

    void Refresh() override;
    void IncreaseDropZone(bool left) override;
    void UpdateSpectators(int count) override;
    void ShowManaGenerated(const glm::vec3& actorPosition, int amount) override;
    void ShowCallout(const std::string& text) override;
    void CloseBattleHud() override;

private:
    void OnCreate() override { BecomeInstance(); }
    void OnDestroy() override { RemoveEverything(); }
    Engine::Routine ShowMatchOver() override;
    void OnCleanUp(bool) override { RemoveEverything(); }

    void OnBattleHudEvent(const BattleHudEvent& event);
    void OnGameEvent(const KrelGameEvent& event);
    void OnAIEvent(const Tzor::Simulation::AIEvent& event);
    void OnFastUpdate(bool begins);

    void OpenHud();
    void OnDeployed(const Tzor::Simulation::AIEvent& event);
    void StartMusic();
    void Intro();
    void FinishIntro();
    Engine::Routine WaitForOpponent();
    void GameStart();
    void ShowPostBattleScreen(const MatchResponse& response);
    void RemoveEverything();

    Engine::Handle<BattleHudController> battleHudController;
    Engine::Handle<Engine::SceneObject> emoteLayer;
    bool introFinished = false;
    bool hasMusicStarted = false;
    bool endMatchReceived = false;
};

} // namespace Krel::UI
