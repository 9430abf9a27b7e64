#pragma once
// Plays one clip once or in a loop. SoundOutput owns all voices and lends them to sources. The rest of the program sees
// only sources.

#include "engine/scene/Handle.h"
#include "sound/AudioClip.h"

#include <memory>
#include <optional>
#include <vector>

namespace Engine {

// Decoded samples, copied into a buffer of OpenAL.
class SoundBuffer
{
public:
    SoundBuffer();
    ~SoundBuffer();
    SoundBuffer(const SoundBuffer&) = delete;
    SoundBuffer& operator=(const SoundBuffer&) = delete;

    void Fill(const AudioClip& format, std::span<const int16_t> samples);
    unsigned Id() const { return id; }

private:
    unsigned id = 0;
};

class Voice : public Tracked
{
public:
    struct Settings
    {
        float gain;
        float pitch;
        float pan;
        bool loop;
        bool operator==(const Settings&) const = default;
    };

    int priority = 0;

    // Plays the buffer or, without one, streams the clip, beginning at second `from`. Silent until the first Update.
    Voice(std::shared_ptr<const AudioClip> clip, std::shared_ptr<const SoundBuffer> whole, double from);
    ~Voice() override;
    Voice(const Voice&) = delete;
    Voice& operator=(const Voice&) = delete;

    void Update(const Settings& settings); // must be called in every frame, or a stream runs dry
    void Silence();                        // fades out within a few milliseconds, which unlike a stop doesn't click
    void Disown() { EndLife(); }           // its source's handle is empty from now on

private:
    void Apply(const Settings& settings);
    void Stream(bool loop);

    std::shared_ptr<const AudioClip> clip;
    std::shared_ptr<const SoundBuffer> whole;
    unsigned source = 0;
    std::optional<Settings> applied;

    std::optional<AudioClip::Reader> reader;
    std::vector<SoundBuffer> ring;
    size_t nextInRing = 0;
    std::vector<int16_t> decoded;
};

} // namespace Engine
