#pragma once
// A sound as it was designed: its clips, how one of them is chosen, and how it is played. Emitters play the event of a
// template without instantiating the template; only music and ambience have events in the scene. Volumes are in
// decibels, pitches in semitones, times in seconds.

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

    std::vector<Engine::AssetRef<Engine::AudioClip>> audioClips;
    SelectMode selectMode = SelectMode::RandomNoRepeat;
    std::optional<AudioType> audioCategory; // an event without a category never plays
    int chanceToNotPlay = 0;                // in per cent
    float delay = 0;
    int poolLimit = -1; // how many pooled plays may sound at once; -1 means four
    float volumeDB = 0;
    float volumeDBRandomDelta = 0;
    float fadeInTime = 0;
    float fadeOutTime = 0;
    float pitchST = 0;
    float pitchSTRandomDelta = 0;
    bool loop = false;
    int priority = 128;
    float dopplerLevel = 0;
    float minDistance = 1;
    float maxDistance = 10;
    Engine::RolloffMode rolloffMode = Engine::RolloffMode::LOGARITHMIC;
    bool destroyClipsOnDelete = false; // unloads the asset with this object's name when the event is destroyed

    // Chooses a clip and sets the source up for it. False if there are no clips or no category. If chance silences the
    // event this time, the result is true, but the source has no clip.
    bool PrimeAudioSource(Engine::AudioSource& source);

    float SelectVolumeScalar() const;
    float SelectPitchScalar() const;
    SelectMode GetSelectMode() const;
    bool GetHasAudioClips() const { return !audioClips.empty(); }

    // These ask the running mix. Without one, they return null and factors of 1.
    AudioCategory* Category() const;
    float GetAudioCategoryVolumeScalar() const;
    float GetAudioCategoryDuckMultiplier() const;

    template <class F> static void Fields(F& f)
    {
        f("clips", &AudioEvent::audioClips);
        f("select", &AudioEvent::selectMode);
        f("category", &AudioEvent::audioCategory);
        f("chanceToNotPlay", &AudioEvent::chanceToNotPlay);
        f("delay", &AudioEvent::delay);
        f("poolLimit", &AudioEvent::poolLimit);
        f("volume", &AudioEvent::volumeDB);
        f("volumeSpread", &AudioEvent::volumeDBRandomDelta);
        f("fadeIn", &AudioEvent::fadeInTime);
        f("fadeOut", &AudioEvent::fadeOutTime);
        f("pitch", &AudioEvent::pitchST);
        f("pitchSpread", &AudioEvent::pitchSTRandomDelta);
        f("loop", &AudioEvent::loop);
        f("priority", &AudioEvent::priority);
        f("doppler", &AudioEvent::dopplerLevel);
        f("minDistance", &AudioEvent::minDistance);
        f("maxDistance", &AudioEvent::maxDistance);
        f("rolloff", &AudioEvent::rolloffMode);
    }

private:
    void OnDestroy() override;
    int SelectClipIndex() const;

    int lastPlayedAudioClipIndex = -1;
};
JSON_ENUM(AudioEvent::SelectMode, Sequential, Random, RandomNoRepeat)

// How a component refers to a sound. Content names the event's template; code may also set the event itself.
class AudioEventRef
{
public:
    AudioEventRef() = default;
    AudioEventRef(AudioEvent* event) : event(event) {}
    explicit AudioEventRef(Engine::AssetRef<Engine::Template> prefab) : prefab(std::move(prefab)) {}

    AudioEvent* Get() const; // null if no event is set, or if the event is missing or destroyed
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
