#pragma once
// The values of a lit material that effects may change. In an override, only what is set counts; a colour may follow a
// gradient over the effect's time instead:
//
//     {_Tint: "#80c0ff", _FresnelIntensity: 2, _FresnelGradient: [white, amber]}

#include "animation/Gradient.h"
#include "engine/scene/Codecs.h"
#include "graphics/materials/Material.h"

struct MaterialProperties
{
    // Set by the render profile: a fresnel intensity then only says on or off.
    static inline bool normalizeFresnelIntensity = false;

    std::optional<float> nl, nl2; // the shares of the two character lights
    std::optional<float> normalMapIntensity, diffuseIntensity, glossModulation, specularIntensity;
    std::optional<float> fresnelPower, fresnelIntensity, reflectionHDR, reflectionGloss, emissionIntensity;
    std::optional<Engine::Color> specularColor, fresnelColor, reflectionColor, emissionColor, tint;
    std::optional<Engine::Gradient> specularGradient, fresnelGradient, reflectionGradient, emissionGradient,
        tintGradient;
    std::optional<bool> fresnelOn, reflectionOn, emissiveOn, tintOn;

    // All but reflection; 0 or white for what the material lacks.
    void CopyFromMaterial(const Engine::Material* material);
    void CopyToMaterial(Engine::Material& material) const; // the values that it has, and all keywords

    // Keywords and reflection can't go into a block. Without emissiveOn, the emission is set to 0.
    void CopyToMaterialPropertyBlock(Engine::PropertyBlock& block) const;

    // The result has the values that the override sets, on their way there from these. Colours may overshoot.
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
