#pragma once
// Triangles. Fill the lists and call Changed(); the mesh goes to the driver when it is next drawn. A mesh that changes
// every frame is cleared and filled again, which allocates nothing once its lists have grown.
//
// The front of a triangle (a, b, c) is where cross(b - a, c - a) points; from there its corners are seen clockwise.
// Shaders for flat things draw both sides.

#include "engine/Asset.h"
#include "graphics/driver/DriverObject.h"
#include "graphics/images/Picture.h"
#include "json/Json.h"

#include <glm/mat4x4.hpp>

#include <cstdint>
#include <string>
#include <vector>

namespace Engine {

struct Vertex
{
    glm::vec3 position{0, 0, 0};
    glm::vec2 uv{0, 0};
    Pixel color{255, 255, 255, 255}; // on lit models, alpha is how open the vertex is to the light
    glm::vec3 normal{0, 0, -1};
    glm::vec2 uv2{0, 0};         // in the lightmap
    Pixel surface{0, 0, 0, 255}; // of lit models: team colour, glow, gloss, outline width
};

struct SkinWeights
{
    glm::u8vec4 bones{0, 0, 0, 0};
    glm::u8vec4 weights{255, 0, 0, 0}; // the largest first; 255 in sum
};

// A run of indices that is drawn with one material.
struct SubMesh
{
    int firstIndex = 0;
    int indexCount = 0;

    bool operator==(const SubMesh&) const = default;
};

// A box along the axes.
struct Bounds
{
    glm::vec3 min{0, 0, 0};
    glm::vec3 max{0, 0, 0};

    glm::vec3 Center() const { return (min + max) * 0.5f; }
    glm::vec3 Size() const { return max - min; }
    void Include(const Bounds& other);
    Bounds Transformed(const glm::mat4& matrix) const; // the box around the moved box
};

class Mesh : public Asset
{
public:
    static constexpr std::string_view KIND = "mesh";

    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<SubMesh> subMeshes; // if empty, all indices are one submesh

    // Each of these is empty, or has one entry for each vertex.
    std::vector<SkinWeights> skin;
    std::vector<glm::vec4> tangents;

    std::vector<glm::mat4> bindPoses; // for each bone, from the mesh's space into the bone's
    bool hasColors = true;            // false if all vertices have the default colour
    bool hasUv2 = false;

    // A square, one unit wide and high, around the origin and facing -z.
    static const std::shared_ptr<Mesh>& Quad();

    // A level grid around the origin, facing up, with texture coordinates from 0 to 1.
    static std::shared_ptr<Mesh> Ground(glm::vec2 size, glm::ivec2 cells);

    // Reads a mesh that a template describes in place: {quad: [2, 1]} or {ground: [32, 18], cells: [32, 18]}.
    static std::shared_ptr<Mesh> FromJson(const Json::Value& json, const Json::ReadOptions& options);

    void Clear();
    void Changed();
    // To be called in place of Changed if only these vertices have changed. Only they are sent again.
    void VerticesChanged(int first, int count);

    // Adds two triangles for the last four vertices, which go around the quad.
    void CloseQuad()
    {
        const auto first = static_cast<uint32_t>(vertices.size() - 4);
        indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }

    int SubMeshCount() const { return subMeshes.empty() ? 1 : static_cast<int>(subMeshes.size()); }
    SubMesh SubMeshAt(int index) const;
    SubMesh All() const { return {0, static_cast<int>(indices.size())}; }

    const Bounds& LocalBounds() const; // computed at the first call after a change

private:
    friend class Driver;

    mutable Bounds bounds;
    mutable bool boundsAreKnown = false;
    mutable bool isStored = false;
    mutable int firstChanged = 0;
    mutable int endOfChanged = 0;
    mutable DriverObject layout{DriverObject::VERTEX_ARRAY};
    mutable DriverObject vertexBuffer{DriverObject::BUFFER};
    mutable DriverObject indexBuffer{DriverObject::BUFFER};
};

} // namespace Engine
