#include "audio/AudioCategory.h"

#include "audio/VolumeAndPitch.h"
#include "engine/scene/ComponentClass.h"

namespace Utilities = Tzor::Trevane::Utilities;

static const Engine::ComponentClasses<AudioCategory> audioCategoryClass;

void AudioCategory::SetUp()
{
    if (std::exchange(isSetUp, true))
        return;
    volumeScalarLerper.Lerp(Utilities::VolumeDecibelsToScalar(volumeDB), 0);
    duckScalarLerper.Lerp(1, 0);
}

void AudioCategory::UpdateLerpers(float dt)
{
    SetUp();
    volumeScalarLerper.Update(dt);
    duckScalarLerper.Update(dt);
}

float AudioCategory::GetVolumeScalar()
{
    SetUp();
    return volumeScalarLerper.GetValue();
}

void AudioCategory::SetVolumeScalar(float scalar, float time)
{
    SetUp();
    volumeScalarLerper.Lerp(std::clamp(Utilities::VolumeDecibelsToScalar(volumeDB) * scalar, SILENCE, 1.f), time);
}

void AudioCategory::SetDuckMultiplier(float multiplier, float time)
{
    SetUp();
    duckScalarLerper.Lerp(std::clamp(multiplier, 0.f, 1.f), time);
}
