#pragma once
// Presents a battle on screen: loads what it needs behind the loading screen, starts the camera's sequences and the
// effects of the clock, shows the end of the match, and leads back to the menu. The first manager on the battle's
// object.

#include "battle/events/BattleEvents.h"
#include "battle/game/KrelManager.h"
#include "battle/records/BattleRecord.h"
#include "engine/scene/Singleton.h"
#include "simulation/match/AIEvent.h"

class FX;

namespace Krel {

class KrelGame;

class BattleStage : public Engine::Singleton<BattleStage, KrelManager>
{
public:
    // Sets the whole battle up, in eight steps of the loading screen. Afterwards KrelGame::IsRunning tells whether that
    // succeeded.
    Engine::Routine SetUp(KrelData record);

    void ChangeReplayCam(); // switches to the level's next view, for spectators and replays

    // The layer for markers above the units. Null without the UI.
    Engine::SceneObject* AgroUILayer() const { return agroUILayer.Get(); }

private:
    void OnCreate() override;
    void OnDestroy() override;
    Engine::Routine Init() override;
    bool IntroFinished() const override;
    Engine::Routine FinishOutro() override;
    void OnCleanUp(bool redirectAfterCleanUp) override;
    void OnGameEvent(const KrelGameEvent& event);

    Engine::Routine DrawEverythingOnce();
    void EndMatch();
    void FollowClock();
    void StopClockEffect();
    void ChangeGameMode();

    KrelGame* game = nullptr; // a component of the same object
    Engine::Handle<Engine::SceneObject> agroUILayer;
    Engine::Handle<FX> clockEffect;
    std::string_view clockEffectId;
    Engine::Handle<FX> outro;
    int replayCamIndex = 0;
};

} // namespace Krel
