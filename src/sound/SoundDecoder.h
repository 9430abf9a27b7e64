#pragma once
// Turns the bytes of a sound file into samples, for one AudioClip::Reader. The bytes must outlive the decoder.

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

namespace Engine {

class SoundDecoder
{
public:
    int channels = 0;
    int sampleRate = 0;
    int64_t frames = 0;

    // Null if the bytes are no Ogg Vorbis, WAV, AIFF or MP3 file.
    static std::unique_ptr<SoundDecoder> Open(std::string_view bytes);

    virtual ~SoundDecoder() = default;

    virtual void Seek(int64_t frame) = 0;

    // May return fewer samples than there is room for. Returns 0 at the end, and where the file is damaged.
    virtual size_t Read(std::span<int16_t> samples) = 0;
};

} // namespace Engine
