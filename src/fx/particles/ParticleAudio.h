#pragma once
// Plays a sound once for each particle that is about to die, such as a rocket that bursts. Put it on the object of the
// system.

#include "audio/AudioEvent.h"
#include "particles/ParticleSystem.h"

class ParticleAudio final : public Engine::Component
{
public:
    AudioEventRef audioEvent;
    Engine::Handle<Engine::ParticleSystem> ps; // none: the system on this component's object
    float threshold = 1.f / 30;                // the sound starts when a particle has this many seconds left

    template <class F> static void Fields(F& f)
    {
        f("audioEvent", &ParticleAudio::audioEvent);
        f("ps", &ParticleAudio::ps);
        f("threshold", &ParticleAudio::threshold);
    }

private:
    void OnUpdate() override;
};
