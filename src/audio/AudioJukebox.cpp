#include "audio/AudioJukebox.h"

#include "audio/GlobalSettings.h"
#include "engine/Log.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/Messenger.h"

using Tzor::Trevane::GlobalSettings;
using Tzor::Trevane::Messenger;

namespace {

const Engine::ComponentClasses<AudioJukebox, AudioJukeboxSequenced> jukeboxClasses;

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

void AudioJukeboxSequenced::OnCreate()
{
    AudioJukeboxBase::OnCreate();
    AddEmitter().m_PlayMode = AudioEmitter::PlayMode::Stack; // a node fades out under the next one
}

void AudioJukeboxSequenced::OnStart()
{
    AudioJukeboxBase::OnStart();
    Restart();
}

void AudioJukeboxSequenced::OnUpdate()
{
    if (m_Timer.GetIsRunning()) {
        m_Timer.Update();
        if (m_Timer.GetIsElapsed())
            Advance();
    } else if (const auto* node = CurrentNode(); node && !Emitter().GetIsPlaying(node->m_AudioEvent.Get())) {
        Advance();
    }
}

void AudioJukeboxSequenced::Listen(bool listens)
{
    AudioJukeboxBase::Listen(listens);
    Answer(listens, "AudioJukeboxAdvance", this, &AudioJukeboxSequenced::Advance);
}

void AudioJukeboxSequenced::Restart()
{
    if (m_CurrentAudioJukeboxSequenceNodeIndex == NodeAfter(-1))
        return;
    m_CurrentAudioJukeboxSequenceNodeIndex = -1;
    Advance();
}

void AudioJukeboxSequenced::Advance()
{
    m_CurrentAudioJukeboxSequenceNodeIndex = NodeAfter(m_CurrentAudioJukeboxSequenceNodeIndex);
    const AudioJukeboxSequenceNode* node = CurrentNode();
    if (!node)
        return;
    m_Timer = Tzor::Trevane::Timer(std::max(node->m_Duration, 0.f));
    Emitter().Stop();
    Emitter().Play(node->m_AudioEvent.Get());
}

const AudioJukeboxSequenced::AudioJukeboxSequenceNode* AudioJukeboxSequenced::CurrentNode() const
{
    const int index = m_CurrentAudioJukeboxSequenceNodeIndex;
    return index >= 0 && index < std::ssize(m_AudioJukeboxSequenceNodes) ? &m_AudioJukeboxSequenceNodes[index]
                                                                         : nullptr;
}

// The number of nodes if none follows.
int AudioJukeboxSequenced::NodeAfter(int index) const
{
    const auto count = static_cast<int>(m_AudioJukeboxSequenceNodes.size());
    while (++index < count)
        if (m_AudioJukeboxSequenceNodes[index].m_AudioEvent.Get())
            return index;
    return count;
}
