/*
 * Checks the bytes of a sound file by opening them once, and keeps them undecoded. FromBytes takes
 * the format from a decoder that it then drops; each Reader opens its own, so several can read one
 * clip at different positions.
 */
#include "sound/AudioClip.h"

#include "assets/AssetLoader.h"
#include "sound/SoundDecoder.h"

namespace Engine {

static std::shared_ptr<AudioClip> LoadClip(const AssetFile& file)
{
    return AudioClip::FromBytes(file.bytes);
}

static const AssetLoader<AudioClip> clipLoaders[] = {
    {".ogg", LoadClip}, {".wav", LoadClip}, {".aif", LoadClip}, {".mp3", LoadClip}};

std::shared_ptr<AudioClip> AudioClip::FromBytes(std::string bytes)
{
    auto clip = std::make_shared<AudioClip>();
    clip->bytes = std::move(bytes);
    // Opened on the clip's bytes, since the parameter has been moved from.
    const auto decoder = SoundDecoder::Open(clip->bytes);
    if (!decoder || decoder->channels > 2)
        return nullptr;
    clip->channels = decoder->channels;
    clip->sampleRate = decoder->sampleRate;
    clip->frames = decoder->frames;
    return clip;
}

AudioClip::Reader::Reader(const AudioClip& clip) : decoder(SoundDecoder::Open(clip.bytes)) {}

AudioClip::Reader::~Reader() = default;

void AudioClip::Reader::Seek(int64_t frame)
{
    if (decoder)
        decoder->Seek(frame);
}

size_t AudioClip::Reader::Read(std::span<int16_t> samples)
{
    size_t done = 0;
    while (decoder && done < samples.size()) {
        const size_t got = decoder->Read(samples.subspan(done));
        // A decoder may deliver less than asked for, so the loop asks again; 0 must end it, or it
        // would run forever.
        if (got == 0)
            break;
        done += got;
    }
    return done;
}

} // namespace Engine
