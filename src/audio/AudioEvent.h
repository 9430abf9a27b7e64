#pragma once
// A sound as it was designed: its clips, how one of them is chosen, and how it is played. A component of a template,
// played from there by emitters without being instantiated; only music and ambience have events in the scene. Volumes
// are in decibels, pitches in semitones, times in seconds.

#include "audio/AudioType.h"
#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "sound/AudioClip.h"
#include "sound/AudioSource.h"

#include <optional>
#include <vector>

class AudioCategory;

class AudioEvent : public Engine::Component
{
public:
    enum class SelectMode
    {
        Sequential,
        Random,
        RandomNoRepeat,
    };

    std::vector<Engine::AssetRef<Engine::AudioClip>> m_AudioClips;
    SelectMode m_SelectMode = SelectMode::RandomNoRepeat;
    std::optional<AudioType> m_AudioCategory; // an event without a category never plays
    int m_ChanceToNotPlay = 0;                // in per cent
    float m_Delay = 0;
    int m_PoolLimit = -1; // how many pooled plays may sound at once; -1 means four
    float m_VolumeDB = 0;
    float m_VolumeDBRandomDelta = 0;
    float m_FadeInTime = 0;
    float m_FadeOutTime = 0;
    float m_PitchST = 0;
    float m_PitchSTRandomDelta = 0;
    bool m_Loop = false;
    int m_Priority = 128;
    float m_DopplerLevel = 0;
    float m_MinDistance = 1;
    float m_MaxDistance = 10;
    Engine::RolloffMode m_RolloffMode = Engine::RolloffMode::LOGARITHMIC;
    bool destroyClipsOnDelete = false; // unloads the asset with this object's name when the event is destroyed

    // Chooses a clip and sets the source up for it. False if there are no clips or no category. If chance keeps this
    // play silent, the result is true, but the source has no clip.
    bool PrimeAudioSource(Engine::AudioSource& source);

    float SelectVolumeScalar() const;
    float SelectPitchScalar() const;
    SelectMode GetSelectMode() const;
    bool GetHasAudioClips() const { return !m_AudioClips.empty(); }

    // These ask the running mix. Without one, they return null and factors of 1.
    AudioCategory* Category() const;
    float GetAudioCategoryVolumeScalar() const;
    float GetAudioCategoryDuckMultiplier() const;

    template <class F> static void Fields(F& f)
    {
        f("clips", &AudioEvent::m_AudioClips);
        f("select", &AudioEvent::m_SelectMode);
        f("category", &AudioEvent::m_AudioCategory);
        f("chanceToNotPlay", &AudioEvent::m_ChanceToNotPlay);
        f("delay", &AudioEvent::m_Delay);
        f("poolLimit", &AudioEvent::m_PoolLimit);
        f("volume", &AudioEvent::m_VolumeDB);
        f("volumeSpread", &AudioEvent::m_VolumeDBRandomDelta);
        f("fadeIn", &AudioEvent::m_FadeInTime);
        f("fadeOut", &AudioEvent::m_FadeOutTime);
        f("pitch", &AudioEvent::m_PitchST);
        f("pitchSpread", &AudioEvent::m_PitchSTRandomDelta);
        f("loop", &AudioEvent::m_Loop);
        f("priority", &AudioEvent::m_Priority);
        f("doppler", &AudioEvent::m_DopplerLevel);
        f("minDistance", &AudioEvent::m_MinDistance);
        f("maxDistance", &AudioEvent::m_MaxDistance);
        f("rolloff", &AudioEvent::m_RolloffMode);
    }

private:
    void OnDestroy() override;
    int SelectClipIndex() const;

    int m_LastPlayedAudioClipIndex = -1;
};
JSON_ENUM(AudioEvent::SelectMode, Sequential, Random, RandomNoRepeat)

// How a component refers to a sound. Content names the event's template; code may also set the event itself.
class AudioEventRef
{
public:
    AudioEventRef() = default;
    AudioEventRef(AudioEvent* event) : event(event) {}
    explicit AudioEventRef(Engine::AssetRef<Engine::Template> prefab) : prefab(std::move(prefab)) {}

    AudioEvent* Get() const; // null if none is set, or if it is missing or destroyed
    bool operator==(const AudioEventRef&) const = default;

private:
    friend struct Json::Codec<AudioEventRef>;

    Engine::AssetRef<Engine::Template> prefab;
    Engine::Handle<AudioEvent> event;
};

template <> struct Json::Codec<AudioEventRef>
{
    using Prefab = Codec<Engine::AssetRef<Engine::Template>>;

    static Reference Refers() { return Prefab::Refers(); }
    static void Read(const Value& json, AudioEventRef& into, const ReadOptions& options)
    {
        Prefab::Read(json, into.prefab, options);
    }
    static Value Write(const AudioEventRef& sound, const WriteOptions& options)
    {
        return Prefab::Write(sound.prefab, options);
    }
};
