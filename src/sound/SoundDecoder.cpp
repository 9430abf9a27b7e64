/*
 * Opens a sound file held in memory and hands out its samples as 16-bit integers.
 * SoundDecoder::Open picks libvorbisfile or libsndfile by the first four bytes, and the
 * constructor of the chosen decoder fills in channels, rate and length. Both libraries fetch their
 * bytes through a FileInMemory, which keeps the read position. A constructor that fails leaves
 * `frames` at 0, and Open turns that into null.
 */
#include "sound/SoundDecoder.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <sndfile.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstring>

namespace Engine {

namespace {

// The file as libvorbisfile and libsndfile read it: through callbacks, which get a FileInMemory as their `self`.
struct FileInMemory
{
    std::string_view bytes;
    int64_t offset = 0;

    static int64_t Length(void* self) { return std::ssize(static_cast<FileInMemory*>(self)->bytes); }
    static int64_t Tell(void* self) { return static_cast<FileInMemory*>(self)->offset; }

    // Cuts the count to what is left, so a read at the end returns 0. With 100 bytes, an offset of
    // 90 and a count of 20, it copies 10.
    static int64_t Read(void* into, int64_t count, void* self)
    {
        auto& file = *static_cast<FileInMemory*>(self);
        count = std::min(count, Length(self) - file.offset);
        std::memcpy(into, file.bytes.data() + file.offset, count);
        file.offset += count;
        return count;
    }

    // Returns the new offset, or -1.
    static int64_t Seek(int64_t offset, int origin, void* self)
    {
        offset += origin == SEEK_CUR ? Tell(self) : origin == SEEK_END ? Length(self) : 0;
        // An offset outside the file leaves the position alone, so Read never computes a negative
        // count. The end itself is allowed, since libraries seek there to learn the length.
        return offset < 0 || offset > Length(self) ? -1 : static_cast<FileInMemory*>(self)->offset = offset;
    }
};

class VorbisDecoder final : public SoundDecoder
{
public:
    explicit VorbisDecoder(std::string_view bytes) : source{bytes}
    {
        ov_callbacks callbacks{};
        callbacks.read_func = [](void* into, size_t size, size_t count, void* self) -> size_t {
            return FileInMemory::Read(into, size * count, self) / size;
        };
        // libvorbisfile wants 0 for success, while FileInMemory::Seek returns the new offset, as
        // libsndfile wants it.
        callbacks.seek_func = [](void* self, ogg_int64_t offset, int origin) {
            return FileInMemory::Seek(offset, origin, self) < 0 ? -1 : 0;
        };
        callbacks.tell_func = [](void* self) -> long { return FileInMemory::Tell(self); };
        isOpen = ov_open_callbacks(&source, &file, nullptr, 0, callbacks) == 0;
        // A chained file may change its channels or rate between streams, but a SoundDecoder has
        // one value for each. `frames` stays 0, so Open refuses the file, and `isOpen` stays true,
        // so the destructor still frees it.
        if (!isOpen || ov_streams(&file) != 1)
            return;
        channels = ov_info(&file, 0)->channels;
        sampleRate = static_cast<int>(ov_info(&file, 0)->rate);
        frames = ov_pcm_total(&file, 0);
    }

    ~VorbisDecoder() override
    {
        if (isOpen)
            ov_clear(&file);
    }

    void Seek(int64_t frame) override { ov_pcm_seek(&file, frame); }

    size_t Read(std::span<int16_t> samples) override
    {
        constexpr int IS_BIG_ENDIAN = std::endian::native == std::endian::big;
        // ov_read counts in bytes and takes an int, hence the cap. A negative result reports
        // damage and becomes 0 samples.
        const long got = ov_read(&file, reinterpret_cast<char*>(samples.data()),
                                 static_cast<int>(std::min<size_t>(samples.size_bytes(), 1 << 20)), IS_BIG_ENDIAN,
                                 sizeof(int16_t), /*signed*/ 1, nullptr);
        return std::max(got, 0L) / sizeof(int16_t);
    }

private:
    FileInMemory source;
    OggVorbis_File file{};
    bool isOpen = false;
};

// For WAV, AIFF and MP3.
class SndfileDecoder final : public SoundDecoder
{
public:
    explicit SndfileDecoder(std::string_view bytes) : source{bytes}
    {
        SF_VIRTUAL_IO callbacks{FileInMemory::Length, FileInMemory::Seek, FileInMemory::Read, nullptr,
                                FileInMemory::Tell};
        SF_INFO info{};
        file.reset(sf_open_virtual(&callbacks, SFM_READ, &info, &source));
        if (!file)
            return;
        channels = info.channels;
        sampleRate = info.samplerate;
        frames = info.frames;
    }

    void Seek(int64_t frame) override { sf_seek(file.get(), frame, SEEK_SET); }

    // Samples are read as fractions, since the library's own conversion wraps round where a sample is too large.
    size_t Read(std::span<int16_t> samples) override
    {
        std::array<float, 4096> fractions;
        // Reads whole frames only. With six channels, 4096 / 6 gives 682 frames, so at most 4092
        // samples.
        const size_t wanted = std::min(samples.size(), fractions.size()) / channels;
        const size_t count = sf_readf_float(file.get(), fractions.data(), wanted) * channels;
        std::ranges::transform(std::span(fractions).first(count), samples.begin(), [](float fraction) {
            return static_cast<int16_t>(std::lround(std::clamp(fraction * 32768, -32768.f, 32767.f)));
        });
        return count;
    }

private:
    FileInMemory source;
    // Declared after `source`, so that the file is closed while its bytes can still be reached.
    std::unique_ptr<SNDFILE, decltype(&sf_close)> file{nullptr, sf_close};
};

} // namespace

std::unique_ptr<SoundDecoder> SoundDecoder::Open(std::string_view bytes)
{
    std::unique_ptr<SoundDecoder> decoder;
    if (bytes.starts_with("OggS"))
        decoder = std::make_unique<VorbisDecoder>(bytes);
    else
        decoder = std::make_unique<SndfileDecoder>(bytes);
    return decoder->frames > 0 && decoder->sampleRate > 0 ? std::move(decoder) : nullptr;
}

} // namespace Engine
