#pragma once
// Small tools for colours.

#include "animation/Gradient.h"
#include "engine/scene/Codecs.h"
#include "graphics/materials/Material.h"

#include <array>

// At its start, turns "_Hue", "_Saturation" and "_Value" of its renderer's materials into the rows that shaders
// multiply a colour with. The materials are shared, so all their users change.
class HueShiftProcessor : public Engine::Component
{
public:
    std::optional<std::vector<Engine::AssetRef<Engine::Material>>> materials;

    // The rows for red, green and blue of a turn by so many degrees in the YIQ colour space.
    static std::array<glm::vec4, 3> GetHueShiftVectors(float hue, float saturation, float value);
    static void SetHueShiftForMaterial(Engine::Material* material);
    void SetHueShiftVectors();

private:
    void OnStart() override;
};

// A gradient as an asset of its own: NAME.gradient.yaml.
struct GradientContainer : Engine::Asset
{
    static constexpr std::string_view Kind = "gradient";

    Engine::Gradient colorGradient;

    // For editors, which work on copies.
    static Engine::Gradient DeepCopy(const Engine::Gradient& gradient) { return gradient; }
    Engine::Gradient GradientField(const Engine::Gradient& source) { return colorGradient = source; }

    template <class F> static void Fields(F& f) { f("colorGradient", &GradientContainer::colorGradient); }
};

// Only carries numbers for content.
class HSV : public Engine::Component
{
public:
    float hue = 0;
    float sat = 0;
    float value = 0;
    bool updateShader = false;

    template <class F> static void Fields(F& f)
    {
        f("hue", &HSV::hue);
        f("sat", &HSV::sat);
        f("value", &HSV::value);
        f("updateShader", &HSV::updateShader);
    }
};
