#pragma once
// One of the six lights of RenderGlobals, on a child of its object. It shines along its own +z; the shaders get the
// direction from which it comes.

#include "engine/scene/Codecs.h"
#include "graphics/materials/ShaderValues.h"

class DirectionalLightController : public Engine::Component
{
public:
    Engine::Color diffuseColor;
    Engine::Color specularColor;
    std::string label;
    float diffuseIntensity = 1;
    bool isTurnedOff = false;

    void SetShaderPropertyNames(std::string_view direction, std::string_view diffuse, std::string_view specular);
    void UpdateDirectionalLight() const; // sets the shaders' globals, if their names have been set

    template <class F> static void Fields(F& f)
    {
        f("diffuseColor", &DirectionalLightController::diffuseColor);
        f("specularColor", &DirectionalLightController::specularColor);
        f("label", &DirectionalLightController::label);
        f("diffuseIntensity", &DirectionalLightController::diffuseIntensity);
    }

private:
    struct Properties
    {
        Engine::ShaderProperty direction, diffuse, specular;
    };

    void OnDestroy() override;

    std::optional<Properties> properties;
};
