#pragma once
// The visible body of one agent. It follows the agent, reacts to its events, shows its health bar and status effect,
// and never changes the simulation. ActorRegistry adds it to a copy of the unit's template and kills it when the agent
// is gone; so store only a Handle.

#include "arena/animation/AIEventConditions.h"
#include "arena/animation/KrelKeyframeAnimator.h"
#include "simulation/agents/AgentView.h"

#include <array>
#include <optional>

class FX;

namespace Krel {

class KrelAgro;
class KrelAnimator;
class KrelFXStateTracker;
namespace UI {
class HealthBarBaseController;
}

class KrelActor : public Engine::Component
{
public:
    using AIEvent = Tzor::Simulation::AIEvent;

    Engine::Listeners<const AIEvent&> onAgentEvent; // for helpers on other objects, such as the range indicator

    void Init(Tzor::Simulation::AgentView shown);
    void Kill();

    const Tzor::Simulation::AgentView& Agent() const { return agent; }
    // These four stay valid when the agent is gone.
    int AgentIndex() const { return agentIndex; }
    int Team() const { return team; }
    int Objective() const { return objective; }
    const Tzor::Simulation::AgentData& Data() const { return *data; }

    // Each of these may be null.
    KrelAnimator* AnimControl() const { return animControl.Get(); }
    KrelKeyframeAnimator* KeyframeAnimator() const { return keyframeAnimator.Get(); }
    KrelFXStateTracker* FXStateTracker() const { return stateTracker.Get(); }
    UI::HealthBarBaseController* HealthBarController() const { return bar.Get(); }
    KrelActor* Target() const;

    float Radius() const { return radius; }                          // of its disc on the ground; 0 without a disc
    const glm::vec3& SimulatedPlace() const { return track.back(); } // in the simulation, not in the picture

    // The lowest and the highest point of the figure. Those of a flying unit are in the air.
    glm::vec3 Foot() const;
    glm::vec3 Head() const;

    // To be called in every frame in which this unit would notice the card that is being placed (StartAgro) or would be
    // hit by it (StartHighlight).
    void StartAgro();
    void StartHighlight();

    // -- Only for the rest of src/arena

    void OnAIEvent(const AIEvent& event);
    void UpdateActor(float dt);                // called in each frame, after its ticks
    void FollowTick();                         // called after each tick
    void KeepAside(const glm::vec3& distance); // shifts only the figure, not the agent
    void FollowStatus();                       // called after the ticks of a frame: shows health, freeze and stun
    void ShowPresentState();                   // to be called after a catch-up, during which no events were shown
    void SetAside();                           // hides the actor and ignores events while its agent is transformed
    void ToggleRenders(bool show);
    void UpdateActorPositionImmediate();
    void SpawnLerp(bool forceLerp);
    void PlaySpawnAudio() const;
    void ApplyPersistent(const CustomFXConfig& config);
    void ApplyScaleConfig(const ScaleUnitConfig& config);
    void FreezeAnimation();

    // Whether the actor hides other units from the camera. It is drawn fainter as long as it does.
    void SetHidesOthers(bool value) { hidesOthers = value; }
    bool HidesOthers() const { return hidesOthers; }

    void Playfootstep() const;
    void SetLocalScale(const glm::vec3& factors);

    // Gives a unit, or one of its props, its layer and its team's colour.
    static void InitializeActorRenderer(Engine::SceneObject& object, int team, const KrelAnimator* animator);

private:
    void OnDestroy() override;

    void OnDeploy(const AIEvent& event);
    void OnSpawn(const AIEvent& event);
    void OnAct(const AIEvent& event);
    void OnAwake(const AIEvent& event);
    void OnIdle(const AIEvent& event);
    void OnMove(const AIEvent& event);
    void OnJump(const AIEvent& event);
    void OnCharge(const AIEvent& event);
    void OnStealth(const AIEvent& event);
    void OnAttack(const AIEvent& event);
    void OnAttackEnd(const AIEvent& event);
    void OnCancelAttack(const AIEvent& event);
    void OnThrow(const AIEvent& event);
    void OnStunEnd(const AIEvent& event);
    void OnManaGeneration(const AIEvent& event);
    void OnSelfProjectile(const AIEvent& event);
    void OnDeath(const AIEvent& event);

    void UpdatePosition();
    void UpdateFacing(float dt);
    void UpdateTurret(float dt);
    void UpdateOpacity(float dt);
    void StartMoving();
    void PlayKeyframes(KrelKeyframeAnimator::KeyframeState state);
    void AddHealthBar();
    void RemoveHealthBar();
    void StopPersistentFX();
    void OnLanded();
    void SetBool(const char* parameter, bool value);
    void SetTrigger(const char* parameter);
    bool IsSpell() const;
    Engine::Routine ScalePulse(ScaleUnitConfig config);

    Tzor::Simulation::AgentView agent;
    Tzor::Simulation::AgentDataPtr data;
    int agentIndex = 0;
    int team = 0;
    int objective = 0;

    Engine::Handle<KrelAnimator> animControl;
    Engine::Handle<KrelKeyframeAnimator> keyframeAnimator;
    Engine::Handle<KrelFXStateTracker> stateTracker;
    Engine::Handle<KrelAgro> agro;
    Engine::Handle<UI::HealthBarBaseController> bar;
    Engine::Handle<Engine::SceneObject> cannonBase;
    Engine::Handle<Engine::SceneObject> foot;
    Engine::Handle<Engine::SceneObject> head;
    Engine::Handle<Engine::SceneObject> flyingBody; // rises and sinks above the ring on the ground; none if it walks
    float flightHeight = 0;

    std::array<glm::vec3, 3> track{};       // where the agent stood after the last ticks, newest last
    std::array<glm::vec3, 10> directions{}; // the last directions, in a ring buffer; the actor turns to their mean
    size_t directionIndex = 0;
    glm::vec3 aside{0};
    std::optional<glm::vec3> wantedAside;
    float radius = 0;
    float scaleFactor = 1;
    float opacity = 1;
    bool hidesOthers = false;
    glm::quat turretRotation = Engine::NO_ROTATION;
    float rotationTimer = 0; // seconds since the turret lost its target; 0 once it points ahead again
    int shownShield = 0;
    int shownHealth = 0;
    bool isDropping = false;
    bool isMoving = false;
    bool isAttacking = false;

    const Tzor::Simulation::StatusEffect* heldStatus = nullptr; // the status whose effect is being shown
    Engine::Handle<FX> persistentFX;
    Engine::RoutineHandle scalePulse;
};

} // namespace Krel
