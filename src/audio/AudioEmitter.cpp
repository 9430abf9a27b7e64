#include "audio/AudioEmitter.h"

#include "audio/AudioCategory.h"
#include "audio/AudioManager.h"
#include "audio/VolumeAndPitch.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "sound/AudioListener.h"

using Engine::AudioListener;
using Engine::AudioSource;
using Engine::SceneObject;
namespace Utilities = Tzor::Trevane::Utilities;

static const Engine::ComponentClasses<AudioEmitter> audioEmitterClass;

void AudioEmitter::Fade::Set(FadeState newState, float time)
{
    // A fade goes on from the level that the last fade has reached.
    float share = 1;
    if (state != FadeState::None)
        share = state == newState ? timer.GetRemainingRatio() : timer.GetElapsedRatio();
    state = newState;
    timer.SetLength(std::max(time, 0.0001f));
    timer.SetRemaining(state == FadeState::None ? 0 : share * timer.GetLength());
}

float AudioEmitter::Fade::VolumeScalar() const
{
    if (state == FadeState::None)
        return 1;
    return state == FadeState::In ? timer.GetElapsedRatio() : timer.GetRemainingRatio();
}

void AudioEmitter::OnCreate()
{
    audioSourceTrackers.push_back({.source = &Object().Add<AudioSource>()});
    SetVolumeDB(initialVolumeDB);
    SetPitchST(initialPitchST);
}

void AudioEmitter::OnStart()
{
    if (playAtStart)
        Play();
}

void AudioEmitter::OnUpdate()
{
    UpdateAudioSources(static_cast<float>(Engine::Clock::Instance().FrameTime()));
}

void AudioEmitter::OnDestroy()
{
    for (const AudioSourceTracker& tracker : std::exchange(audioSourceTrackers, {}))
        if (AudioSource* source = tracker.source.Get()) {
            if (&source->Object() == &Object())
                source->Stop();
            else
                source->Object().Destroy();
        }
}

bool AudioEmitter::Play(AudioEvent* ev)
{
    audioEvent = ev;
    return SelectAndPlayAudioClip();
}

bool AudioEmitter::SelectAndPlayAudioClip()
{
    AudioEvent* ev = audioEvent.Get();
    if (!ev || !ev->GetHasAudioClips() || audioSourceTrackers.empty())
        return false;
    AudioSourceTracker* tracker = playMode == PlayMode::Interrupt ? PrimeOwnSource(*ev) : PrimeExtraSource(*ev);
    if (!tracker)
        return false;
    AudioSource& source = *tracker->source.Get();
    if (!source.clip)
        return true;

    tracker->event = ev;
    tracker->category = ev->Category();
    tracker->fadeOutTime = ev->fadeOutTime;
    tracker->nativeVolumeScalar = source.volume;
    if (ev->fadeInTime > 0)
        tracker->fade.Set(FadeState::In, ev->fadeInTime);
    ApplyPan(source);
    ApplyVolume(*tracker, source);
    source.pitch *= pitchScalar;
    source.Play(ev->delay);
    return true;
}

AudioEmitter::AudioSourceTracker* AudioEmitter::PrimeOwnSource(AudioEvent& ev)
{
    AudioSourceTracker& own = audioSourceTrackers.front();
    AudioSource* source = own.source.Get();
    if (!source)
        return nullptr;
    source->Stop();
    own.fade.Set(FadeState::None);
    fade.Set(FadeState::None); // it was that of the sound which ends here
    return ev.PrimeAudioSource(*source) ? &own : nullptr;
}

AudioEmitter::AudioSourceTracker* AudioEmitter::PrimeExtraSource(AudioEvent& ev)
{
    const bool follows = playMode == PlayMode::Stack;
    SceneObject& object =
        Engine::World::Instance().Create(Object().name + "_AudioEmitter", follows ? &Object() : nullptr);
    AudioSource& source = object.Add<AudioSource>();
    if (!ev.PrimeAudioSource(source) || !source.clip) {
        object.Destroy();
        return nullptr;
    }
    if (!follows)
        object.SetPosition(Object().WorldPosition());
    return &audioSourceTrackers.emplace_back(AudioSourceTracker{.source = &source});
}

