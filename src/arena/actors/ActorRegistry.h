#pragma once
// Keeps one actor for each agent that can be seen: creates it when the agent appears, passes it the agent's events,
// replaces it when the agent is transformed, and kills it when the agent is gone. While the battle catches up the
// actors are hidden; afterwards they show the state that the battle has reached. A manager on the battle's object.

#include "arena/actors/ActorOcclusion.h"
#include "arena/actors/KrelActor.h"
#include "battle/game/KrelManager.h"
#include "engine/scene/Singleton.h"
#include "simulation/AISystem.h"

#include <map>

namespace Krel {

class ActorRegistry : public Engine::Singleton<ActorRegistry, KrelManager>
{
public:
    using Actors = std::map<int, Engine::Handle<KrelActor>>; // by AgentIndex

    // The actor of this agent. Null if there is none.
    KrelActor* GetActor(int agentIndex) const;
    KrelActor* GetKingTowerActor(int team) const;

    const Actors& All() const { return actors; }
    void RemoveActor(const KrelActor& actor); // called by KrelActor::Kill

    void FreezePlayfield();
    void RunGameEnd(int winningTeam); // destroys the loser's towers; -1: no king tower has fallen

private:
    using AIEvent = Tzor::Simulation::AIEvent;
    using AgentView = Tzor::Simulation::AgentView;

    // The effects that a pending hit will put on its targets.
    struct HitEffects
    {
        std::optional<CustomFXConfig> effect;
        std::optional<ScaleUnitConfig> scale;
    };

    void OnCreate() override { BecomeInstance(); }
    void OnDestroy() override;
    Engine::Routine Init() override;
    void OnCleanUp(bool redirectAfterCleanUp) override;

    void OnAIEvent(const AIEvent& event);
    void OnDeploy(const AIEvent& event);
    void OnSpawn(const AIEvent& event);
    void OnRestoreActor(const AIEvent& event);
    void OnDeploySuccessful(const AIEvent& event);
    void OnSplash(const AIEvent& event);
    void OnTransform(const AIEvent& event);
    void OnTransformRevert(const AIEvent& event);
    void OnDamageOrder(const AIEvent& event);
    void OnTick(const AIEvent& event);

    KrelActor* CreateActor(int agentIndex);
    void SetUpTower(KrelActor& tower);
    void TurnNewActor(KrelActor& actor);
    void TakeOverIndicator(KrelActor& actor);
    void AttachRangeIndicator(KrelActor& actor);

    void UpdateActors();
    void TickClient();
    void ShowHit(const Tzor::Simulation::AIDamageOrder& order);
    void ShowRuins();
    void OnFastUpdate(bool begins);
    void ShowAllActors(bool show);
    void Clear();

    Tzor::Simulation::AISystem* simulation = nullptr; // set from Init until the clean-up
    Actors actors;
    Actors transformedPool;                                   // the former actors of transformed agents
    std::map<int, HitEffects> hitEffects;                     // by the number of the damage order
    std::map<int, Engine::Handle<Engine::SceneObject>> ruins; // by tower; each is shown while its tower is gone
    std::vector<Engine::Handle<KrelActor>> vanished;
    ActorOcclusion occlusion;
    bool hasMoved = false; // whether anything has moved since `occlusion` was updated
    bool hidesWhileCatchingUp = true;
    bool isHidden = false;
};

} // namespace Krel
