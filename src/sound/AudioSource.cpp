/*
 * Follows a clip by the clock and borrows a voice from SoundOutput to make it heard. Play just
 * notes the clip and the start time; OnLateUpdate advances the time, then ends the clip or calls
 * Sound, which sets gain and pitch. The time runs on without a voice, so a late one joins at the
 * current position.
 */
#include "sound/AudioSource.h"

#include "engine/time/Clock.h"
#include "sound/AudioListener.h"
#include "sound/SoundOutput.h"
#include "sound/Voice.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>

namespace Engine {

void AudioSource::Play(double delay)
{
    Stop();
    if (!IsActive())
        return;
    playing = clip;
    // A delay of 0.5 starts the time at -0.5; a negative delay counts as none.
    time = -std::max(delay, 0.0);
}

void AudioSource::Stop()
{
    GiveUpVoice(true);
    playing.reset();
    updated.reset();
    lastDistance.reset();
    shift = 1;
}

bool AudioSource::IsPlaying() const
{
    return playing && !AudioListener::paused;
}

void AudioSource::OnPause(bool paused)
{
    inBackground = paused;
    GiveUpVoice(true);
    updated.reset();
}

void AudioSource::OnLateUpdate()
{
    if (!playing)
        return;
    if (AudioListener::paused || inBackground) {
        GiveUpVoice(true);
        updated.reset();
        return;
    }

    const double now = Clock::Instance().RealTime();
    // The first update after Play or a pause counts as 0 seconds, so paused time is skipped.
    const double elapsed = now - updated.value_or(now);
    updated = now;

    // If the delay has ended since the last frame, the clip still begins at 0, so that its start isn't cut off.
    time = time < 0 ? std::min(time + elapsed, 0.0) : time + elapsed * pitch * shift;
    // Wrapped before the test for the end, so 10.5 seconds into a 4 second clip becomes 2.5. A
    // delay is left out, because fmod would shorten -5 to -1.
    if (loop && time > 0)
        time = std::fmod(time, playing->Length());
    if (time >= playing->Length()) {
        // Must precede Stop, which would silence the voice and cut off the clip's last samples.
        GiveUpVoice(false);
        Stop();
    } else if (time >= 0) {
        Sound(elapsed);
    }
}

void AudioSource::Sound(double elapsed)
{
    float gain = mute ? 0 : std::clamp(volume, 0.f, 1.f) * AudioListener::volume;
    if (const SceneObject* ear = AudioListener::place.Get(); ear && positional) {
        constexpr float SPEED_OF_SOUND = 343; // units a second
        const float distance = glm::distance(Object().WorldPosition(), ear->WorldPosition());
        if (lastDistance && elapsed > 0) {
            // Moving away at 34.3 units a second with a level of 1 gives 1 / 1.1, about 0.91. The
            // clamp keeps the factor between 0.5 and 2.
            const float away = dopplerLevel * (distance - *lastDistance) / static_cast<float>(elapsed);
            shift = 1 / std::clamp(1 + away / SPEED_OF_SOUND, 0.5f, 2.f);
        }
        lastDistance = distance;
        gain *= Attenuation(distance);
    }

    if (SoundOutput* output = SoundOutput::Instance(); output && !voice)
        voice = output->TakeVoice(playing, priority, time);
    if (Voice* heard = voice.Get())
        heard->Update({gain, pitch * shift, std::clamp(pan, -1.f, 1.f), loop});
}

float AudioSource::Attenuation(float distance) const
{
    // The second test also prevents a division by zero in the linear mode.
    if (distance <= minDistance || maxDistance <= minDistance)
        return 1;
    // With distances 1 and 10, a source at 4 gets 0.67 if linear, otherwise 0.25; from 10 on it
    // stays at 0 or 0.1.
    distance = std::min(distance, maxDistance);
    return rolloffMode == RolloffMode::LINEAR ? (maxDistance - distance) / (maxDistance - minDistance)
                                              : minDistance / distance;
}

void AudioSource::GiveUpVoice(bool cutOff)
{
    Voice* heard = voice.Get();
    if (!heard)
        return;
    if (cutOff)
        heard->Silence();
    SoundOutput::Instance()->Retire(*heard);
}

} // namespace Engine
