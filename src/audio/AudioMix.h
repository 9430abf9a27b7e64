#pragma once
// Sets the volume of its categories while it is active, unless a more urgent mix claims them. AudioMixer activates and
// deactivates it. It gives its categories up when it is destroyed.

#include "audio/AudioCategory.h"
#include "engine/scene/Component.h"

#include <vector>

class AudioMix : public Engine::Component
{
public:
    bool activateAtStart = true;
    std::vector<Engine::Handle<AudioCategory>> audioCategories;
    float volumeDB = 0;
    int priority = 128;    // from 0 to 255; the mix with the lowest number wins
    float fadeInTime = 0;  // seconds in which the mix takes over its categories
    float fadeOutTime = 0; // seconds in which the mix gives its categories up

    // These only count the activations. Use AudioMixer's methods, which call these.
    void Activate() { ++referenceCount; }
    void Deactivate(bool force) { referenceCount = force ? 0 : std::max(referenceCount - 1, 0); }
    bool GetIsActive() const { return referenceCount > 0; }

    template <class F> static void Fields(F& f)
    {
        f("activateAtStart", &AudioMix::activateAtStart);
        f("categories", &AudioMix::audioCategories);
        f("volume", &AudioMix::volumeDB);
        f("priority", &AudioMix::priority);
        f("fadeIn", &AudioMix::fadeInTime);
        f("fadeOut", &AudioMix::fadeOutTime);
    }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

    int referenceCount = 0;
};
