#include "fx/particles/ParticleAudio.h"

#include "audio/AudioManager.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"

using namespace Engine;

static const ComponentClasses<ParticleAudio> particleAudioClass;

void ParticleAudio::OnUpdate()
{
    const ParticleSystem* system = ps ? ps.Get() : Object().Get<ParticleSystem>();
    AudioManager* audio = AudioManager::Existing();
    if (!system || !system->IsPlaying() || !audio)
        return;
    // Later in this frame, particles advance by its time. It may be too long for them to be seen within the threshold.
    const auto frameTime = static_cast<float>(Clock::Instance().FrameTime());
    for (const Particle& particle : system->Particles())
        if (particle.remainingLifetime > threshold && particle.remainingLifetime - frameTime <= threshold)
            audio->PlayUI(audioEvent.Get(), false, nullptr, true);
}
