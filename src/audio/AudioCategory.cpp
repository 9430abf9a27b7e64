#include "audio/AudioCategory.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/Utilities.h"

namespace Utilities = Tzor::Trevane::Utilities;

static const Engine::ComponentClasses<AudioCategory> audioCategoryClass;

void AudioCategory::SetUp()
{
    if (std::exchange(m_IsSetUp, true))
        return;
    m_VolumeScalarLerper.Lerp(Utilities::VolumeDecibelsToScalar(m_VolumeDB), 0);
    m_DuckScalarLerper.Lerp(1, 0);
}

void AudioCategory::UpdateLerpers(float dt)
{
    SetUp();
    m_VolumeScalarLerper.Update(dt);
    m_DuckScalarLerper.Update(dt);
}

float AudioCategory::GetVolumeScalar()
{
    SetUp();
    return m_VolumeScalarLerper.GetValue();
}

void AudioCategory::SetVolumeScalar(float scalar, float time)
{
    SetUp();
    m_VolumeScalarLerper.Lerp(std::clamp(Utilities::VolumeDecibelsToScalar(m_VolumeDB) * scalar, Silence, 1.f), time);
}

void AudioCategory::SetDuckMultiplier(float multiplier, float time)
{
    SetUp();
    m_DuckScalarLerper.Lerp(std::clamp(multiplier, 0.f, 1.f), time);
}
