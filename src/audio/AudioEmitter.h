#pragma once
// Plays audio events: on its own source or, so that sounds can overlap, on extra sources that it frees when they have
// finished. Every frame it computes each source's volume from the fades, its own volume, the event's and the
// category's. AudioManager makes one for each short sound; jukeboxes and actors keep theirs.

#include "audio/AudioEvent.h"
#include "engine/scene/Component.h"
#include "foundation/time/Timer.h"

#include <vector>

class AudioEmitter : public Engine::Component
{
public:
    enum class PlayMode
    {
        Interrupt,  // restarts the emitter's own source
        Stack,      // plays on an extra source, which follows the emitter
        Breadcrumb, // plays on an extra source, which stays where the emitter was
    };

    bool usePooling = false; // whether the emitter goes back to a pool when its sound has ended
    bool usePan = false;
    Engine::Handle<Engine::SceneObject> panObject;
    bool playAtStart = false;
    AudioEventRef audioEvent;
    PlayMode playMode = PlayMode::Interrupt;
    float initialVolumeDB = 0;
    float initialPitchST = 0;

    // Chooses one of the event's clips and plays it. False if the event can't be played. If the event stays silent by
    // chance, the answer is true with Interrupt, and false with Stack and Breadcrumb.
    bool SelectAndPlayAudioClip();
    bool Play() { return SelectAndPlayAudioClip(); }
    bool Play(AudioEvent* ev);

    // With AllowNativeFadeOut, each source fades out for as long as its event says.
    void Stop(bool OnlyLoops = false, bool AllowNativeFadeOut = true);

    // Both fade all sources within `time` seconds. A fade-out then stops the sources. It also destroys the object of
    // `audioEvent` if that is in the scene, as for music and ambience, to free the stream.
    void FadeIn(float time);
    void FadeOut(float time);

    // Whether this event is playing; for null, whether any is. Stays true while the listener is paused.
    bool GetIsPlaying(const AudioEvent* test = nullptr) const;

    void Mute(bool mute);
    void SetVolumeScalar(float volume);
    void SetVolumeDB(float decibels);
    void SetPitchScalar(float pitch); // takes effect with the next play
    void SetPitchST(float semitones);

    void UpdateAudioSources(float dt);

    template <class F> static void Fields(F& f)
    {
        f("usePan", &AudioEmitter::usePan);
        f("panObject", &AudioEmitter::panObject);
        f("playAtStart", &AudioEmitter::playAtStart);
        f("event", &AudioEmitter::audioEvent);
        f("mode", &AudioEmitter::playMode);
        f("volume", &AudioEmitter::initialVolumeDB);
        f("pitch", &AudioEmitter::initialPitchST);
    }

private:
    enum class FadeState
    {
        None,
        In,
        Out,
    };

    struct Fade
    {
        Tzor::Trevane::Timer timer{0, true};
        FadeState state = FadeState::None;

        void Set(FadeState newState, float time = 0);
        float VolumeScalar() const;
        bool IsFadedOut() const { return state == FadeState::Out && timer.GetIsElapsed(); }
    };

    struct AudioSourceTracker
    {
        Engine::Handle<Engine::AudioSource> source;
        Engine::Handle<AudioEvent> event;       // the event that was played last
        Engine::Handle<AudioCategory> category; // kept here like the next value, since a sound can outlast its event
        float fadeOutTime = 0;
        float nativeVolumeScalar = 1; // the factor that the event chose for this play
        Fade fade;
    };

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

    AudioSourceTracker* PrimeOwnSource(AudioEvent& ev);
    AudioSourceTracker* PrimeExtraSource(AudioEvent& ev);
    void FreeFinishedSources();
    void ApplyVolume(const AudioSourceTracker& tracker, Engine::AudioSource& source) const;
    void ApplyPan(Engine::AudioSource& source) const;

    std::vector<AudioSourceTracker> audioSourceTrackers; // the first tracks the emitter's own source
    Fade fade;
    float volumeScalar = 1;
    float pitchScalar = 1;
    bool isMuted = false;
};
JSON_ENUM(AudioEmitter::PlayMode, Interrupt, Stack, Breadcrumb)
