/*
 * Lays the channels over a base value one after the other, each weighted by its mix times a common
 * fade-out factor. The setters only store; Evaluate computes everything afresh, so a running fade
 * shows without further calls.
 */
#include "render/post/SceneOverrideMixers.h"

#include "engine/time/Clock.h"

using namespace Engine;

void OverrideMixer::ClearOverrideMixes()
{
    std::ranges::fill(mixes, 0.f);
}

void OverrideMixer::RampDown(float seconds)
{
    ramp = {Clock::Instance().RealTime(), seconds};
}

float OverrideMixer::RampFactor() const
{
    if (!ramp)
        return 1;
    const auto elapsed = static_cast<float>(Clock::Instance().RealTime() - ramp->start);
    // Two seconds long, a ramp gives 0.75 after half a second. A length of 0 or less gives 0 at
    // once and avoids the division.
    return ramp->seconds > 0 ? Clamp01(1 - elapsed / ramp->seconds) : 0;
}

void PostEffectsMixer::SetOverrideChannel(int channel, float value, float mix)
{
    // The checked access comes first: a bad channel throws before anything changes, and `mixes`
    // has the same length.
    values.at(channel) = value;
    mixes[channel] = mix;
}

float PostEffectsMixer::Evaluate(float baseValue) const
{
    const float factor = RampFactor();
    // Later channels cover earlier ones: over 0, values 10 and 20 with mixes of 0.5 give 5, then
    // 12.5.
    for (size_t channel = 0; channel < mixes.size(); ++channel)
        baseValue = Lerp(baseValue, values[channel], mixes[channel] * factor);
    return baseValue;
}

VertexLightMixer::VertexLightMixer(std::string name, int channels)
    : OverrideMixer(std::move(name), channels), targets(channels, Signed({0.5f, 0.5f, 0.5f, 1}, 1))
{
}

Color VertexLightMixer::Signed(const Color& color, float multiplier)
{
    return (color - Color{0.5f, 0.5f, 0.5f, 0.5f}) * multiplier;
}

void VertexLightMixer::SetOverrideChannel(int channel, const Color& color, float multiplier, float mix)
{
    targets.at(channel) = Signed(color, multiplier);
    mixes[channel] = mix;
}

Color VertexLightMixer::Evaluate(const Color& baseColor, float baseMultiplier) const
{
    const float factor = RampFactor();
    Color result = Signed(baseColor, baseMultiplier);
    for (size_t channel = 0; channel < mixes.size(); ++channel)
        if (mixes[channel] != 0)
            result = LerpUnclamped(result, targets[channel], mixes[channel] * factor);
    return result;
}
