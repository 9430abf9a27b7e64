#pragma once
// On a unit of a swarm, in place of an animator: shows the baked frames of its clips (KrelKeyframeManager.h) by the
// ticks of the battle. All clips loop, except the intro.

#include "arena/animation/KrelKeyframeManager.h"
#include "graphics/cameras/MeshRenderer.h"

namespace Krel {

class KrelActor;

class KrelKeyframeAnimator : public Engine::Component
{
public:
    enum class KeyframeState
    {
        IDLE,
        RUN,
        ATTACK,
        INTRO,
        UNKNOWN,
    };

    Engine::Handle<Engine::MeshRenderer> body; // the mesh to animate; the bones are children of its object

    void Initialize(std::string unitId); // calls after the first do nothing
    void PlayState(KeyframeState state); // ignored if the state is playing or has no clip
    bool HasState(KeyframeState state) const { return ClipOf(state); }
    KeyframeState State() const { return currentState; }
    void Stop() { isRunning = false; } // until PlayState is called again
    void UpdateTicks(float dt);

    template <class F> static void Fields(F& f) { f("body", &KrelKeyframeAnimator::body); }

private:
    using Clip = KrelKeyframeInfo::KeyframeInfo;

    const Clip* ClipOf(KeyframeState state) const;
    void Show(const KrelKeyframeInfo::FrameInfo& frame);

    Engine::Handle<KrelKeyframeManager> manager; // owns the clips
    std::array<const Clip*, static_cast<int>(KeyframeState::UNKNOWN)> clips{};
    std::vector<Engine::Handle<Engine::SceneObject>> bones;
    Engine::Handle<KrelActor> actor;
    KeyframeState currentState = KeyframeState::UNKNOWN;
    float currentTime = 0;
    int currentFrame = -1;
    bool isRunning = false;
};

} // namespace Krel
