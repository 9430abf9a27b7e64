#pragma once
// A recorded sound, mono or stereo, as the bytes of its file. It never changes, and lives as long as anybody holds it.
// A short clip is decoded whole when it is first heard, a long one piece by piece while it plays.

#include "engine/Asset.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>

namespace Engine {

class SoundDecoder;

class AudioClip : public Asset
{
public:
    static constexpr std::string_view KIND = "sound";

    // Bundles hold Ogg Vorbis; single files may be WAV, AIFF or MP3 too. Null if the bytes are none of these.
    static std::shared_ptr<AudioClip> FromBytes(std::string bytes);

    int Channels() const { return channels; }
    int SampleRate() const { return sampleRate; }
    int64_t Frames() const { return frames; } // samples of each channel
    double Length() const { return static_cast<double>(frames) / sampleRate; }

    // Decodes a clip from any position on. The clip must outlive the reader.
    class Reader
    {
    public:
        explicit Reader(const AudioClip& clip);
        ~Reader();
        Reader(const Reader&) = delete;
        Reader& operator=(const Reader&) = delete;

        void Seek(int64_t frame);

        // Channels are interleaved. Returns the number of samples, which is smaller than asked for only at the end or
        // where the file is damaged.
        size_t Read(std::span<int16_t> samples);

    private:
        std::unique_ptr<SoundDecoder> decoder; // null if the file can't be opened
    };

private:
    std::string bytes;
    int channels = 1;
    int sampleRate = 1;
    int64_t frames = 0;
};

} // namespace Engine
