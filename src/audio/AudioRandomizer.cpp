#include "audio/AudioRandomizer.h"

#include "engine/time/Clock.h"

void AudioRandomizer::Setup(const AudioEventRef& sound, float intervalSeconds)
{
    emitterFrequency = intervalSeconds;
    ae = Object().Get<AudioEmitter>();
    if (ae && sound.Get())
        ae.Get()->audioEvent = sound;
}

void AudioRandomizer::OnUpdate()
{
    if (!playing || !ae)
        return;
    currentTimer += static_cast<float>(Engine::Clock::Instance().FrameTime());
    if (currentTimer >= emitterFrequency && !ae.Get()->GetIsPlaying()) {
        ae.Get()->Play();
        currentTimer = 0;
    }
}
