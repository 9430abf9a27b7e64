#include "fx/particles/ParticleAudio.h"

#include "audio/AudioManager.h"
#include "engine/scene/ComponentClass.h"

using namespace Engine;

static const ComponentClasses<ParticleAudio> particleAudioClass;

void ParticleAudio::OnUpdate()
{
    const ParticleSystem* system = ps ? ps.Get() : Object().Get<ParticleSystem>();
    AudioManager* audio = AudioManager::Existing();
    if (!system || !system->IsPlaying() || !audio)
        return;
    for (const Particle& particle : system->Particles())
        if (particle.remainingLifetime <= threshold)
            audio->PlayUI(audioEvent.Get(), false, nullptr, true);
}
