#pragma once
// Plays the emitter of its object again and again. The variety comes from the event's choice of clips and its chance to
// stay silent.

#include "audio/AudioEmitter.h"

class AudioRandomizer : public Engine::Component
{
public:
    // `intervalSeconds` is the time from one start to the next. If a sound lasts longer, the next one follows at once.
    void Setup(const AudioEventRef& sound, float intervalSeconds);
    void StartTimer() { playing = true; }
    void StopTimer() { playing = false; }

private:
    void OnUpdate() override;

    Engine::Handle<AudioEmitter> ae;
    float emitterFrequency = 0;
    float currentTimer = 0;
    bool playing = false;
};
