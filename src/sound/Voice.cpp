#include "sound/Voice.h"

#include <AL/al.h>
#include <AL/alext.h>

#include <cmath>

namespace Engine {

namespace {

// A stream is decoded two seconds ahead, which outlasts the longest frame of a scene load.
constexpr int STREAM_PIECES = 16;
constexpr int STREAM_PIECES_PER_SECOND = 8;

// Lets a stream rise from silence, since one that begins in mid-wave would tick. Too short to soften an attack.
void RampUp(std::span<int16_t> samples, const AudioClip& format)
{
    constexpr double SECONDS = 0.003;
    const auto length =
        std::min(samples.size(), static_cast<size_t>(SECONDS * format.SampleRate()) * format.Channels());
    for (size_t i = 0; i < length; ++i)
        samples[i] = static_cast<int16_t>(samples[i] * static_cast<double>(i) / static_cast<double>(length));
}

int SourceValue(ALuint source, ALenum name)
{
    ALint value = 0;
    alGetSourcei(source, name, &value);
    return value;
}

} // namespace

SoundBuffer::SoundBuffer()
{
    alGenBuffers(1, &id);
}

SoundBuffer::~SoundBuffer()
{
    alDeleteBuffers(1, &id);
}

void SoundBuffer::Fill(const AudioClip& format, std::span<const int16_t> samples)
{
    alBufferData(id, format.Channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                 static_cast<ALsizei>(samples.size_bytes()), format.SampleRate());
}

Voice::Voice(std::shared_ptr<const AudioClip> played, std::shared_ptr<const SoundBuffer> buffer, double from)
    : clip(std::move(played)), whole(std::move(buffer)), ring(whole ? 0 : STREAM_PIECES)
{
    alGenSources(1, &source);
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcei(source, AL_DIRECT_CHANNELS_SOFT, AL_TRUE); // stereo goes to the speakers as it was mixed

    const auto frame = static_cast<int64_t>(from * clip->SampleRate());
    if (whole) {
        alSourcei(source, AL_BUFFER, static_cast<ALint>(whole->Id()));
        alSourcei(source, AL_SAMPLE_OFFSET, static_cast<ALint>(frame));
    } else {
        reader.emplace(*clip).Seek(frame);
        decoded.resize(static_cast<size_t>(clip->SampleRate() / STREAM_PIECES_PER_SECOND + 1) * clip->Channels());
    }
}

Voice::~Voice()
{
    alDeleteSources(1, &source);
}

void Voice::Update(const Settings& settings)
{
    const bool isNew = !applied;
    if (applied != settings)
        Apply(settings);
    if (reader)
        Stream(settings.loop);
    else if (isNew)
        alSourcePlay(source);
}

void Voice::Silence()
{
    alSourcef(source, AL_GAIN, 0);
    alSourcei(source, AL_LOOPING, AL_FALSE);
}

void Voice::Apply(const Settings& settings)
{
    applied = settings;
    alSourcef(source, AL_GAIN, settings.gain);
    alSourcef(source, AL_PITCH, settings.pitch);
    alSource3f(source, AL_POSITION, settings.pan, 0, -std::sqrt(1 - settings.pan * settings.pan));
    alSourcei(source, AL_LOOPING, whole && settings.loop); // a stream loops by reading on from the start
}

void Voice::Stream(bool loop)
{
    // The state is read before anything else. If the source stops later in this call, the next call starts it again.
    const bool hasStopped = SourceValue(source, AL_SOURCE_STATE) != AL_PLAYING;
    for (int played = SourceValue(source, AL_BUFFERS_PROCESSED); played > 0; --played) {
        ALuint buffer = 0;
        alSourceUnqueueBuffers(source, 1, &buffer);
    }

    int queued = SourceValue(source, AL_BUFFERS_QUEUED);
    for (; queued < STREAM_PIECES; ++queued) {
        size_t count = reader->Read(decoded);
        if (count == 0 && loop) {
            reader->Seek(0);
            count = reader->Read(decoded);
        }
        if (count == 0)
            break;
        if (nextInRing == 0)
            RampUp(std::span(decoded).first(count), *clip);
        SoundBuffer& piece = ring[nextInRing++ % ring.size()];
        piece.Fill(*clip, std::span(decoded).first(count));
        const ALuint buffer = piece.Id();
        alSourceQueueBuffers(source, 1, &buffer);
    }
    if (hasStopped && queued > 0)
        alSourcePlay(source);
}

} // namespace Engine
