#include "audio/AudioEmitter.h"

#include "audio/AudioCategory.h"
#include "audio/AudioManager.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/Utilities.h"
#include "sound/AudioListener.h"

using Engine::AudioListener;
using Engine::AudioSource;
using Engine::SceneObject;
namespace Utilities = Tzor::Trevane::Utilities;

static const Engine::ComponentClasses<AudioEmitter> audioEmitterClass;

void AudioEmitter::Fade::Set(FadeState newState, float time)
{
    // A fade goes on from the level that the last one has reached.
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
    m_AudioSourceTrackers.push_back({.source = &Object().Add<AudioSource>()});
    SetVolumeDB(m_InitialVolumeDB);
    SetPitchST(m_InitialPitchST);
}

void AudioEmitter::OnStart()
{
    if (m_PlayAtStart)
        Play();
}

void AudioEmitter::OnUpdate()
{
    UpdateAudioSources(static_cast<float>(Engine::Clock::Instance().FrameTime()));
}

void AudioEmitter::OnDestroy()
{
    for (const AudioSourceTracker& tracker : std::exchange(m_AudioSourceTrackers, {}))
        if (AudioSource* source = tracker.source.Get()) {
            if (&source->Object() == &Object())
                source->Stop();
            else
                source->Object().Destroy();
        }
}

bool AudioEmitter::Play(AudioEvent* ev)
{
    m_AudioEvent = ev;
    return SelectAndPlayAudioClip();
}

bool AudioEmitter::SelectAndPlayAudioClip()
{
    AudioEvent* ev = m_AudioEvent.Get();
    if (!ev || !ev->GetHasAudioClips() || m_AudioSourceTrackers.empty())
        return false;
    AudioSourceTracker* tracker = m_PlayMode == PlayMode::Interrupt ? PrimeOwnSource(*ev) : PrimeExtraSource(*ev);
    if (!tracker)
        return false;
    AudioSource& source = *tracker->source.Get();
    if (!source.clip)
        return true;

    tracker->event = ev;
    tracker->category = ev->Category();
    tracker->nativeVolumeScalar = source.volume;
    if (ev->m_FadeInTime > 0)
        tracker->fade.Set(FadeState::In, ev->m_FadeInTime);
    ApplyPan(source);
    ApplyVolume(*tracker, source);
    source.pitch *= m_PitchScalar;
    source.Play(ev->m_Delay);
    return true;
}

AudioEmitter::AudioSourceTracker* AudioEmitter::PrimeOwnSource(AudioEvent& ev)
{
    AudioSourceTracker& own = m_AudioSourceTrackers.front();
    AudioSource* source = own.source.Get();
    if (!source)
        return nullptr;
    source->Stop();
    own.fade.Set(FadeState::None);
    return ev.PrimeAudioSource(*source) ? &own : nullptr;
}

AudioEmitter::AudioSourceTracker* AudioEmitter::PrimeExtraSource(AudioEvent& ev)
{
    const bool follows = m_PlayMode == PlayMode::Stack;
    SceneObject& object =
        Engine::World::Instance().Create(Object().name + "_AudioEmitter", follows ? &Object() : nullptr);
    AudioSource& source = object.Add<AudioSource>();
    if (!ev.PrimeAudioSource(source) || !source.clip) {
        object.Destroy();
        return nullptr;
    }
    if (!follows)
        object.SetPosition(Object().WorldPosition());
    return &m_AudioSourceTrackers.emplace_back(AudioSourceTracker{.source = &source});
}

void AudioEmitter::Stop(bool OnlyLoops, bool AllowNativeFadeOut)
{
    for (AudioSourceTracker& tracker : m_AudioSourceTrackers) {
        AudioSource* source = tracker.source.Get();
        if (!source || (OnlyLoops && !source->loop))
            continue;
        if (const AudioEvent* ev = tracker.event.Get(); AllowNativeFadeOut && ev && ev->m_FadeOutTime > 0)
            tracker.fade.Set(FadeState::Out, ev->m_FadeOutTime);
        else
            source->Stop();
    }
}

void AudioEmitter::FadeIn(float time)
{
    m_Fade.Set(FadeState::In, time);
    OnUpdate();
}

void AudioEmitter::FadeOut(float time)
{
    m_Fade.Set(FadeState::Out, time);
    OnUpdate();
}

bool AudioEmitter::GetIsPlaying(const AudioEvent* test) const
{
    return std::ranges::any_of(m_AudioSourceTrackers, [test](const AudioSourceTracker& tracker) {
        const AudioSource* source = tracker.source.Get();
        return source && (source->IsPlaying() || AudioListener::paused) && (!test || tracker.event.Get() == test);
    });
}

void AudioEmitter::Mute(bool mute)
{
    m_IsMuted = mute;
    for (const AudioSourceTracker& tracker : m_AudioSourceTrackers)
        if (AudioSource* source = tracker.source.Get())
            source->mute = mute;
}

void AudioEmitter::SetVolumeScalar(float volume)
{
    m_VolumeScalar = std::clamp(volume, AudioCategory::Silence, 1.f);
}

void AudioEmitter::SetVolumeDB(float decibels)
{
    SetVolumeScalar(Utilities::VolumeDecibelsToScalar(decibels));
}

void AudioEmitter::SetPitchScalar(float pitch)
{
    m_PitchScalar = std::clamp(pitch, 1 / 16.f, 16.f);
}

void AudioEmitter::SetPitchST(float semitones)
{
    SetPitchScalar(Utilities::PitchSemitonesToScalar(semitones));
}

void AudioEmitter::UpdateAudioSources(float dt)
{
    FreeFinishedSources();
    m_Fade.timer.Update(dt);
    for (AudioSourceTracker& tracker : m_AudioSourceTrackers) {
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

    if (m_Fade.IsFadedOut()) {
        Stop(false, false);
        m_Fade.Set(FadeState::None);
        if (const AudioEvent* ev = m_AudioEvent.Get(); ev && ev->Object().IsInScene())
            ev->Object().Destroy();
    }
}

void AudioEmitter::FreeFinishedSources()
{
    for (size_t i = m_AudioSourceTrackers.size(); i-- > 1;) {
        const AudioSource* source = m_AudioSourceTrackers[i].source.Get();
        if (source && (source->IsPlaying() || AudioListener::paused))
            continue;
        if (source)
            source->Object().Destroy();
        m_AudioSourceTrackers.erase(m_AudioSourceTrackers.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

void AudioEmitter::ApplyVolume(const AudioSourceTracker& tracker, AudioSource& source) const
{
    source.volume = tracker.fade.VolumeScalar() * m_Fade.VolumeScalar() * m_VolumeScalar * tracker.nativeVolumeScalar;
    if (AudioCategory* category = tracker.category.Get())
        source.volume *= category->GetVolumeScalar() * category->GetDuckMultiplier();
    source.mute = m_IsMuted;
}

// What lies 45 degrees or more off the listener's axis is wholly on one side.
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
