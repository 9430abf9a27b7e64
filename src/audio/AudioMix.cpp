#include "audio/AudioMix.h"

#include "audio/AudioMixer.h"
#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<AudioMix> audioMixClass;

void AudioMix::OnCreate()
{
    AudioMixer::Instance();
    priority = std::clamp(priority, 0, 255);
    fadeInTime = std::max(fadeInTime, 0.f);
    fadeOutTime = std::max(fadeOutTime, 0.f);
}

void AudioMix::OnStart()
{
    if (activateAtStart)
        AudioMixer::Instance().ActivateAudioMix(this, true);
}

void AudioMix::OnDestroy()
{
    if (AudioMixer::Exists())
        AudioMixer::Instance().DeactivateAudioMix(this, true, true);
}
