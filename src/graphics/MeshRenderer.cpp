/*
 * Adds one draw for each submesh to a camera's draw list, unless the camera can't see the mesh's
 * world box. Skinned meshes are first moved on the CPU: the bones' matrices are blended by weight
 * for each vertex, and the result goes into `posed`, already in world space, so its draws carry an
 * identity matrix. Both renderers choose their mesh through ShownMesh, so a change of quality
 * level takes effect at the next Collect.
 */
#include "graphics/MeshRenderer.h"

#include "engine/ComponentClass.h"
#include "graphics/Quality.h"

namespace Engine {

static const ComponentClasses<MeshRenderer, SkinnedMeshRenderer> meshRendererClasses;

const Mesh* MeshRenderer::ShownMesh() const
{
    // A renderer without a low-detail mesh shows its full mesh at every level.
    const Mesh* coarse = Quality::lowDetailMeshes ? lowDetailMesh.Get() : nullptr;
    return coarse ? coarse : mesh.Get();
}

Bounds MeshRenderer::WorldBounds() const
{
    const Mesh* shown = ShownMesh();
    return (shown ? shown->LocalBounds() : Bounds()).Transformed(Object().WorldMatrix());
}

void MeshRenderer::Collect(DrawList& list)
{
    const Mesh* shown = ShownMesh();
    if (shown && list.Sees(MeshRenderer::WorldBounds()))
        AddSubMeshes(list, *shown, Object().WorldMatrix());
}

void MeshRenderer::AddSubMeshes(DrawList& list, const Mesh& shown, const glm::mat4& toWorld) const
{
    // The last material serves all submeshes beyond it: with 2 materials, submeshes 0 to 3 use 0,
    // 1, 1, 1. Without materials, `last` is -1 and nothing is added.
    const int last = static_cast<int>(materials.size()) - 1;
    for (int index = 0; last >= 0 && index < shown.SubMeshCount(); ++index) {
        const Material* material = materials[std::min(index, last)].Get();
        list.Add({.mesh = &shown, .range = shown.SubMeshAt(index), .material = material, .toWorld = toWorld});
    }
}

glm::mat4 SkinnedMeshRenderer::BoneMatrix(const Mesh& shown, std::size_t index) const
{
    // If the bone or its bind pose is missing, the vertices follow the renderer's own matrix, as
    // an unskinned mesh would.
    const SceneObject* bone = index < bones.size() ? bones[index].Get() : nullptr;
    return bone && index < shown.bindPoses.size() ? bone->WorldMatrix() * shown.bindPoses[index]
                                                  : Object().WorldMatrix();
}

// Done here and not in a shader, since a fighter is drawn in up to three passes.
void SkinnedMeshRenderer::MoveVertices(const Mesh& shown, Mesh& into) const
{
    std::array<glm::mat4, 256> matrices;
    const std::size_t count = std::clamp<std::size_t>(shown.bindPoses.size(), 1, matrices.size());
    for (std::size_t bone = 0; bone < count; ++bone)
        matrices[bone] = BoneMatrix(shown, bone);
    // Only the first `count` matrices are filled, so higher bone numbers use the last of those.
    const auto matrixOf = [&](std::size_t bone) -> const glm::mat4& { return matrices[std::min(bone, count - 1)]; };

    glm::mat4 blended;
    for (std::size_t index = 0; index < shown.vertices.size(); ++index) {
        const SkinWeights skin = index < shown.skin.size() ? shown.skin[index] : SkinWeights();
        const glm::mat4* matrix = &matrixOf(skin.bones[0]);
        // A vertex with one bone uses that matrix unscaled. The loop stops at the first zero
        // weight, so used slots must come first.
        if (skin.weights[1] > 0) {
            blended = *matrix * (skin.weights[0] / 255.f);
            for (int slot = 1; slot < 4 && skin.weights[slot] > 0; ++slot)
                blended += matrixOf(skin.bones[slot]) * (skin.weights[slot] / 255.f);
            matrix = &blended;
        }
        const Vertex& from = shown.vertices[index];
        into.vertices[index].position = *matrix * glm::vec4(from.position, 1);
        into.vertices[index].normal = *matrix * glm::vec4(from.normal, 0);
    }
    into.VerticesChanged(0, static_cast<int>(into.vertices.size()));
}

void SkinnedMeshRenderer::Pose(Mesh& into) const
{
    into.Clear();
    if (const Mesh* shown = ShownMesh()) {
        // MoveVertices writes by index and sets only positions and normals, so the copy supplies
        // the size and everything else.
        into.vertices = shown->vertices;
        into.indices = shown->indices;
        into.subMeshes = shown->subMeshes;
        MoveVertices(*shown, into);
    }
}

Bounds SkinnedMeshRenderer::WorldBounds() const
{
    Mesh now;
    Pose(now);
    return now.LocalBounds();
}

void SkinnedMeshRenderer::Collect(DrawList& list)
{
    const Mesh* shown = ShownMesh();
    if (!shown)
        return;

    // Wherever a bone carries its vertices, they stay within the box that it would carry the whole mesh to.
    Bounds reach = shown->LocalBounds().Transformed(BoneMatrix(*shown, 0));
    for (std::size_t bone = 1; bone < shown->bindPoses.size() && !list.Sees(reach); ++bone)
        reach.Include(shown->LocalBounds().Transformed(BoneMatrix(*shown, bone)));
    if (!list.Sees(reach))
        return;

    if (!list.IsDrawn())
        return AddSubMeshes(list, *shown, glm::mat4(1));
    // While the shown mesh stays the same, its indices and submeshes in `posed` still fit, and
    // only the vertices have to move.
    if (std::exchange(posedFrom, shown) == shown && posed.vertices.size() == shown->vertices.size())
        MoveVertices(*shown, posed);
    else
        Pose(posed);
    AddSubMeshes(list, posed, glm::mat4(1));
}

} // namespace Engine
