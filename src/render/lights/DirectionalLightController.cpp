/*
 * Publishes a directional light to the shaders' globals under names that must be set first, and
 * changed fields reach the shaders only with the next UpdateDirectionalLight.
 */
#include "render/lights/DirectionalLightController.h"

#include "engine/scene/ComponentClass.h"

using namespace Engine;

static const ComponentClasses<DirectionalLightController> directionalLightClasses;

void DirectionalLightController::SetShaderPropertyNames(std::string_view direction, std::string_view diffuse,
                                                        std::string_view specular)
{
    properties = {direction, diffuse, specular};
}

void DirectionalLightController::UpdateDirectionalLight() const
{
    constexpr Color OFF{-100, -100, -100, -100};
    if (!properties)
        return;
    ShaderGlobals& globals = ShaderGlobals::Instance();
    // An unturned object gives (0, 0, -1, 0). While the light is off, the direction keeps its last
    // value and only the colours are replaced.
    if (!isTurnedOff)
        globals.SetVector(properties->direction, {Object().Rotation() * glm::vec3(0, 0, -1), 0});
    globals.SetColor(properties->diffuse, isTurnedOff ? OFF : diffuseColor * diffuseIntensity);
    globals.SetColor(properties->specular, isTurnedOff ? OFF : specularColor);
}

void DirectionalLightController::OnDestroy()
{
    diffuseColor = specularColor = Color::Black();
}
