#pragma once
// When it starts, computes a colour matrix from "_Hue", "_Saturation" and "_Value" of each material of its renderer,
// and stores the matrix in the material for the shader. Materials are shared, so all their users change.

#include "engine/scene/Codecs.h"
#include "graphics/materials/Material.h"

#include <array>

class HueShiftProcessor : public Engine::Component
{
public:
    std::optional<std::vector<Engine::AssetRef<Engine::Material>>> materials;

    // The rows of the colour matrix for red, green and blue. `hue` is the angle in degrees by which colours are turned
    // in the YIQ colour space.
    static std::array<glm::vec4, 3> GetHueShiftVectors(float hue, float saturation, float value);
    static void SetHueShiftForMaterial(Engine::Material* material);
    void SetHueShiftVectors();

private:
    void OnStart() override;
};
