#pragma once
// Sends all sound to the speakers. A program that is to be heard makes a SoundOutput after its window, and keeps it to
// its end:
//
//     SoundOutput sound;
//     sound.FollowSpeakers(); // in every frame
//
// Without one, or while the machine has no sound device, everything plays on in silence. A test makes a loopback, and
// reads as many seconds of the mix as it advances the clock by. Make only one at a time. Main thread only.

#include "sound/AudioClip.h"

#include <future>
#include <map>
#include <memory>
#include <vector>

namespace Engine {

class SoundBuffer;
class Voice;

class SoundOutput
{
public:
    enum class Kind
    {
        DEVICE,
        LOOPBACK,
    };

    static constexpr int LOOPBACK_RATE = 44100;
    static constexpr size_t MAX_VOICES = 32;
    static constexpr float GAIN = 1.2f; // makes up for panning, which softens mono clips; Limiter prevents clipping

    explicit SoundOutput(Kind kind = Kind::DEVICE);
    ~SoundOutput();
    SoundOutput(const SoundOutput&) = delete;
    SoundOutput& operator=(const SoundOutput&) = delete;

    // Reopens the speakers if they are lost, and tries again from time to time while there are none.
    void FollowSpeakers();

    // Null if there is no output, or while it has no device.
    static SoundOutput* Instance();

    // For a LOOPBACK: mixes the next frames. Left and right samples alternate.
    std::vector<float> Render(int frames);

private:
    friend class AudioSource;
    struct Device;

    struct RetiredVoice
    {
        std::unique_ptr<Voice> voice;
        double since; // when it was retired, in real time
    };

    void OpenSpeakers();

    // Takes a voice from less urgent sounds if need be. Null if all voices play sounds that are at least as urgent. A
    // more urgent sound may take the voice away at any time.
    Voice* TakeVoice(const std::shared_ptr<const AudioClip>& clip, int priority, double from);
    void Retire(Voice& voice); // frees its place; the device, which lags behind, still plays its end
    std::shared_ptr<const SoundBuffer> Decoded(const std::shared_ptr<const AudioClip>& clip);

    std::unique_ptr<Device> device; // the first member, so that it is destroyed last; null while one is being opened
    std::future<std::unique_ptr<Device>> opening;
    double opened = 0; // when the last attempt ended, in real time
    std::map<std::weak_ptr<const AudioClip>, std::shared_ptr<SoundBuffer>, std::owner_less<>> decoded;
    std::vector<std::unique_ptr<Voice>> voices;
    std::vector<RetiredVoice> retired;
};

} // namespace Engine
