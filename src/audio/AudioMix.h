#pragma once
// A volume for a group of categories, which holds while the mix is active and no more urgent one claims them. It is
// activated and deactivated through AudioMixer, and gives its categories up when it is destroyed.

#include "audio/AudioCategory.h"
#include "engine/scene/Component.h"

#include <vector>

class AudioMix : public Engine::Component
{
public:
    bool ActivateAtStart = true;
    std::vector<Engine::Handle<AudioCategory>> AudioCategories;
    float VolumeDB = 0;
    int Priority = 128;    // from 0 to 255; the mix with the lowest number wins
    float FadeInTime = 0;  // seconds in which it takes over its categories
    float FadeOutTime = 0; // seconds in which it gives them up

    // These only count the activations. Call AudioMixer, which calls them.
    void Activate() { ++m_ReferenceCount; }
    void Deactivate(bool force) { m_ReferenceCount = force ? 0 : std::max(m_ReferenceCount - 1, 0); }
    bool GetIsActive() const { return m_ReferenceCount > 0; }

    template <class F> static void Fields(F& f)
    {
        f("activateAtStart", &AudioMix::ActivateAtStart);
        f("categories", &AudioMix::AudioCategories);
        f("volume", &AudioMix::VolumeDB);
        f("priority", &AudioMix::Priority);
        f("fadeIn", &AudioMix::FadeInTime);
        f("fadeOut", &AudioMix::FadeOutTime);
    }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

    int m_ReferenceCount = 0;
};
