#include "audio/AudioMixer.h"

#include "audio/VolumeAndPitch.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/events/Messenger.h"
#include "json/Find.h"

using Engine::Handle;
using Tzor::Trevane::Messenger;
namespace Utilities = Tzor::Trevane::Utilities;

static Handle<AudioMixer> theMixer;

AudioMixer& AudioMixer::Instance()
{
    if (!theMixer) {
        Engine::SceneObject& object = Engine::World::Instance().Create("AudioMixer");
        object.keptAcrossScenes = true;
        theMixer = &object.Add<AudioMixer>();
    }
    return *theMixer.Get();
}

bool AudioMixer::Exists()
{
    return static_cast<bool>(theMixer);
}

void AudioMixer::OnCreate()
{
    Messenger<AudioMix*>::AddListener(Object(), "ActivateAudioMix", {this, &AudioMixer::OnActivateAudioMix});
    Messenger<AudioMix*, bool>::AddListener(Object(), "DeactivateAudioMix", {this, &AudioMixer::OnDeactivateAudioMix});
}

void AudioMixer::OnUpdate()
{
    std::erase_if(audioCategoryTrackers, [](const CategoryTracker& tracker) { return !tracker.category; });
    for (const CategoryTracker& tracker : audioCategoryTrackers)
        tracker.category.Get()->UpdateLerpers(static_cast<float>(Engine::Clock::Instance().FrameTime()));
}

void AudioMixer::OnDestroy()
{
    for (const Handle<AudioMix>& mix : std::vector(audioMixes))
        DeactivateAudioMix(mix.Get(), true, false);
}

void AudioMixer::ActivateAudioMix(AudioMix* mix, bool UseTransitionTime)
{
    if (!mix)
        return;
    RegisterAudioMix(mix);
    const bool wasActive = mix->GetIsActive();
    mix->Activate();
    if (wasActive)
        return;

    for (const Handle<AudioCategory>& listed : mix->audioCategories)
        if (AudioCategory* category = listed.Get()) {
            const AudioMix* governor = TrackerOf(*category).governor.Get();
            if (!governor || mix->priority < governor->priority)
                HandOver(*category, mix, UseTransitionTime ? mix->fadeInTime : 0);
        }
}

void AudioMixer::DeactivateAudioMix(AudioMix* mix, bool Force, bool UseTransitionTime)
{
    if (!mix || !mix->GetIsActive())
        return;
    mix->Deactivate(Force);
    if (mix->GetIsActive())
        return;

    for (const CategoryTracker& tracker : audioCategoryTrackers)
        if (AudioCategory* category = tracker.category.Get(); category && tracker.governor == Handle(mix))
            HandOver(*category, GetHighestPriorityActiveAudioMixForAudioCategory(*category),
                     UseTransitionTime ? mix->fadeOutTime : 0);
    UnregisterAudioMix(mix);
}

void AudioMixer::ReapplyAudioMix(AudioMix* mix)
{
    DeactivateAudioMix(mix, true, false);
    ActivateAudioMix(mix, false);
}

void AudioMixer::RegisterAudioMix(AudioMix* mix)
{
    if (!mix || std::ranges::count(audioMixes, Handle(mix)) > 0)
        return;
    audioMixes.push_back(mix);
    for (const Handle<AudioCategory>& listed : mix->audioCategories)
        if (AudioCategory* category = listed.Get())
            RegisterAudioCategory(*category);
}

void AudioMixer::UnregisterAudioMix(AudioMix* mix)
{
    std::erase(audioMixes, Handle(mix));
}

AudioMix* AudioMixer::GetHighestPriorityActiveAudioMixForAudioCategory(AudioCategory& category) const
{
    AudioMix* best = nullptr;
    for (const Handle<AudioMix>& registered : audioMixes) {
        AudioMix* mix = registered.Get();
        if (mix && mix->GetIsActive() && std::ranges::count(mix->audioCategories, Handle(&category)) > 0 &&
            (!best || mix->priority < best->priority))
            best = mix;
    }
    return best;
}

AudioMixer::CategoryTracker& AudioMixer::TrackerOf(AudioCategory& category)
{
    auto* found = Json::FindRow(audioCategoryTrackers, Handle(&category), &CategoryTracker::category);
    return found ? *found : audioCategoryTrackers.emplace_back(CategoryTracker{&category});
}

// A category that no mix governs returns to its base volume.
void AudioMixer::HandOver(AudioCategory& category, AudioMix* governor, float time)
{
    TrackerOf(category).governor = governor;
    category.SetVolumeScalar(governor ? Utilities::VolumeDecibelsToScalar(governor->volumeDB) : 1, time);
}
