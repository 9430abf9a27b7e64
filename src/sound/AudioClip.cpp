#include "sound/AudioClip.h"

#include "assets/AssetKind.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <bit>
#include <cstring>

namespace Engine {

static const AssetLoader<AudioClip> oggLoader(".ogg",
                                              [](const AssetFile& file) { return AudioClip::FromOgg(file.bytes); });

std::shared_ptr<AudioClip> AudioClip::FromOgg(std::string bytes)
{
    auto clip = std::make_shared<AudioClip>();
    clip->bytes = std::move(bytes);
    const Reader reader(*clip);
    if (!reader.file || ov_streams(reader.file.get()) != 1)
        return nullptr;

    const vorbis_info* info = ov_info(reader.file.get(), 0);
    clip->channels = info->channels;
    clip->sampleRate = static_cast<int>(info->rate);
    clip->frames = ov_pcm_total(reader.file.get(), 0);
    return clip->channels <= 2 && clip->sampleRate > 0 && clip->frames > 0 ? clip : nullptr;
}

AudioClip::Reader::Reader(const AudioClip& clip) : bytes(clip.bytes), file(std::make_unique<OggVorbis_File>())
{
    ov_callbacks callbacks{};
    callbacks.read_func = [](void* into, std::size_t size, std::size_t count, void* self) {
        auto& reader = *static_cast<Reader*>(self);
        count = std::min(count, (reader.bytes.size() - reader.offset) / size);
        std::memcpy(into, reader.bytes.data() + reader.offset, count * size);
        reader.offset += count * size;
        return count;
    };
    callbacks.seek_func = [](void* self, ogg_int64_t offset, int origin) {
        auto& reader = *static_cast<Reader*>(self);
        offset += origin == SEEK_CUR ? reader.offset : origin == SEEK_END ? reader.bytes.size() : 0;
        if (offset < 0 || offset > std::ssize(reader.bytes))
            return -1;
        reader.offset = offset;
        return 0;
    };
    callbacks.tell_func = [](void* self) { return static_cast<long>(static_cast<Reader*>(self)->offset); };
    if (ov_open_callbacks(this, file.get(), nullptr, 0, callbacks) != 0)
        file.reset();
}

AudioClip::Reader::~Reader()
{
    if (file)
        ov_clear(file.get());
}

void AudioClip::Reader::Seek(int64_t frame)
{
    if (file)
        ov_pcm_seek(file.get(), frame);
}

std::size_t AudioClip::Reader::Read(std::span<int16_t> samples)
{
    constexpr int IsBigEndian = std::endian::native == std::endian::big;
    std::size_t done = 0;
    while (file && done < samples.size()) {
        const auto rest = samples.subspan(done);
        const long got = ov_read(file.get(), reinterpret_cast<char*>(rest.data()),
                                 static_cast<int>(std::min<std::size_t>(rest.size_bytes(), 1 << 20)), IsBigEndian,
                                 sizeof(int16_t), /*signed*/ 1, nullptr);
        if (got <= 0)
            break;
        done += got / sizeof(int16_t);
    }
    return done;
}

} // namespace Engine
