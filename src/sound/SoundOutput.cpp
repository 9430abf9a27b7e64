#include "sound/SoundOutput.h"

#include "engine/Log.h"
#include "engine/time/Clock.h"
#include "sound/Voice.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>

namespace Engine {

namespace {

SoundOutput* openOutput = nullptr;

constexpr double LongestWholeClip = 5; // seconds; longer ones are streamed
constexpr double DeviceLag = 0.25;     // seconds by which a device may be behind the clock

// Without a device the drivers fill the terminal with complaints, and have no switch for that.
ALCdevice* OpenSpeakersQuietly()
{
    const int errors = dup(STDERR_FILENO), nowhere = open("/dev/null", O_WRONLY);
    const bool isRedirected = errors >= 0 && dup2(nowhere, STDERR_FILENO) >= 0;
    ALCdevice* speakers = alcOpenDevice(nullptr);
    if (isRedirected)
        dup2(errors, STDERR_FILENO);
    close(errors);
    close(nowhere);
    return speakers;
}

} // namespace

struct SoundOutput::Device
{
    explicit Device(Kind kind)
    {
        // The limiter keeps a crowded battle from clipping.
        std::vector<ALCint> attributes{ALC_HRTF_SOFT, ALC_FALSE, ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE};
        if (kind == Kind::LOOPBACK)
            attributes.insert(attributes.end(), {ALC_FREQUENCY, LoopbackRate, ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT,
                                                 ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT});
        attributes.push_back(0);

        handle = kind == Kind::LOOPBACK ? alcLoopbackOpenDeviceSOFT(nullptr) : OpenSpeakersQuietly();
        if (handle)
            context = alcCreateContext(handle, attributes.data());
        if (context) {
            alcMakeContextCurrent(context);
            alDistanceModel(AL_NONE); // sources work out distance themselves
        }
    }

    ~Device()
    {
        if (context) {
            alcMakeContextCurrent(nullptr);
            alcDestroyContext(context);
        }
        if (handle)
            alcCloseDevice(handle);
    }

    ALCdevice* handle = nullptr;
    ALCcontext* context = nullptr;
};

SoundOutput::SoundOutput(Kind kind) : device(std::make_unique<Device>(kind))
{
    if (device->context)
        openOutput = this;
    else
        LogInfo("There is no sound device, so the game stays silent.");
}

SoundOutput::~SoundOutput()
{
    if (openOutput == this)
        openOutput = nullptr;
}

SoundOutput* SoundOutput::Instance()
{
    return openOutput;
}

std::vector<float> SoundOutput::Render(int frames)
{
    std::vector<float> samples(2 * static_cast<size_t>(frames));
    if (device->context)
        alcRenderSamplesSOFT(device->handle, samples.data(), frames);
    return samples;
}

Voice* SoundOutput::TakeVoice(const std::shared_ptr<const AudioClip>& clip, int priority, double from)
{
    const double now = Clock::Instance().RealTime();
    std::erase_if(retired, [now](const RetiredVoice& old) { return now - old.since > DeviceLag; });

    if (voices.size() >= MaxVoices) {
        Voice& leastUrgent = **std::ranges::max_element(voices, {}, &Voice::priority);
        if (leastUrgent.priority <= priority)
            return nullptr;
        leastUrgent.Silence();
        Retire(leastUrgent);
    }
    voices.push_back(std::make_unique<Voice>(clip, Decoded(clip), from));
    voices.back()->priority = priority;
    return voices.back().get();
}

void SoundOutput::Retire(Voice& voice)
{
    voice.Disown();
    const auto found = std::ranges::find(voices, &voice, [](const auto& held) { return held.get(); });
    retired.push_back({std::move(*found), Clock::Instance().RealTime()});
    voices.erase(found);
}

std::shared_ptr<const SoundBuffer> SoundOutput::Decoded(const std::shared_ptr<const AudioClip>& clip)
{
    if (clip->Length() > LongestWholeClip)
        return nullptr;
    if (const auto found = decoded.find(clip); found != decoded.end())
        return found->second;
    std::erase_if(decoded, [](const auto& entry) { return entry.first.expired(); });

    std::vector<int16_t> samples(clip->Frames() * clip->Channels());
    AudioClip::Reader(*clip).Read(samples);
    auto buffer = std::make_shared<SoundBuffer>();
    buffer->Fill(*clip, samples);
    return decoded[clip] = buffer;
}

} // namespace Engine
