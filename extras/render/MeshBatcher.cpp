/*
 * Merges the still meshes below a group object into new children, each with a single lightmap
 * index and one submesh per material. Batch runs one pass per index it finds: Append moves the
 * source vertices into the group's space, and MakeMeshChild turns what was gathered into an
 * object. During the passes the sources are only noted in renderersToRemove. They are destroyed
 * after the last pass, because each pass walks the same hierarchy again.
 */
#include "extras/render/MeshBatcher.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "extras/render/LightmapSerializer.h"

#include <glm/matrix.hpp>

#include <set>

using namespace Engine;

namespace {

const ComponentClasses<MeshBatcher2> batcherClasses;

constexpr int NO_LIGHTMAP = -1;
constexpr int LAST_LIGHTMAP = 255; // like NO_LIGHTMAP, it makes a mesh lose its lightmap coordinates

// A skinned mesh moves, and so is never merged.
std::vector<MeshRenderer*> StillRenderersBelow(const SceneObject& object)
{
    std::vector<MeshRenderer*> renderers = object.GetAllBelow<MeshRenderer>();
    std::erase_if(renderers, [](MeshRenderer* renderer) { return dynamic_cast<SkinnedMeshRenderer*>(renderer); });
    return renderers;
}

size_t CountUniqueMaterials(const std::vector<MeshRenderer*>& renderers)
{
    std::set<const Material*> materials;
    for (const MeshRenderer* renderer : renderers)
        for (const AssetRef<Material>& material : renderer->materials)
            materials.insert(material.Get());
    // An empty material slot yields null, which must not count as a material.
    materials.erase(nullptr);
    return materials.size();
}

} // namespace

// What one future child has gathered so far. `scales` grows with the vertices, so its size doubles
// as the vertex count, and `materials` and `strips` run in parallel.
struct MeshBatcher2::Merged
{
    std::shared_ptr<Mesh> mesh = std::make_shared<Mesh>();
    std::vector<glm::vec3> scales; // for each vertex, that of its source object
    std::vector<AssetRef<Material>> materials;
    std::vector<std::vector<uint32_t>> strips; // of each material

    // Materials are compared by pointer, so sources that share one end up in the same strip. The
    // reference holds only until the next call, since a new material can move the strips in
    // memory.
    std::vector<uint32_t>& StripOf(const AssetRef<Material>& material)
    {
        const size_t index = std::ranges::find(materials, material.Get(), &AssetRef<Material>::Get) - materials.begin();
        if (index == materials.size()) {
            materials.push_back(material);
            strips.emplace_back();
        }
        return strips[index];
    }
};

void MeshBatcher2::FindAndMerge(SceneObject& object)
{
    for (int index = 0; index < object.ChildCount(); ++index) {
        SceneObject& child = object.Child(index);
        if (child.name.find("MergeGroup") != std::string::npos)
            child.GetOrAdd<MeshBatcher2>().Batch();
        // Goes on below a group that was just batched, so groups nested in it are visited too.
        // Batching keeps the group's own object, so the index stays valid here.
        FindAndMerge(child);
    }
}

void MeshBatcher2::Batch()
{
    renderersToRemove.clear();
    LogInfo("BATCHING: {}", Object().name);
    for (const int index : GetLightmapIndicies())
        if (index >= NO_LIGHTMAP && index <= LAST_LIGHTMAP)
            BatchLightmapIndex(index);

    // The group's own object stays, since it holds the merged meshes. It only loses its old renderer.
    for (const Handle<MeshRenderer>& handle : renderersToRemove)
        if (MeshRenderer* renderer = handle.Get())
            &renderer->Object() == &Object() ? renderer->Destroy() : renderer->Object().Destroy();
}

// Indices 3, -1, 3 give {3, -1}. Each may occur only once, or Batch would run a second pass over
// sources that are already merged.
std::vector<int> MeshBatcher2::GetLightmapIndicies() const
{
    std::vector<int> indices;
    for (const MeshRenderer* renderer : StillRenderersBelow(Object()))
        if (std::ranges::count(indices, renderer->lightmapIndex) == 0)
            indices.push_back(renderer->lightmapIndex);
    return indices;
}

