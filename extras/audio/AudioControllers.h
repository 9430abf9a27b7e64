#pragma once
// Components with which templates play sounds: events of clips and controls call their methods by name. This game
// doesn't use them: its effects have tracks with sounds, and its buttons and windows name sounds by the keys of audio
// banks.

#include "audio/AudioManager.h"

// Plays an actor's sound, each time from the start. AudioManager's limits on repeated sounds don't apply.
class ActorAudioController : public Engine::Component
{
public:
    AudioEventRef audioEvent;

    void PlayAudioEvent();

    template <class F> static void Fields(F& f)
    {
        f("event", &ActorAudioController::audioEvent);
        f.Method("PlayAudioEvent", &ActorAudioController::PlayAudioEvent);
    }

private:
    void OnCreate() override;
    void OnDestroy() override;

    Engine::Handle<AudioEmitter> emitter;
};

class ChestAudioController : public Engine::Component
{
public:
    AudioEventRef introEvent;
    AudioEventRef idleEvent;
    AudioEventRef openEvent;

    void PlayIntroAudio() { AudioManager::PlayIfPresent(introEvent); }
    void PlayIdleAudio() { AudioManager::PlayIfPresent(idleEvent); }
    void PlayOpenAudio() { AudioManager::PlayIfPresent(openEvent); }

    template <class F> static void Fields(F& f)
    {
        f("intro", &ChestAudioController::introEvent);
        f("idle", &ChestAudioController::idleEvent);
        f("open", &ChestAudioController::openEvent);
        f.Method("PlayIntroAudio", &ChestAudioController::PlayIntroAudio);
        f.Method("PlayIdleAudio", &ChestAudioController::PlayIdleAudio);
        f.Method("PlayOpenAudio", &ChestAudioController::PlayOpenAudio);
    }
};

class UIAudioController : public Engine::Component
{
public:
    AudioEventRef audioEvent;
    AudioEventRef AutoPlayEvent; // played when the widget starts

    void Play() { AudioManager::PlayIfPresent(audioEvent); }

    template <class F> static void Fields(F& f)
    {
        f("event", &UIAudioController::audioEvent);
        f("autoPlay", &UIAudioController::AutoPlayEvent);
        f.Method("Play", &UIAudioController::Play);
    }

private:
    void OnStart() override { AudioManager::PlayIfPresent(AutoPlayEvent); }
};
