/*
 * Bakes several meshes below a tower into one: renderers are picked by name, their shown meshes
 * are converted into the space of the last base found, and the result becomes that base's mesh.
 */
#include "extras/arena/TowerMeshes.h"

#include "graphics/cameras/MeshRenderer.h"

namespace Krel {

namespace {

void AppendMesh(Engine::Mesh& whole, const Engine::Mesh& part, const glm::mat4& placement)
{
    // The inverse transpose keeps normals perpendicular to their surfaces under uneven scaling.
    const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(placement)));
    // The indices go first, while the number of vertices is still this part's offset: after 100
    // vertices, index 3 becomes 103.
    for (const uint32_t index : part.indices)
        whole.indices.push_back(index + static_cast<uint32_t>(whole.vertices.size()));
    for (Engine::Vertex vertex : part.vertices) {
        vertex.position = placement * glm::vec4(vertex.position, 1);
        vertex.normal = glm::normalize(turn * vertex.normal);
        whole.vertices.push_back(vertex);
    }
}

} // namespace

void MergeTowers(Engine::SceneObject& tower)
{
    const bool isKing = tower.name.find("_king") != std::string::npos;
    std::vector<Engine::MeshRenderer*> parts;
    Engine::MeshRenderer* base = nullptr;
    for (auto* renderer : tower.GetAllBelow<Engine::MeshRenderer>()) {
        const std::string& name = renderer->Object().name;
        const bool isBase = name.find(isKing ? "_base" : "towerbase_pirate") != std::string::npos;
        const bool isPlatform = name.find(isKing ? "_platform" : "towerbase_platform") != std::string::npos;
        if (!renderer->ShownMesh() || (!isBase && !isPlatform))
            continue;
        parts.push_back(renderer);
        if (isBase)
            base = renderer;
    }
    if (!base)
        return;

    const auto merged = std::make_shared<Engine::Mesh>();
    const glm::mat4 worldToBase = base->Object().WorldToLocalMatrix();
    for (Engine::MeshRenderer* part : parts) {
        AppendMesh(*merged, *part->ShownMesh(), worldToBase * part->Object().WorldMatrix());
        part->SetEnabled(part == base);
    }
    merged->Changed();
    // Replaced only after the loop, because the base's old mesh is one of the sources.
    base->mesh = merged;
    // Cleared because it was made before the merge and lacks the other parts.
    base->lowDetailMesh = {};
}

} // namespace Krel