void MeshBatcher2::BatchLightmapIndex(int index)
{
    // Children made by earlier passes can turn up here as well. They carry the index of their own
    // pass, so the check in the loop skips them.
    const std::vector<MeshRenderer*> renderers = StillRenderersBelow(Object());
    LogInfo("UNIQUE MATERIAL = {}", CountUniqueMaterials(renderers));

    Merged merged;
    for (MeshRenderer* renderer : renderers) {
        if (!renderer->IsEnabled() || renderer->lightmapIndex != index)
            continue;
        const Mesh* mesh = renderer->mesh.Get();
        if (!mesh)
            break;
        // With 40000 vertices gathered, a source of 30000 would make 70000, so the 40000 become a
        // child first and the source starts a new one. A source that is too big by itself still
        // goes through, because nothing has been gathered before it.
        if (!merged.scales.empty() && merged.scales.size() + mesh->vertices.size() > MOST_VERTICES) {
            LogInfo("VERT COUNT EXCEEDED..");
            MakeMeshChild(std::exchange(merged, {}), index);
        }
        Append(*renderer, merged);
        renderersToRemove.emplace_back(renderer);
    }
    if (!merged.scales.empty())
        MakeMeshChild(std::move(merged), index);
}

void MeshBatcher2::Append(const MeshRenderer& source, Merged& merged) const
{
    const Mesh& mesh = *source.mesh.Get();
    LogInfo("COL COUNT = {} Vert Count = {}", mesh.hasColors ? mesh.vertices.size() : 0, mesh.vertices.size());

    const glm::mat4 toGroup = Object().WorldToLocalMatrix() * source.Object().WorldMatrix();
    // This is the inverse transpose of `toGroup`, which keeps normals perpendicular to their
    // surface under uneven scale. If a source is stretched by 2 in x, the normal direction (1, 1,
    // 0) becomes (0.5, 1, 0) before it is normalized.
    const glm::mat3 turn = glm::transpose(source.Object().WorldToLocalMatrix() * Object().WorldMatrix());
    const glm::vec4 place = source.lightmapScaleOffset;
    // Taken before the vertices are added: the source's indices count from 0 and must be shifted
    // by what is already there.
    const auto base = static_cast<uint32_t>(merged.scales.size());
    for (Vertex vertex : mesh.vertices) {
        vertex.position = toGroup * glm::vec4(vertex.position, 1);
        vertex.normal = Normalized(turn * vertex.normal);
        // Bakes the source's place in the lightmap into the coordinates. With scale 0.5 and offset
        // 0.25, a coordinate of 1 becomes 0.75. The merged renderer therefore needs no offset of
        // its own.
        vertex.uv2 = vertex.uv2 * glm::vec2(place) + glm::vec2(place.z, place.w);
        if (!mesh.hasColors)
            vertex.color = {0, 0, 0, 255};
        merged.mesh->vertices.push_back(vertex);
        merged.scales.push_back(source.Object().Scale());
    }
    const bool hasUv2 = mesh.hasUv2 && source.lightmapIndex != NO_LIGHTMAP && source.lightmapIndex != LAST_LIGHTMAP;
    // The first source decides, and a later one can only take the flag away: one source without
    // lightmap coordinates is enough to drop them for the whole mesh.
    merged.mesh->hasUv2 = hasUv2 && (base == 0 || merged.mesh->hasUv2);

    // A source that is mirrored relative to the group would show its back faces. Its corners are
    // then read as 0, 2, 1 instead of 0, 1, 2.
    const int flip = MeshIsFlipped(source.Object()) != MeshIsFlipped(Object()) ? 1 : 0;
    const int lastMaterial = static_cast<int>(source.materials.size()) - 1;
    for (int part = 0; lastMaterial >= 0 && part < mesh.SubMeshCount(); ++part) {
        // Submeshes beyond the last material use that last one: with three submeshes and two
        // materials, the slots are 0, 1, 1.
        std::vector<uint32_t>& strip = merged.StripOf(source.materials[std::min(part, lastMaterial)]);
        const SubMesh range = mesh.SubMeshAt(part);
        for (int first = range.firstIndex; first + 2 < range.firstIndex + range.indexCount; first += 3)
            for (const int corner : {0, 1 + flip, 2 - flip})
                strip.push_back(base + mesh.indices[first + corner]);
    }
}

