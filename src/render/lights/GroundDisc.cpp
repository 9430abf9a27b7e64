#include "render/lights/GroundDisc.h"

#include "engine/scene/ComponentClass.h"

using namespace Engine;

static const ComponentClasses<GroundDisc> groundDiscClasses;

void GroundDisc::OnCreate()
{
    static const std::shared_ptr<Material> ringed = [] {
        auto material = Material::Create("Tzor/Character/Disc");
        material->keywords.Set("RING", true);
        return material;
    }();
    if (materials.empty())
        materials = {Material::Shared("Tzor/Character/Disc"), ringed};
}

void GroundDisc::Collect(DrawList& list)
{
    constexpr float LIFT = 0.03f;
    constexpr float REACH = 1.6f; // half the quad's side, in radii of the ring; disc.shader has the whole side, 3.2

    glm::vec3 center = Object().WorldPosition();
    center.y = height.value_or(center.y) + LIFT;
    const float half = radius * REACH * glm::length(glm::vec3(Object().WorldMatrix()[0]));
    if (materials.empty() || !list.Sees({center - half, center + half}))
        return;
    quad.Clear();
    for (const glm::vec2 uv : {glm::vec2(0, 0), {0, 1}, {1, 1}, {1, 0}})
        quad.vertices.push_back({.position = center + glm::vec3(uv.x * 2 - 1, 0, uv.y * 2 - 1) * half, .uv = uv});
    quad.CloseQuad();

    // Discs that look the same are sorted as if they were at one position, so that they become one draw call.
    static const ShaderProperty TEAM_INDEX("_TeamIndex");
    list.Add({.mesh = &quad,
              .range = quad.All(),
              .material = (ring ? materials.back() : materials.front()).Get(),
              .center = glm::vec3(0, properties.GetFloat(TEAM_INDEX) * 2 + (ring ? 1 : 0), 0),
              .joinable = true});
}
