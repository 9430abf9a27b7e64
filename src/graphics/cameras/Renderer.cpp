/*
 * Lists the active renderers and gathers their draws, each with its distance along the camera's
 * view. Enabling, disabling and destroying a renderer keep isListed and the list in step, so a
 * renderer isn't listed twice and its pointer doesn't outlive it.
 */
#include "graphics/cameras/Renderer.h"

#include "engine/scene/SceneObject.h"
#include "graphics/cameras/Camera.h"

namespace Engine {

bool DrawList::Sees(const Bounds& inWorld) const
{
    const glm::vec3 center = inWorld.Center();
    const glm::vec3 half = inWorld.Size() * 0.5f;
    // The box's reach along the normal is added to its centre's signed distance, so it fails only
    // if it lies wholly behind one plane. A box outside near a corner may still pass.
    return std::ranges::all_of(planes, [&](const glm::vec4& plane) {
        const glm::vec3 normal(plane);
        return glm::dot(normal, center) + plane.w + glm::dot(glm::abs(normal), half) >= 0;
    });
}

void DrawList::Add(const Draw& draw)
{
    if (!draw.mesh || !draw.material || draw.range.indexCount <= 0)
        return;
    const glm::vec3 center = draw.center ? *draw.center : renderer->Object().WorldPosition();
    const float distance = -(view * glm::vec4(center, 1)).z;
    // NaN has no place in an order by distance, so it counts as 0.
    entries.push_back({draw, renderer, std::isnan(distance) ? 0 : distance});
}

Renderer::~Renderer()
{
    if (isListed)
        std::erase(Enabled(), this);
}

std::vector<Renderer*>& Renderer::Enabled()
{
    static std::vector<Renderer*> renderers;
    return renderers;
}

Material* Renderer::FirstMaterial() const
{
    return materials.empty() ? nullptr : materials.front().Get();
}

bool Renderer::IsSeenBy(const Camera& camera) const
{
    return camera.SeesLayer(Object().layer);
}

void Renderer::OnEnable()
{
    if (!std::exchange(isListed, true))
        Enabled().push_back(this);
}

void Renderer::OnDisable()
{
    if (std::exchange(isListed, false))
        std::erase(Enabled(), this);
}

} // namespace Engine