void MeshBatcher2::MakeMeshChild(Merged merged, int lightmapIndex)
{
    Mesh& mesh = *merged.mesh;
    mesh.name = fmt::format("MeshLightmapIndex_{}_{}", lightmapIndex, mesh.vertices.size());
    for (const std::vector<uint32_t>& strip : merged.strips) {
        // The range must be noted before the strip is added, as it starts at the present end.
        // Strips of 6 and 9 indices give {0, 6} and {6, 9}, in the order of the materials.
        mesh.subMeshes.push_back({static_cast<int>(mesh.indices.size()), static_cast<int>(strip.size())});
        mesh.indices.insert(mesh.indices.end(), strip.begin(), strip.end());
    }
    CalculateMeshTangents(mesh, merged.scales);
    LogInfo("Vert count = {}", mesh.vertices.size());
    LogInfo("Color count = {}", mesh.vertices.size());
    LogInfo("submesh count = {}", mesh.subMeshes.size());

    SceneObject& child = World::Instance().Create(mesh.name, &Object());
    child.layer = Object().layer;
    auto& renderer = child.Add<MeshRenderer>();
    renderer.mesh = merged.mesh;
    renderer.materials = std::move(merged.materials);
    renderer.lightmapIndex = lightmapIndex;
    renderer.castsShadows = renderer.receivesShadows = false;
    if (lightmapIndex != NO_LIGHTMAP) {
        auto& serializer = child.Add<LightmapSerializer>();
        serializer.lightmapIndex = lightmapIndex;
        // Full scale and no offset, because Append has already applied each source's own.
        serializer.lightmapOffset = {1, 1, 0, 0};
    }
}

// A negative determinant means an odd number of mirrored axes: scale (-1, 1, 1) counts as flipped,
// (-1, -1, 1) does not.
bool MeshBatcher2::MeshIsFlipped(const SceneObject& object)
{
    return glm::determinant(glm::mat3(object.WorldMatrix())) < 0;
}

// Sums the u and v directions of the triangles at each vertex, then derives one tangent from them.
// Indices and normals must be complete, and `vertexScales` needs an entry for each vertex.
void MeshBatcher2::CalculateMeshTangents(Mesh& mesh, const std::vector<glm::vec3>& vertexScales)
{
    std::vector<glm::vec3> alongU(mesh.vertices.size(), glm::vec3(0)), alongV = alongU;
    for (size_t first = 0; first + 2 < mesh.indices.size(); first += 3) {
        const auto corners = std::span(mesh.indices).subspan(first, 3);
        const Vertex &a = mesh.vertices[corners[0]], &b = mesh.vertices[corners[1]], &c = mesh.vertices[corners[2]];
        const glm::vec3 edge1 = b.position - a.position, edge2 = c.position - a.position;
        const glm::vec2 step1 = b.uv - a.uv, step2 = c.uv - a.uv;
        const float area = step1.x * step2.y - step2.x * step1.y;
        // A triangle without area in texture space has no direction to give, so it adds nothing
        // rather than dividing by zero. For steps (0.5, 0) and (0, 0.5) the area is 0.25 and the
        // factor 4, which makes the u direction twice edge1.
        const float factor = area == 0 ? 0 : 1 / area;
        for (const uint32_t corner : corners) {
            alongU[corner] += (edge1 * step2.y - edge2 * step1.y) * factor;
            alongV[corner] += (edge2 * step1.x - edge1 * step2.x) * factor;
        }
    }

    mesh.tangents.clear();
    for (size_t index = 0; index < mesh.vertices.size(); ++index) {
        const glm::vec3 normal = Normalized(mesh.vertices[index].normal);
        // Removes the part that runs along the normal, so that the tangent lies in the surface.
        const glm::vec3 tangent = Normalized(alongU[index] - normal * glm::dot(normal, alongU[index]));
        const bool mirrored = glm::dot(glm::cross(normal, tangent), alongV[index]) < 0;
        mesh.tangents.emplace_back(tangent * vertexScales.at(index), mirrored ? -1 : 1);
    }
}
