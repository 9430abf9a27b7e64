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
    return *audioEmitters.emplace_back(&Object().Add<AudioEmitter>()).Get();
}

void AudioJukeboxBase::Mute(bool DoMute, bool OnlyIfIsForMusic)
{
    if (isForMusic || !OnlyIfIsForMusic)
        for (const auto& emitter : audioEmitters)
            emitter.Get()->Mute(DoMute);
}

void AudioJukebox::OnCreate()
{
    AudioJukeboxBase::OnCreate();
    currentAudioEvent = audioEvent;
    AddEmitter().audioEvent = audioEvent;
    AddEmitter().audioEvent = audioEvent;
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
        FadeOutCurrent(fadeOutTime);
        currentAudioEvent = event;
        currentAudioEmitterID = 1 - currentAudioEmitterID;

        // If this emitter is still fading out a stream, drops that stream, since nothing else would.
        const AudioEvent* replaced = CurrentEmitter().audioEvent.Get();
        if (replaced && replaced != event && replaced->destroyClipsOnDelete)
            replaced->Object().Destroy();
        CurrentEmitter().Stop(false, false);
        CurrentEmitter().audioEvent = event;
    }
    CurrentEmitter().SelectAndPlayAudioClip();
    CurrentEmitter().FadeIn(fadeInTime);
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
