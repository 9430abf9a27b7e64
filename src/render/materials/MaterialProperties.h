#pragma once
// The values of a lit material that effects may change. In an override, unset values change nothing. A colour may
// instead follow a gradient over the effect's time:
//
//     {_Tint: "#80c0ff", _FresnelIntensity: 2, _FresnelGradient: [white, amber]}

#include "animation/Gradient.h"
#include "engine/scene/Codecs.h"
#include "graphics/materials/Material.h"

struct MaterialProperties
{
    // If true, any fresnel intensity but 0 counts as 1. The render profile sets this.
    static inline bool normalizeFresnelIntensity = false;

    std::optional<float> nl, nl2; // how much of each of the two character lights is used
    std::optional<float> normalMapIntensity, diffuseIntensity, glossModulation, specularIntensity;
    std::optional<float> fresnelPower, fresnelIntensity, reflectionHDR, reflectionGloss, emissionIntensity;
    std::optional<Engine::Color> specularColor, fresnelColor, reflectionColor, emissionColor, tint;
    std::optional<Engine::Gradient> specularGradient, fresnelGradient, reflectionGradient, emissionGradient,
        tintGradient;
    std::optional<bool> fresnelOn, reflectionOn, emissiveOn, tintOn;

    // Reads everything but the reflection. What the material lacks is 0 or white.
    void CopyFromMaterial(const Engine::Material* material);
    void CopyToMaterial(Engine::Material& material) const; // writes all values, 0 or white if unset, and all keywords

    // Writes all but keywords and reflection, which a block can't hold. Without emissiveOn, the emission becomes 0.
    void CopyToMaterialPropertyBlock(Engine::PropertyBlock& block) const;

    // Blends from these values to those of `over`, by `amount`. The result has only the numbers and colours that `over`
    // sets. With an amount above 1, colours go beyond those of `over`; numbers don't.
    void LerpTo(MaterialProperties& result, const MaterialProperties& over, float amount, float time) const;

    template <class F> static void Fields(F& f)
    {
        f("_NL", &MaterialProperties::nl);
        f("_NL2", &MaterialProperties::nl2);
        f("_NormalMapIntensity", &MaterialProperties::normalMapIntensity);
        f("_DiffuseIntensity", &MaterialProperties::diffuseIntensity);
        f("_SpecularColor", &MaterialProperties::specularColor);
        f("_SpecularGradient", &MaterialProperties::specularGradient);
        f("_GlossModulation", &MaterialProperties::glossModulation);
        f("_SpecularIntensity", &MaterialProperties::specularIntensity);
        f("FRESNEL_ON", &MaterialProperties::fresnelOn);
        f("_FresnelColor", &MaterialProperties::fresnelColor);
        f("_FresnelGradient", &MaterialProperties::fresnelGradient);
        f("_FresnelPower", &MaterialProperties::fresnelPower);
        f("_FresnelIntensity", &MaterialProperties::fresnelIntensity);
        f("REFLECTION_ON", &MaterialProperties::reflectionOn);
        f("_ReflectionColor", &MaterialProperties::reflectionColor);
        f("_ReflectionGradient", &MaterialProperties::reflectionGradient);
        f("_ReflectionHDR", &MaterialProperties::reflectionHDR);
        f("_ReflectionGloss", &MaterialProperties::reflectionGloss);
        f("EMISSIVE_ON", &MaterialProperties::emissiveOn);
        f("_EmissionColor", &MaterialProperties::emissionColor);
        f("_EmissionGradient", &MaterialProperties::emissionGradient);
        f("_EmissionIntensity", &MaterialProperties::emissionIntensity);
        f("TINT_ON", &MaterialProperties::tintOn);
        f("_Tint", &MaterialProperties::tint);
        f("_TintGradient", &MaterialProperties::tintGradient);
    }
};
