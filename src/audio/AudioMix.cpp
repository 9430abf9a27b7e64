#include "audio/AudioMix.h"

#include "audio/AudioMixer.h"
#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<AudioMix> audioMixClass;

void AudioMix::OnCreate()
{
    AudioMixer::Instance();
    Priority = std::clamp(Priority, 0, 255);
    FadeInTime = std::max(FadeInTime, 0.f);
    FadeOutTime = std::max(FadeOutTime, 0.f);
}

void AudioMix::OnStart()
{
    if (ActivateAtStart)
        AudioMixer::Instance().ActivateAudioMix(this, true);
}

void AudioMix::OnDestroy()
{
    if (AudioMixer::Exists())
        AudioMixer::Instance().DeactivateAudioMix(this, true, true);
}
