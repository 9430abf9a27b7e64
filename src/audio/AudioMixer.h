#pragma once
// Knows which mix governs each category, and advances the fades of the categories' volumes every frame. There is one,
// made at first use and kept across scenes. The Messenger can also reach it, by "ActivateAudioMix" (AudioMix*) and
// "DeactivateAudioMix" (AudioMix*, bool force). AudioManager sets the volumes of the same categories when the player
// changes the settings; whichever sets a volume last wins.

#include "audio/AudioMix.h"
#include "engine/scene/Component.h"

#include <vector>

class AudioMixer : public Engine::Component
{
public:
    static AudioMixer& Instance();
    static bool Exists();

    // A mix that was activated several times needs as many deactivations, or a forced one. Null is ignored.
    void ActivateAudioMix(AudioMix* mix, bool UseTransitionTime);
    void DeactivateAudioMix(AudioMix* mix, bool Force, bool UseTransitionTime);
    void ReapplyAudioMix(AudioMix* mix);

    void RegisterAudioMix(AudioMix* mix);
    void UnregisterAudioMix(AudioMix* mix);
    void RegisterAudioCategory(AudioCategory& category) { TrackerOf(category); }

    // If several mixes share the highest priority, returns the one that was registered first. Null if no active mix
    // lists the category.
    AudioMix* GetHighestPriorityActiveAudioMixForAudioCategory(AudioCategory& category) const;

private:
    struct CategoryTracker
    {
        Engine::Handle<AudioCategory> category;
        Engine::Handle<AudioMix> governor;
    };

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;
    void OnActivateAudioMix(AudioMix* mix) { ActivateAudioMix(mix, true); }
    void OnDeactivateAudioMix(AudioMix* mix, bool force) { DeactivateAudioMix(mix, force, true); }

    CategoryTracker& TrackerOf(AudioCategory& category);
    void HandOver(AudioCategory& category, AudioMix* governor, float time);

    std::vector<Engine::Handle<AudioMix>> audioMixes;
    std::vector<CategoryTracker> audioCategoryTrackers;
};
