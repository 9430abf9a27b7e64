#pragma once
// Players of long sounds. While their object is active it answers the messages that are named below, on the messenger.

#include "audio/AudioEmitter.h"

// What every kind shares: "MuteAudioJukebox" (bool DoMute, bool OnlyIfIsForMusic), "Restart", and the device's switch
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

// Fades from one event to the next. It plays nothing until it is told to.
class AudioJukebox : public AudioJukeboxBase
{
public:
    AudioEventRef m_AudioEvent; // what Restart plays
    float m_FadeInTime = 1;     // seconds
    float m_FadeOutTime = 1;

    // "SetAudioJukeboxAudioEvent". The event that is playing starts again, without a second emitter.
    void SetAudioEvent(AudioEvent* event);
    void StopCurrent(); // "StopCurrentJukeboxAudio"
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
