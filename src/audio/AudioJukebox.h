#pragma once
// Players for music and other long sounds. While their object is active, they answer the messages that are named below.

#include "audio/AudioEmitter.h"

// The base of these players. It answers "MuteAudioJukebox" (bool DoMute, bool OnlyIfIsForMusic) and "Restart", and
// obeys the device's switch for music.
// for music.
class AudioJukeboxBase : public Engine::Component
{
public:
    bool m_IsForMusic = true;

    virtual void Restart() = 0;

    template <class F> static void Fields(F& f) { f("isForMusic", &AudioJukeboxBase::m_IsForMusic); }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override { Listen(true); }
    void OnDisable() override { Listen(false); }

    virtual void Listen(bool listens);
    AudioEmitter& AddEmitter();

    std::vector<Engine::Handle<AudioEmitter>> m_AudioEmitters;

private:
    void Mute(bool DoMute, bool OnlyIfIsForMusic);
};

// Plays one event at a time, and fades from one to the next. It is silent until it is told to play.
class AudioJukebox : public AudioJukeboxBase
{
public:
    AudioEventRef m_AudioEvent; // the event that Restart plays
    float m_FadeInTime = 1;     // seconds
    float m_FadeOutTime = 1;

    // Also called by the message "SetAudioJukeboxAudioEvent". An event that is playing starts again on the same
    // emitter.
    void SetAudioEvent(AudioEvent* event);
    void StopCurrent(); // also called by the message "StopCurrentJukeboxAudio"
    void Restart() override { SetAudioEvent(m_AudioEvent.Get()); }

    AudioEvent* CurrentAudioEvent() const { return m_CurrentAudioEvent.Get(); }

    template <class F> static void Fields(F& f)
    {
        AudioJukeboxBase::Fields(f);
        f("event", &AudioJukebox::m_AudioEvent);
        f("fadeIn", &AudioJukebox::m_FadeInTime);
        f("fadeOut", &AudioJukebox::m_FadeOutTime);
    }

private:
    void OnCreate() override;
    void Listen(bool listens) override;
    AudioEmitter& CurrentEmitter() const { return *m_AudioEmitters[m_CurrentAudioEmitterID].Get(); }
    void FadeOutCurrent(float time);

    AudioEventRef m_CurrentAudioEvent;
    int m_CurrentAudioEmitterID = 0;
};
