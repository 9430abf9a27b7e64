/*
 * Tests the world boxes of mesh renderers against the camera's view and adds a draw for each
 * submesh of those it sees. Skinned meshes are posed on the CPU: MoveVertices sums the bones'
 * transforms of each vertex by weight, four floats at a time, and writes world-space positions and
 * normals. Collect keeps the result in `posed` from one call to the next, so indices and submeshes
 * are copied again only when the shown mesh or its vertex count changes.
 */
#include "graphics/cameras/MeshRenderer.h"

#include "engine/scene/ComponentClass.h"
#include "graphics/Quality.h"

#include <bit>
#include <cstring>

namespace Engine {
namespace {

const ComponentClasses<MeshRenderer, SkinnedMeshRenderer> meshRendererClasses;

// Four floats in one vector register, for speed: a battle moves tens of thousands of vertices in every frame.
using FourFloats = float __attribute__((vector_size(16)));

// Must keep the layout of a glm::mat4, four columns of four floats in this order, because bit_cast
// fills it from one.
struct BoneColumns
{
    FourFloats x, y, z, origin;

    // Leaves out the origin: positions add it afterwards, while normals are directions and must
    // not be shifted.
    FourFloats Turn(const glm::vec3& vector) const { return x * vector.x + y * vector.y + z * vector.z; }
};

} // namespace

const Mesh* MeshRenderer::ShownMesh() const
{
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
    // With 3 materials, submeshes 0 to 4 use 0, 1, 2, 2, 2; with none, the loop doesn't run.
    const int last = static_cast<int>(materials.size()) - 1;
    for (int index = 0; last >= 0 && index < shown.SubMeshCount(); ++index) {
        const Material* material = materials[std::min(index, last)].Get();
        list.Add({.mesh = &shown, .range = shown.SubMeshAt(index), .material = material, .toWorld = toWorld});
    }
}

glm::mat4 SkinnedMeshRenderer::BoneMatrix(const Mesh& shown, size_t index) const
{
    // A bind pose takes vertices from the mesh's space to the bone's, and the bone's matrix takes
    // them on to the world. If either is missing, the renderer's own matrix is used.
    const SceneObject* bone = index < bones.size() ? bones[index].Get() : nullptr;
    return bone && index < shown.bindPoses.size() ? Product(bone->WorldMatrix(), shown.bindPoses[index])
                                                  : Object().WorldMatrix();
}

// The vertices are moved here and not in a shader, since a fighter is drawn in up to three passes.
void SkinnedMeshRenderer::MoveVertices(const Mesh& shown, Mesh& into) const
{
    std::array<BoneColumns, 256> matrices;
    // At least one matrix is made, so a mesh without bind poses still gets the fallback of
    // BoneMatrix.
    const size_t count = std::clamp<size_t>(shown.bindPoses.size(), 1, matrices.size());
    for (size_t bone = 0; bone < count; ++bone)
        matrices[bone] = std::bit_cast<BoneColumns>(BoneMatrix(shown, bone));

    // Lives outside the loop so that `skin` can refer to it, without a copy, for vertices that
    // have no weights of their own.
    const SkinWeights firstBoneOnly;
    for (size_t index = 0; index < shown.vertices.size(); ++index) {
        const SkinWeights& skin = index < shown.skin.size() ? shown.skin[index] : firstBoneOnly;
        const uint8_t boneNumbers[] = {skin.bones.x, skin.bones.y, skin.bones.z, skin.bones.w};
        const uint8_t weights[] = {skin.weights.x, skin.weights.y, skin.weights.z, skin.weights.w};
        const Vertex& from = shown.vertices[index];
        FourFloats position{}, normal{};
        // The first zero weight ends the sum, so used slots must come first: of 200, 0, 55, 0 only
        // the 200 would count.
        for (int slot = 0; slot < 4 && weights[slot] > 0; ++slot) {
            // Matrices from `count` on are never filled, so a bone number that high uses the first
            // one.
            const BoneColumns& bone = matrices[boneNumbers[slot] < count ? boneNumbers[slot] : 0];
            const float weight = weights[slot] * (1.f / 255);
            position += (bone.Turn(from.position) + bone.origin) * weight;
            normal += bone.Turn(from.normal) * weight;
        }
        Vertex& to = into.vertices[index];
        // Copies three of the four floats; the fourth would overwrite what follows the position.
        std::memcpy(&to.position.x, &position, sizeof to.position);
        std::memcpy(&to.normal.x, &normal, sizeof to.normal);
    }
    into.VerticesChanged(0, static_cast<int>(into.vertices.size()));
}

void SkinnedMeshRenderer::Pose(Mesh& into) const
{
    into.Clear();
    if (const Mesh* shown = ShownMesh()) {
        into.vertices = shown->vertices;
        into.indices = shown->indices;
        into.subMeshes = shown->subMeshes;
        MoveVertices(*shown, into);
    }
}

Bounds SkinnedMeshRenderer::WorldBounds() const
{
    Mesh now;
    // Poses into a mesh of its own and leaves `posed` alone, at the cost of moving all vertices.
    // They end up in world space, so the local bounds are the world bounds.
    Pose(now);
    return now.LocalBounds();
}

void SkinnedMeshRenderer::Collect(DrawList& list)
{
    const Mesh* shown = ShownMesh();
    if (!shown)
        return;

    // For each bone, takes the box that the mesh would have if all of it followed that bone. Together, these boxes
    // contain the posed mesh.
    Bounds reach = shown->LocalBounds().Transformed(BoneMatrix(*shown, 0));
    // Stops at the first box that brings the mesh into view, as the rest can't change the answer.
    for (size_t bone = 1; bone < shown->bindPoses.size() && !list.Sees(reach); ++bone)
        reach.Include(shown->LocalBounds().Transformed(BoneMatrix(*shown, bone)));
    if (!list.Sees(reach))
        return;

    // Without a driver the draws are only counted, for which the unposed mesh has the same
    // submeshes.
    if (!list.IsDrawn())
        return AddSubMeshes(list, *shown, glm::mat4(1));
    if (std::exchange(posedFrom, shown) == shown && posed.vertices.size() == shown->vertices.size())
        MoveVertices(*shown, posed);
    else
        Pose(posed);
    AddSubMeshes(list, posed, glm::mat4(1));
}

} // namespace Engine