void AudioEmitter::Stop(bool OnlyLoops, bool AllowNativeFadeOut)
{
    for (AudioSourceTracker& tracker : audioSourceTrackers) {
        AudioSource* source = tracker.source.Get();
        if (!source || (OnlyLoops && !source->loop))
            continue;
        if (AllowNativeFadeOut && tracker.fadeOutTime > 0)
            tracker.fade.Set(FadeState::Out, tracker.fadeOutTime);
        else
            source->Stop();
    }
}

void AudioEmitter::FadeIn(float time)
{
    fade.Set(FadeState::In, time);
    OnUpdate();
}

void AudioEmitter::FadeOut(float time)
{
    fade.Set(FadeState::Out, time);
    OnUpdate();
}

bool AudioEmitter::GetIsPlaying(const AudioEvent* test) const
{
    return std::ranges::any_of(audioSourceTrackers, [test](const AudioSourceTracker& tracker) {
        const AudioSource* source = tracker.source.Get();
        return source && (source->IsPlaying() || AudioListener::paused) && (!test || tracker.event.Get() == test);
    });
}

void AudioEmitter::Mute(bool mute)
{
    isMuted = mute;
    for (const AudioSourceTracker& tracker : audioSourceTrackers)
        if (AudioSource* source = tracker.source.Get())
            source->mute = mute;
}

void AudioEmitter::SetVolumeScalar(float volume)
{
    volumeScalar = std::clamp(volume, AudioCategory::SILENCE, 1.f);
}

void AudioEmitter::SetVolumeDB(float decibels)
{
    SetVolumeScalar(Utilities::VolumeDecibelsToScalar(decibels));
}

void AudioEmitter::SetPitchScalar(float pitch)
{
    pitchScalar = std::clamp(pitch, 1 / 16.f, 16.f);
}

void AudioEmitter::SetPitchST(float semitones)
{
    SetPitchScalar(Utilities::PitchSemitonesToScalar(semitones));
}

void AudioEmitter::UpdateAudioSources(float dt)
{
    FreeFinishedSources();
    fade.timer.Update(dt);
    for (AudioSourceTracker& tracker : audioSourceTrackers) {
        AudioSource* source = tracker.source.Get();
        if (!source)
            continue;
        tracker.fade.timer.Update(dt);
        ApplyPan(*source);
        ApplyVolume(tracker, *source);
        if (tracker.fade.IsFadedOut()) {
            source->Stop();
            tracker.fade.Set(FadeState::None);
        }
    }

    if (fade.IsFadedOut()) {
        Stop(false, false);
        fade.Set(FadeState::None);
        if (const AudioEvent* ev = audioEvent.Get(); ev && ev->Object().IsInScene())
            ev->Object().Destroy();
    }
}

void AudioEmitter::FreeFinishedSources()
{
    for (size_t i = audioSourceTrackers.size(); i-- > 1;) {
        const AudioSource* source = audioSourceTrackers[i].source.Get();
        if (source && (source->IsPlaying() || AudioListener::paused))
            continue;
        if (source)
            source->Object().Destroy();
        audioSourceTrackers.erase(audioSourceTrackers.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

void AudioEmitter::ApplyVolume(const AudioSourceTracker& tracker, AudioSource& source) const
{
    source.volume = tracker.fade.VolumeScalar() * fade.VolumeScalar() * volumeScalar * tracker.nativeVolumeScalar;
    if (AudioCategory* category = tracker.category.Get())
        source.volume *= category->GetVolumeScalar() * category->GetDuckMultiplier();
    source.mute = isMuted;
}

// A sound whose direction is 45 degrees or more from where the listener looks is heard on one side only.
void AudioEmitter::ApplyPan(AudioSource& source) const
{
    const AudioManager* audio = AudioManager::Existing();
    const SceneObject* listener = audio ? audio->battleListener.Get() : nullptr;
    if (!usePan || !panObject || !listener)
        return;
    const glm::vec3 direction = panObject.Get()->WorldPosition() - listener->WorldPosition() * glm::vec3(1, 0, 1);
    const float side = glm::cross(listener->Forward(), direction).y < 0 ? -1 : 1;
    source.pan = side * std::min(Engine::Angle(direction, listener->Forward()) / 45, 1.f);
}
