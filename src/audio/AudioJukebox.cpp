#include "audio/AudioJukebox.h"

#include "audio/GlobalSettings.h"
#include "engine/Log.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/Messenger.h"

using Tzor::Trevane::GlobalSettings;
using Tzor::Trevane::Messenger;

namespace {

const Engine::ComponentClasses<AudioJukebox> jukeboxClass;

template <class Jukebox, class... Args>
void Answer(bool listens, std::string_view message, Jukebox* jukebox, void (Jukebox::*method)(Args...))
{
    (listens ? Messenger<Args...>::AddListener : Messenger<Args...>::RemoveListener)(jukebox->Object(), message,
                                                                                     {jukebox, method});
}

} // namespace

void AudioJukeboxBase::OnCreate()
{
    GlobalSettings::GetGlobalSettingsGameObject();
}

void AudioJukeboxBase::OnStart()
{
    bool isMuted = false;
    Messenger<bool&>::Broadcast(&GlobalSettings::GetGlobalSettingsGameObject(), "GetIsMusicMuted", isMuted);
    Mute(isMuted, true);
}

void AudioJukeboxBase::Listen(bool listens)
{
    Answer(listens, "MuteAudioJukebox", this, &AudioJukeboxBase::Mute);
    Answer(listens, "Restart", this, &AudioJukeboxBase::Restart);
}

AudioEmitter& AudioJukeboxBase::AddEmitter()
{
    return *m_AudioEmitters.emplace_back(&Object().Add<AudioEmitter>()).Get();
}

void AudioJukeboxBase::Mute(bool DoMute, bool OnlyIfIsForMusic)
{
    if (m_IsForMusic || !OnlyIfIsForMusic)
        for (const auto& emitter : m_AudioEmitters)
            emitter.Get()->Mute(DoMute);
}

void AudioJukebox::OnCreate()
{
    AudioJukeboxBase::OnCreate();
    m_CurrentAudioEvent = m_AudioEvent;
    AddEmitter().m_AudioEvent = m_AudioEvent;
    AddEmitter().m_AudioEvent = m_AudioEvent;
}

void AudioJukebox::Listen(bool listens)
{
    AudioJukeboxBase::Listen(listens);
    Answer(listens, "SetAudioJukeboxAudioEvent", this, &AudioJukebox::SetAudioEvent);
    Answer(listens, "StopCurrentJukeboxAudio", this, &AudioJukebox::StopCurrent);
}

void AudioJukebox::SetAudioEvent(AudioEvent* event)
{
    if (!event)
        Engine::LogInfo("No event!?!");
    if (!event || event != CurrentAudioEvent()) {
        FadeOutCurrent(m_FadeOutTime);
        m_CurrentAudioEvent = event;
        m_CurrentAudioEmitterID = 1 - m_CurrentAudioEmitterID;

        // A stream that this emitter is still fading out would never be dropped.
        const AudioEvent* replaced = CurrentEmitter().m_AudioEvent.Get();
        if (replaced && replaced != event && replaced->destroyClipsOnDelete)
            replaced->Object().Destroy();
        CurrentEmitter().Stop(false, false);
        CurrentEmitter().m_AudioEvent = event;
    }
    CurrentEmitter().SelectAndPlayAudioClip();
    CurrentEmitter().FadeIn(m_FadeInTime);
}

void AudioJukebox::StopCurrent()
{
    FadeOutCurrent(1);
}

void AudioJukebox::FadeOutCurrent(float time)
{
    if (CurrentEmitter().GetIsPlaying())
        CurrentEmitter().FadeOut(time);
}
