#pragma once
// Players for music and other long sounds. While their object is active, they answer the messages that are named below.

#include "audio/AudioEmitter.h"

// The base of these players. It answers "MuteAudioJukebox" (bool DoMute, bool OnlyIfIsForMusic) and "Restart", and
// obeys the device's switch for music.
class AudioJukeboxBase : public Engine::Component
{
public:
    bool isForMusic = true;

    virtual void Restart() = 0;

    template <class F> static void Fields(F& f) { f("isForMusic", &AudioJukeboxBase::isForMusic); }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override { Listen(true); }
    void OnDisable() override { Listen(false); }

    virtual void Listen(bool listens);
    AudioEmitter& AddEmitter();

    std::vector<Engine::Handle<AudioEmitter>> audioEmitters;

private:
    void Mute(bool DoMute, bool OnlyIfIsForMusic);
};

// Plays one event at a time, and fades from one to the next. It is silent until it is told to play.
class AudioJukebox : public AudioJukeboxBase
{
public:
    AudioEventRef audioEvent; // the event that Restart plays
    float fadeInTime = 1;     // seconds
    float fadeOutTime = 1;

    // Also called by the message "SetAudioJukeboxAudioEvent". An event that is playing starts again on the same
    // emitter.
    void SetAudioEvent(AudioEvent* event);
    void StopCurrent(); // also called by the message "StopCurrentJukeboxAudio"
    void Restart() override { SetAudioEvent(audioEvent.Get()); }

    AudioEvent* CurrentAudioEvent() const { return currentAudioEvent.Get(); }

    template <class F> static void Fields(F& f)
    {
        AudioJukeboxBase::Fields(f);
        f("event", &AudioJukebox::audioEvent);
        f("fadeIn", &AudioJukebox::fadeInTime);
        f("fadeOut", &AudioJukebox::fadeOutTime);
    }

private:
    void OnCreate() override;
    void Listen(bool listens) override;
    AudioEmitter& CurrentEmitter() const { return *audioEmitters[currentAudioEmitterID].Get(); }
    void FadeOutCurrent(float time);

    AudioEventRef currentAudioEvent;
    int currentAudioEmitterID = 0;
};
