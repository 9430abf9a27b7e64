/*
 * Builds quads and grids, from code or from a template's description, and tracks which cached data
 * is out of date. Nothing watches the public lists: whoever edits them must call Changed or
 * VerticesChanged, which drop the bounds and mark what the driver has to fetch. LocalBounds then
 * computes the box again on demand.
 */
#include "graphics/meshes/Mesh.h"

#include "engine/scene/Codecs.h"

namespace Engine {
namespace {

struct MeshDescription
{
    glm::vec2 quad{1, 1};
    std::optional<glm::vec2> ground;
    glm::vec2 cells{1, 1};

    template <class F> static void Fields(F& f)
    {
        f("quad", &MeshDescription::quad);
        f("ground", &MeshDescription::ground);
        f("cells", &MeshDescription::cells);
    }
};

} // namespace

void Bounds::Include(const Bounds& other)
{
    min = glm::min(min, other.min);
    max = glm::max(max, other.max);
}

// The centre moves as a point, and each axis of the box adds its absolute reach. A unit square
// turned by 45 degrees reaches 0.5 * 0.707 + 0.5 * 0.707 = 0.707 to each side.
Bounds Bounds::Transformed(const glm::mat4& matrix) const
{
    const glm::vec3 center = matrix * glm::vec4(Center(), 1);
    const glm::vec3 half = Size() * 0.5f;
    glm::vec3 reach(0);
    for (int axis = 0; axis < 3; ++axis)
        reach += glm::abs(glm::vec3(matrix[axis])) * half[axis];
    return {center - reach, center + reach};
}

const std::shared_ptr<Mesh>& Mesh::Quad()
{
    static const auto quad = [] {
        auto mesh = std::make_shared<Mesh>();
        mesh->name = "quad";
        for (const glm::vec2 corner : {glm::vec2(0, 0), glm::vec2(0, 1), glm::vec2(1, 1), glm::vec2(1, 0)})
            mesh->vertices.push_back({.position = glm::vec3(corner - 0.5f, 0), .uv = corner});
        mesh->CloseQuad();
        return mesh;
    }();
    return quad;
}

std::shared_ptr<Mesh> Mesh::Ground(glm::vec2 size, glm::ivec2 cells)
{
    // At least one cell, or uv would divide by zero.
    cells = glm::clamp(cells, 1, 256);
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "ground";
    for (int row = 0; row <= cells.y; ++row) {
        for (int column = 0; column <= cells.x; ++column) {
            const glm::vec2 uv = glm::vec2(column, row) / glm::vec2(cells);
            const glm::vec2 place = (uv - 0.5f) * size;
            const auto here = static_cast<uint32_t>(mesh->vertices.size());
            const uint32_t above = here + cells.x + 1;
            mesh->vertices.push_back({.position = {place.x, 0, place.y}, .uv = uv, .normal = {0, 1, 0}});
            // The last row and column only close the cells before them. With cells (2, 1) a row
            // has 3 vertices, so the first cell is 0, 3, 4 and 0, 4, 1.
            if (row < cells.y && column < cells.x)
                mesh->indices.insert(mesh->indices.end(), {here, above, above + 1, here, above + 1, here + 1});
        }
    }
    return mesh;
}

std::shared_ptr<Mesh> Mesh::FromJson(const Json::Value& json, const Json::ReadOptions& options)
{
    MeshDescription description;
    Json::Read(json, description, options);
    if (description.ground)
        return Ground(*description.ground, description.cells);
    // A copy, since the shared quad must keep its size. It brings along any cached bounds, hence
    // the call of Changed below.
    auto mesh = std::make_shared<Mesh>(*Quad());
    for (Vertex& vertex : mesh->vertices)
        vertex.position *= glm::vec3(description.quad, 1);
    mesh->Changed();
    return mesh;
}

void Mesh::Clear()
{
    vertices.clear();
    indices.clear();
    subMeshes.clear();
    skin.clear();
    tangents.clear();
    Changed();
}

void Mesh::Changed()
{
    boundsAreKnown = false;
    isStored = false;
}

void Mesh::VerticesChanged(int first, int count)
{
    boundsAreKnown = false;
    // Ranges are merged into one that also covers the gap: (10, 5) and then (30, 2) give 10 to 32.
    // If nothing is pending, first is taken as it is.
    firstChanged = firstChanged < endOfChanged ? std::min(firstChanged, first) : first;
    endOfChanged = std::max(endOfChanged, first + count);
}

// Without submeshes the index is ignored; otherwise one out of range throws.
SubMesh Mesh::SubMeshAt(int index) const
{
    return subMeshes.empty() ? All() : subMeshes.at(index);
}

const Bounds& Mesh::LocalBounds() const
{
    if (!std::exchange(boundsAreKnown, true)) {
        // Starts at a vertex, because a box from the default would always take in the origin.
        bounds = vertices.empty() ? Bounds() : Bounds{vertices[0].position, vertices[0].position};
        for (const Vertex& vertex : vertices)
            bounds.Include({vertex.position, vertex.position});
    }
    return bounds;
}

} // namespace Engine
