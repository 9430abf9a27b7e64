#include "audio/AudioEvent.h"

#include "assets/AssetManager.h"
#include "audio/AudioCategory.h"
#include "audio/AudioManager.h"
#include "engine/Random.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Utilities.h"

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
    if (!GetHasAudioClips() || !m_AudioCategory)
        return false;
    source.clip.reset();
    if (m_ChanceToNotPlay != 0 && Random::Range(1, 100) <= m_ChanceToNotPlay)
        return true;

    m_LastPlayedAudioClipIndex = SelectClipIndex();
    source.clip = m_AudioClips[m_LastPlayedAudioClipIndex].Shared();
    source.volume = SelectVolumeScalar();
    source.pitch = SelectPitchScalar();
    source.pan = 0;
    source.loop = m_Loop;
    source.priority = m_Priority;
    source.dopplerLevel = m_DopplerLevel;
    source.rolloffMode = m_RolloffMode;
    source.minDistance = m_MinDistance;
    source.maxDistance = std::max(m_MaxDistance, 1.01f * m_MinDistance);
    return true;
}

int AudioEvent::SelectClipIndex() const
{
    const auto count = static_cast<int>(m_AudioClips.size());
    if (GetSelectMode() == SelectMode::Sequential)
        return (m_LastPlayedAudioClipIndex + 1) % count;

    int index = Random::Range(0, count);
    const int mostDraws = m_SelectMode == SelectMode::RandomNoRepeat ? 32 : 1;
    for (int draws = 1; draws < mostDraws && index == m_LastPlayedAudioClipIndex; ++draws)
        index = Random::Range(0, count);
    return index;
}

float AudioEvent::SelectVolumeScalar() const
{
    return Utilities::VolumeDecibelsToScalar(m_VolumeDB + Random::Range(-m_VolumeDBRandomDelta, m_VolumeDBRandomDelta));
}

float AudioEvent::SelectPitchScalar() const
{
    return Utilities::PitchSemitonesToScalar(m_PitchST + Random::Range(-m_PitchSTRandomDelta, m_PitchSTRandomDelta));
}

AudioEvent::SelectMode AudioEvent::GetSelectMode() const
{
    return m_AudioClips.size() < 2 ? SelectMode::Sequential : m_SelectMode;
}

AudioCategory* AudioEvent::Category() const
{
    const AudioManager* audio = AudioManager::Existing();
    return audio && m_AudioCategory ? audio->Category(*m_AudioCategory) : nullptr;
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
    m_AudioClips.clear();
}
