/*
 * Turns hue, saturation and value into three row vectors and writes them into each material of the
 * renderer. This happens once at the start, so later changes to the inputs need another call of
 * SetHueShiftVectors.
 */
#include "render/materials/HueShiftProcessor.h"

#include "engine/scene/ComponentClass.h"
#include "graphics/cameras/Renderer.h"

using namespace Engine;

static const ComponentClasses<HueShiftProcessor> hueShiftClass;

std::array<glm::vec4, 3> HueShiftProcessor::GetHueShiftVectors(float hue, float saturation, float value)
{
    // `value` scales all the terms. Saturation 0 leaves the grey weights in each row, hence a grey
    // picture. Hue 0 with saturation and value 1 gives nearly the identity: the red row is (1, 0,
    // 0).
    const glm::vec4 grey = glm::vec4(0.299f, 0.587f, 0.114f, 0) * value;
    const float u = value * saturation * std::cos(glm::radians(hue));
    const float w = value * saturation * std::sin(glm::radians(hue));
    return {grey + glm::vec4(0.701f, -0.587f, -0.114f, 0) * u + glm::vec4(0.168f, 0.330f, -0.497f, 0) * w,
            grey + glm::vec4(-0.299f, 0.413f, -0.114f, 0) * u + glm::vec4(-0.328f, 0.035f, 0.292f, 0) * w,
            grey + glm::vec4(-0.300f, -0.588f, 0.886f, 0) * u + glm::vec4(1.250f, -1.050f, -0.203f, 0) * w};
}

void HueShiftProcessor::SetHueShiftForMaterial(Material* material)
{
    if (!material)
        return;
    const auto [red, green, blue] =
        GetHueShiftVectors(material->GetFloat("_Hue"), material->GetFloat("_Saturation"), material->GetFloat("_Value"));
    material->SetVector("_HueShiftRed", red);
    material->SetVector("_HueShiftGreen", green);
    material->SetVector("_HueShiftBlue", blue);
}

void HueShiftProcessor::SetHueShiftVectors()
{
    // Still empty if the object had no renderer when it started.
    if (!materials)
        return LogError("Could not find materials");
    for (const AssetRef<Material>& material : *materials)
        SetHueShiftForMaterial(material.Get());
}

void HueShiftProcessor::OnStart()
{
    if (const Renderer* renderer = Object().Get<Renderer>())
        materials = renderer->materials;
    SetHueShiftVectors();
}
