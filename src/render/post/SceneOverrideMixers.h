#pragma once
// Blends the values of effects over a value of RenderGlobals. Each channel keeps what was last written to it, so an
// effect sets its mix back to 0 in the end. Channels blend in their order. A channel that doesn't exist throws
// std::out_of_range.

#include "engine/Math.h"

#include <optional>
#include <string>
#include <vector>

class OverrideMixer
{
public:
    const std::string name;

    void ClearOverrideMixes(); // sets the mix of every channel to 0; the values stay

    // Fades all channels out, in real time. They stay off until ResetRamp.
    void RampDown(float seconds);
    void ResetRamp() { ramp.reset(); }

protected:
    OverrideMixer(std::string name, int channels) : name(std::move(name)), mixes(channels) {}

    float RampFactor() const;

    std::vector<float> mixes;

private:
    struct Ramp
    {
        double start;
        float seconds;
    };
    std::optional<Ramp> ramp;
};

// Mixes single numbers. A mix below 0 counts as 0, one above 1 as 1.
class PostEffectsMixer : public OverrideMixer
{
public:
    PostEffectsMixer(std::string name, int channels) : OverrideMixer(std::move(name), channels), values(channels) {}

    void SetOverrideChannel(int channel, float value, float mix);
    float Evaluate(float baseValue) const;

private:
    std::vector<float> values;
};

// Mixes lights. Colours brighter than grey add light, and darker ones take it away. A mix may be above 1.
class VertexLightMixer : public OverrideMixer
{
public:
    VertexLightMixer(std::string name, int channels);

    static Engine::Color Signed(const Engine::Color& color, float multiplier); // colour minus grey, times multiplier

    void SetOverrideChannel(int channel, const Engine::Color& color, float multiplier, float mix);
    Engine::Color Evaluate(const Engine::Color& baseColor, float baseMultiplier) const; // the mixed colour minus grey

private:
    std::vector<Engine::Color> targets; // colours minus grey
};
