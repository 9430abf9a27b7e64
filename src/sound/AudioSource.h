#pragma once
// Plays one clip at a time. Its members may be changed at any time, with effect from the end of the frame. It stops
// when its object is deactivated.
//
// A source follows Clock::RealTime(), so the time scale doesn't affect it. It starts, loops and ends on time even if
// there is no audio device, or while more urgent sounds use all voices.

#include "engine/scene/Component.h"
#include "sound/AudioClip.h"
#include "json/Fields.h"

#include <memory>
#include <optional>

namespace Engine {

class Voice;

enum class RolloffMode
{
    LOGARITHMIC, // half as loud at twice the distance; gets no softer beyond the maximum
    LINEAR,      // silent at the maximum
};
JSON_ENUM(RolloffMode, LOGARITHMIC, LINEAR)

class AudioSource : public Component
{
public:
    std::shared_ptr<const AudioClip> clip; // a change counts from the next Play on
    float volume = 1;                      // 0 to 1
    float pitch = 1;                       // a factor on the speed
    float pan = 0;                         // of a mono clip: -1 left to 1 right
    bool loop = false;
    bool mute = false;
    int priority = 128; // if there are too few voices, the sources with lower values get them

    // Distance and motion relative to AudioListener::place count only for a positional source.
    bool positional = false;
    float dopplerLevel = 0;
    RolloffMode rolloffMode = RolloffMode::LOGARITHMIC;
    float minDistance = 1;
    float maxDistance = 10;

    ~AudioSource() override { Stop(); }

    void Play(double delay = 0); // from the clip's start, after `delay` seconds; needs a clip and an active object
    void Stop();

    // True from Play on, through the delay, to the clip's end. False while the listener is paused.
    bool IsPlaying() const;

private:
    void OnLateUpdate() override;
    void OnDisable() override { Stop(); }
    void OnPause(bool paused) override;

    void Sound(double elapsed);
    void GiveUpVoice(bool cutOff);
    float Attenuation(float distance) const;

    std::shared_ptr<const AudioClip> playing;
    Handle<Voice> voice;           // empty while the source isn't heard
    double time = 0;               // seconds into the clip; negative during the delay
    std::optional<double> updated; // real time of the last update; none while paused or stopped
    float shift = 1;               // the factor by which motion changes the pitch
    std::optional<float> lastDistance;
    bool inBackground = false;
};

} // namespace Engine
