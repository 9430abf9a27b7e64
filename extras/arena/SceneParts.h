#pragma once
// Components that templates of our other games put on their arenas and units. Nothing in this game has one.

#include "animation/Animator.h"
#include "audio/AudioEmitter.h"
#include "json/Json.h"

namespace Krel {

// Plays its animator's state "Train_Loop" now and then, with a sound.
class SimpleAnimationPlayback : public Engine::Component
{
public:
    AudioEventRef sound;
    float longestPause = 15; // the longest time between two plays, in seconds; the shortest is 5

    template <class F> static void Fields(F& f)
    {
        f("sound", &SimpleAnimationPlayback::sound);
        f("longestPause", &SimpleAnimationPlayback::longestPause);
    }

private:
    void OnEnable() override { StartRoutine(Play()); }
    void OnDisable() override { StopRoutines(); }
    Engine::Routine Play();
};

// Belongs to a state of an animator, and tells all listeners when the state starts and ends.
class AnimationEventReceiver : public Engine::StateBehaviour
{
public:
    struct AnimationEventArgs
    {
        Engine::Animator& animator;
        const Engine::AnimatorStateInfo& stateInfo;
        int layerIndex;
    };

    static inline Engine::Listeners<const AnimationEventArgs&> onStateStarted;
    static inline Engine::Listeners<const AnimationEventArgs&> onStateFinished;

    static bool IsEventReceiver(const Engine::Animator* source, const AnimationEventArgs& args)
    {
        return source == &args.animator;
    }

    void OnStateEnter(Engine::Animator& animator, const Engine::AnimatorStateInfo& info, int layer) override;
    void OnStateExit(Engine::Animator& animator, const Engine::AnimatorStateInfo& info, int layer) override;
};

// Plays a sound at the clip event "PlayAnimAudio".
class AnimationEventController : public Engine::Component
{
public:
    AudioEventRef audioEvent;
    Engine::Handle<AudioEmitter> emitter;

    void PlayAnimAudio();

    template <class F> static void Fields(F& f)
    {
        f("audioEvent", &AnimationEventController::audioEvent);
        f("emitter", &AnimationEventController::emitter);
        f.Method("PlayAnimAudio", &AnimationEventController::PlayAnimAudio);
    }
};

// Lists some of a model's bones by their names.
class KrelAnimatorOptimizer : public Engine::Component
{
public:
    Json::OrderedMap<std::string, Engine::Handle<Engine::SceneObject>> bones;

    // Returns the listed bone, or else searches below the object. Null if there is none.
    static Engine::SceneObject* FindCachedBone(std::string_view name, Engine::SceneObject& object);

    std::vector<std::string> GetBoneList() const; // the names of the listed bones

    template <class F> static void Fields(F& f) { f("bones", &KrelAnimatorOptimizer::bones); }
};

// Keeps the child "target" of its object at `storedPosition`, even if clips move it.
class TargetPlacement : public Engine::Component
{
public:
    glm::vec3 storedPosition{0, 0, 0};

    template <class F> static void Fields(F& f) { f("storedPosition", &TargetPlacement::storedPosition); }

private:
    void OnCreate() override;
    void OnLateUpdate() override;

    Engine::Handle<Engine::SceneObject> target;
};

// Reports the pointer's presses, positions and releases in pixels, whatever is under the pointer.
class BattleInput : public Engine::Component
{
public:
    Engine::Listeners<glm::vec2> onScreenInputDown;
    Engine::Listeners<glm::vec2> onScreenInput; // called in each frame in which the pointer is still held
    Engine::Listeners<glm::vec2> onScreenInputUp;

private:
    void OnUpdate() override;
};

// A plain shot for trying things out: flies straight, bursts, and destroys itself.
class ProtoProjectile : public Engine::Component
{
public:
    Engine::Handle<Engine::SceneObject> startFX, idleFX, deathFX;
    float deathTime = 0; // seconds from the burst until it destroys itself
    Engine::Listeners<> onComplete;

    void Init(const glm::vec3& start, const glm::vec3& end, float seconds); // calls after the first do nothing

    template <class F> static void Fields(F& f)
    {
        f("startFX", &ProtoProjectile::startFX);
        f("idleFX", &ProtoProjectile::idleFX);
        f("deathFX", &ProtoProjectile::deathFX);
        f("deathTime", &ProtoProjectile::deathTime);
    }

private:
    Engine::Routine Fly(glm::vec3 end, float seconds);

    bool isLaunched = false;
};

} // namespace Krel
