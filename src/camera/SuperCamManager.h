#pragma once
// The camera's sequencer: plays one sequence at a time on the rig, and then returns to the idle sequence.
// Start-up adds it for the whole run; each battle lets it create a rig, which is destroyed with the battle's container.
//
//     SuperCamManager::InitializeCamera(&stage, "s_battle_idle_default", true);
//     SuperCamManager::PlaySequence("s_battle_intro", [](SuperCamSequence*) { ... });
//
// The static functions do nothing while there is no sequencer. Callbacks and listeners are called at once, and may
// start and stop sequences themselves.

#include "camera/SuperCamController.h"
#include "camera/SuperCamTarget.h"
#include "engine/scene/Singleton.h"

enum class CameraEvents
{
    ON_SEQUENCE_STARTED,
    ON_SEQUENCE_COMPLETE,
    ON_SEQUENCE_KEY_EVENT, // nothing in this game posts it
};

struct SuperCamEventArgs
{
    CameraEvents eventType = CameraEvents::ON_SEQUENCE_STARTED;
    Engine::Handle<SuperCamSequence> sequence;
};

// Receives the sequencer's events. It must be a component or another class that derives from Engine::Tracked.
class ISuperCamListener
{
public:
    virtual ~ISuperCamListener() = default;
    virtual void OnSuperCamEvent(const SuperCamEventArgs& event) = 0;
};

class SuperCamManager : public Engine::Singleton<SuperCamManager>
{
public:
    using CameraEvents = ::CameraEvents;
    using PlayerTypes = SuperCamCommon::PlayerTypes;
    using Completion = std::function<void(SuperCamSequence*)>; // gets null if the sequence has been destroyed
    using Objects = std::span<Engine::SceneObject* const>;

    static constexpr std::string_view DEFAULT_IDLE_SEQUENCE = "s_battle_idle_default";
    static constexpr std::string_view PVP_IDLE_SEQUENCE = "s_battle_idle_pvp";

    // Makes the rig, starts the idle sequence and returns the rig. If there is a rig already, only returns it. Null if
    // it can't be made.
    static SuperCamController* InitializeCamera(Engine::SceneObject* container, std::string_view idleSequence,
                                                bool useGlobalSettings);

    static void SetIdleSequence(std::string_view name, bool autoPlay);

    // The completion isn't called if another sequence replaces this one, or if this one is missing.
    static void PlaySequence(std::string_view name, Completion onComplete = {});
    static void PlaySequence(SuperCamSequence* sequence, Completion onComplete = {});

    // Completes the sequence and leaves the camera where it is. The idle sequence doesn't start.
    static void StopSequence();

    static void RegisterForEvents(ISuperCamListener* listener); // several calls count as one
    static void UnregisterForEvents(ISuperCamListener* listener);

    static void AddTarget(Engine::SceneObject& object); // its SuperCamTarget names the side
    static void AddTarget(SuperCamTarget& target, PlayerTypes side);
    static void RemoveTarget(Engine::SceneObject& object);
    static void RemoveTarget(SuperCamTarget& target, PlayerTypes side);
    static void InitTargets(Objects players, Objects opponents);
    static void SetTargets(Objects objects, PlayerTypes side, bool clear); // each needs a SuperCamTarget on or below it
    static void ClearTargets();

    // The rig's camera; null without a sequencer or a rig.
    static Engine::Camera* BattleCamera();

    // Each of these may be null.
    SuperCamController* MainCamera() const { return rig.Get(); }
    SuperCamSequence* IdleSequence() const { return idle.Get(); }
    SuperCamSequence* CurrentSequence() const { return current.Get(); }

    bool PlayingSequence() const { return isPlaying; }
    bool PlayingIdle() const { return current.Get() == idle.Get(); } // true even if both are null
    bool SequenceComplete() const { return isComplete; }
    float RemainingPlayTime() const; // in seconds; 0 for the idle sequence
    bool UseGlobalSettings() const { return useGlobalSettings; }
    std::vector<SuperCamTarget*> Targets(PlayerTypes side) const;

    void Post(CameraEvents type) { Post({type, current}); }

    // Where the camera was when the current sequence started. None if no other sequence played before it.
    std::optional<CameraPose> startPose;

private:
    // The targets of one side, and in the same order the bones at which the camera aims.
    struct Side
    {
        std::vector<Engine::Handle<SuperCamTarget>> targets;
        std::vector<Engine::Handle<Engine::SceneObject>> bones;
    };

    static Side* SideOf(PlayerTypes side);

    void OnUpdate() override;
    void Play(SuperCamSequence& sequence, Completion onComplete);
    void Finish();
    void MarkComplete();
    void Post(const SuperCamEventArgs& event);

    Engine::Handle<SuperCamController> rig;
    Engine::Handle<SuperCamSequence> idle;
    Engine::Handle<SuperCamSequence> current;
    bool isPlaying = false;
    bool isHolding = false;
    bool isComplete = false;
    bool useGlobalSettings = false;
    float time = 0;
    Completion completion;
    std::vector<Engine::Handle<ISuperCamListener>> listeners;
    std::array<Side, 2> sides;
};
