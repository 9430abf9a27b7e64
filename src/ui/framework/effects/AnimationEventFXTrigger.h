#pragma once
// Lets the events of a clip start particles, other clips and effects, each by its index in a list.

#include "animation/ClipPlayer.h"
#include "particles/ParticleSystem.h"
#include "ui/framework/effects/UIFXController.h"

class AnimationEventFXTrigger : public Engine::Component
{
public:
    std::vector<Engine::Handle<Engine::ParticleSystem>> particles;
    std::vector<Engine::Handle<Engine::ClipPlayer>> animations;
    std::vector<Engine::Handle<Krel::UI::UIFXController>> fxControllers;

    // These do nothing if the list has no entry at the index.
    virtual void PlayParticle(int index);
    virtual void StopPartcle(int index);
    void PlayAnimation(int index);

    // These log an error if the list has no entry at the index.
    void PlayEC(int index);
    void StopEC(int index);

    template <class F> static void Fields(F& f)
    {
        f("particles", &AnimationEventFXTrigger::particles);
        f("animations", &AnimationEventFXTrigger::animations);
        f("fxControllers", &AnimationEventFXTrigger::fxControllers);
        f.Method("PlayParticle", &AnimationEventFXTrigger::PlayParticle);
        f.Method("StopPartcle", &AnimationEventFXTrigger::StopPartcle);
        f.Method("PlayAnimation", &AnimationEventFXTrigger::PlayAnimation);
        f.Method("PlayEC", &AnimationEventFXTrigger::PlayEC);
        f.Method("StopEC", &AnimationEventFXTrigger::StopEC);
    }

private:
    Krel::UI::UIFXController* ControllerAt(int index) const;
};
