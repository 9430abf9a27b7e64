#include "sound/SoundOutput.h"

#include "engine/Log.h"
#include "engine/time/Clock.h"
#include "sound/Limiter.h"
#include "sound/Voice.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <SDL.h>

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>

namespace Engine {

namespace {

SoundOutput* openOutput = nullptr;

constexpr double LONGEST_WHOLE_CLIP = 5; // seconds; longer ones are streamed
constexpr double DEVICE_LAG = 0.25;      // seconds by which a device may be behind the clock

// How much sound PulseAudio and PipeWire hold, in milliseconds. By default they hold only the 23 ms that SDL mixes at
// once, and have gaps whenever the machine is busy.
constexpr char SPEAKERS_AHEAD[] = "60";

// Without a device the drivers fill the terminal with complaints, and have no switch for that.
SDL_AudioDeviceID OpenSpeakersQuietly(SDL_AudioSpec& format)
{
    const int errors = dup(STDERR_FILENO), nowhere = open("/dev/null", O_WRONLY);
    const bool isRedirected = errors >= 0 && dup2(nowhere, STDERR_FILENO) >= 0;
    SDL_AudioDeviceID speakers = 0;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0)
        speakers = SDL_OpenAudioDevice(nullptr, 0, &format, &format, SDL_AUDIO_ALLOW_FREQUENCY_CHANGE);
    if (isRedirected)
        dup2(errors, STDERR_FILENO);
    close(errors);
    close(nowhere);
    return speakers;
}

} // namespace

// OpenAL mixes the sound and SDL plays it. Our own Limiter works in between, since OpenAL's leaves no headroom.
struct SoundOutput::Device
{
    explicit Device(Kind kind)
    {
        int rate = LOOPBACK_RATE;
        if (kind == Kind::DEVICE) {
            SDL_AudioSpec format{.freq = rate, .format = AUDIO_F32SYS, .channels = 2, .samples = 1024};
            format.callback = [](void* self, Uint8* into, int bytes) {
                static_cast<Device*>(self)->Render({reinterpret_cast<float*>(into), bytes / sizeof(float)});
            };
            format.userdata = this;
            speakers = OpenSpeakersQuietly(format);
            if (!speakers)
                return;
            rate = format.freq;
        }

        std::vector<ALCint> attributes{ALC_HRTF_SOFT, ALC_FALSE, ALC_OUTPUT_LIMITER_SOFT, ALC_FALSE};
        attributes.insert(attributes.end(), {ALC_FREQUENCY, rate, ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT,
                                             ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, 0});
        mixer = alcLoopbackOpenDeviceSOFT(nullptr);
        if (mixer)
            context = alcCreateContext(mixer, attributes.data());
        if (context) {
            alcMakeContextCurrent(context);
            alDistanceModel(AL_NONE); // sources work out distance themselves
            alListenerf(AL_GAIN, GAIN);
            SDL_PauseAudioDevice(speakers, 0);
        }
    }

    ~Device()
    {
        SDL_CloseAudioDevice(speakers); // waits for the speakers' thread
        if (SDL_WasInit(SDL_INIT_AUDIO))
            SDL_QuitSubSystem(SDL_INIT_AUDIO); // or the next Device would use a lost connection to the sound server
        if (context) {
            alcMakeContextCurrent(nullptr);
            alcDestroyContext(context);
        }
        if (mixer)
            alcCloseDevice(mixer);
    }

    void Render(std::span<float> stereo) // on the speakers' thread, if there are any
    {
        alcRenderSamplesSOFT(mixer, stereo.data(), static_cast<ALCsizei>(stereo.size() / 2));
        limiter.Process(stereo);
    }

    SDL_AudioDeviceID speakers = 0;
    ALCdevice* mixer = nullptr;
    ALCcontext* context = nullptr;
    Limiter limiter;
};

SoundOutput::SoundOutput(Kind kind)
{
    if (kind == Kind::DEVICE) {
        OpenSpeakers();
    } else {
        device = std::make_unique<Device>(kind);
        openOutput = this;
    }
}

SoundOutput::~SoundOutput()
{
    if (openOutput == this)
        openOutput = nullptr;
}

// Opens the speakers on a thread of its own, since a sound server that has gone keeps the caller waiting for a second.
void SoundOutput::OpenSpeakers()
{
    if (openOutput == this)
        openOutput = nullptr;
    voices.clear(); // sources take new ones later, and their clips go on as if they had played meanwhile
    retired.clear();
    decoded.clear();
    SDL_setenv("PULSE_LATENCY_MSEC", SPEAKERS_AHEAD, 0);
    opening = std::async(std::launch::async, [old = std::move(device)]() mutable {
        old.reset();
        auto speakers = std::make_unique<Device>(Kind::DEVICE);
        SDL_TLSCleanup(); // SDL doesn't free its data for threads that it hasn't made
        return speakers;
    });
}

void SoundOutput::FollowSpeakers()
{
    constexpr double SECONDS_BETWEEN_ATTEMPTS = 10;

    const double now = Clock::Instance().RealTime();
    if (opening.valid()) {
        if (opening.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
            return;
        device = opening.get();
        if (device->context)
            openOutput = this;
        else if (opened == 0)
            LogInfo("There is no sound device, so the game stays silent until there is one.");
        opened = now;
    } else if (SDL_GetAudioDeviceStatus(device->speakers) == SDL_AUDIO_STOPPED &&
               now - opened > SECONDS_BETWEEN_ATTEMPTS) {
        OpenSpeakers();
    }
}

SoundOutput* SoundOutput::Instance()
{
    return openOutput;
}

std::vector<float> SoundOutput::Render(int frames)
{
    std::vector<float> samples(2 * static_cast<size_t>(frames));
    if (device->context)
        device->Render(samples);
    return samples;
}

Voice* SoundOutput::TakeVoice(const std::shared_ptr<const AudioClip>& clip, int priority, double from)
{
    const double now = Clock::Instance().RealTime();
    std::erase_if(retired, [now](const RetiredVoice& old) { return now - old.since > DEVICE_LAG; });

    if (voices.size() >= MAX_VOICES) {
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
    if (clip->Length() > LONGEST_WHOLE_CLIP)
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
