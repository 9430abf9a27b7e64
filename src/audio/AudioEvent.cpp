#include "audio/AudioEvent.h"

#include "assets/AssetManager.h"
#include "audio/AudioCategory.h"
#include "audio/AudioManager.h"
#include "audio/VolumeAndPitch.h"
#include "engine/Random.h"
#include "engine/scene/ComponentClass.h"

namespace Utilities = Tzor::Trevane::Utilities;
namespace Random = Engine::Random;

static const Engine::ComponentClasses<AudioEvent> audioEventClass;

AudioEvent* AudioEventRef::Get() const
{
    const Engine::Template* loaded = prefab.Get();
    return loaded ? loaded->Root().Get<AudioEvent>() : event.Get();
}

bool AudioEvent::PrimeAudioSource(Engine::AudioSource& source)
{
    if (!GetHasAudioClips() || !audioCategory)
        return false;
    source.clip.reset();
    if (chanceToNotPlay != 0 && Random::Range(1, 100) <= chanceToNotPlay)
        return true;

    lastPlayedAudioClipIndex = SelectClipIndex();
    source.clip = audioClips[lastPlayedAudioClipIndex].Shared();
    source.volume = SelectVolumeScalar();
    source.pitch = SelectPitchScalar();
    source.pan = 0;
    source.loop = loop;
    source.priority = priority;
    source.dopplerLevel = dopplerLevel;
    source.rolloffMode = rolloffMode;
    source.minDistance = minDistance;
    source.maxDistance = std::max(maxDistance, 1.01f * minDistance);
    return true;
}

int AudioEvent::SelectClipIndex() const
{
    const auto count = static_cast<int>(audioClips.size());
    if (GetSelectMode() == SelectMode::Sequential)
        return (lastPlayedAudioClipIndex + 1) % count;

    int index = Random::Range(0, count);
    const int mostDraws = selectMode == SelectMode::RandomNoRepeat ? 32 : 1;
    for (int draws = 1; draws < mostDraws && index == lastPlayedAudioClipIndex; ++draws)
        index = Random::Range(0, count);
    return index;
}

float AudioEvent::SelectVolumeScalar() const
{
    return Utilities::VolumeDecibelsToScalar(volumeDB + Random::Range(-volumeDBRandomDelta, volumeDBRandomDelta));
}

float AudioEvent::SelectPitchScalar() const
{
    return Utilities::PitchSemitonesToScalar(pitchST + Random::Range(-pitchSTRandomDelta, pitchSTRandomDelta));
}

AudioEvent::SelectMode AudioEvent::GetSelectMode() const
{
    return audioClips.size() < 2 ? SelectMode::Sequential : selectMode;
}

AudioCategory* AudioEvent::Category() const
{
    const AudioManager* audio = AudioManager::Existing();
    return audio && audioCategory ? audio->Category(*audioCategory) : nullptr;
}

float AudioEvent::GetAudioCategoryVolumeScalar() const
{
    AudioCategory* category = Category();
    return category ? category->GetVolumeScalar() : 1;
}

float AudioEvent::GetAudioCategoryDuckMultiplier() const
{
    const AudioCategory* category = Category();
    return category ? category->GetDuckMultiplier() : 1;
}

void AudioEvent::OnDestroy()
{
    if (!destroyClipsOnDelete)
        return;
    if (Tzor::AssetManager* assets = Tzor::AssetManager::Existing())
        assets->UnloadAsset(Object().name);
    audioClips.clear();
}
