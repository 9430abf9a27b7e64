/*
 * Keeps one mesh of quads, two triangles each, and adds ranges of it to a draw list.
 */
#include "particles/QuadRenderer.h"

namespace Engine {

Vertex* QuadRenderer::ResizeQuads(size_t count)
{
    mesh.vertices.resize(count * 4);
    // Existing indices stay valid, so only those of new quads are added: 12 indices are two quads,
    // and the third begins at vertex 8.
    for (auto first = static_cast<uint32_t>(mesh.indices.size() / 6 * 4); first < count * 4; first += 4)
        mesh.indices.insert(mesh.indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    mesh.indices.resize(count * 6);
    return mesh.vertices.data();
}

void QuadRenderer::AddQuads(DrawList& list, size_t first, size_t count, const Sprite* sprite, const glm::vec3& center)
{
    static const auto& plain = Material::Shared("Tzor/Particles/Alpha Blended");
    // The renderer's first material, if set, replaces the shared one.
    const Material* own = FirstMaterial();
    list.Add({.mesh = &mesh,
              .range = {static_cast<int>(first * 6), static_cast<int>(count * 6)},
              .material = own ? own : plain.get(),
              .texture = sprite ? sprite->texture.get() : nullptr,
              .center = center,
              .joinable = true});
}

} // namespace Engine
