#pragma once
// A baked model at one level of detail. A plain value in glTF's space: right-handed, y up, the face towards +z, one
// unit a tile. Triangles run counter-clockwise, seen from outside.

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include <optional>
#include <string>
#include <vector>

namespace Baker {

enum class Level
{
    PORTRAIT, // as fine as it takes to look round from up close
    BATTLE,
    LOW,
};

struct Vertex
{
    glm::vec3 position{0};
    glm::vec3 normal{0, 1, 0};
    glm::vec3 colour{1}; // as displayed; under the team mask a shade of the team's colour
    float openness = 1;  // 0 deep in a crease
    float team = 0;
    float glow = 0;
    float gloss = 0;
    float outline = 1;
    glm::ivec2 bones{0};
    float weight = 1; // of the first bone; the second has the rest
};

struct Mesh
{
    std::vector<Vertex> vertices;
    std::vector<unsigned> indices;

    size_t Triangles() const { return indices.size() / 3; }
    // Adds another mesh, moved by a frame that scales evenly and may mirror.
    void Append(const Mesh& other, const glm::mat4& frame = glm::mat4(1));
};

// A node of the skeleton, or an empty one that the game hangs things on. At rest none is turned.
struct Bone
{
    std::string name;
    int parent = -1;       // always before its children
    glm::vec3 position{0}; // in the model's space
    bool hidden = false;
};

// Relative to the parent.
struct BonePose
{
    glm::vec3 position{0};
    glm::quat rotation{1, 0, 0, 0};
    glm::vec3 scale{1};

    bool operator==(const BonePose&) const = default;
};

using Pose = std::vector<BonePose>; // by bone

struct Clip
{
    std::string name; // as the game knows it
    float seconds = 0;
    bool loop = false;
    std::optional<float> hitSeconds;
    std::vector<Pose> frames; // evenly spaced, from the start to the very end
};

struct Model
{
    Mesh mesh;
    std::vector<Bone> bones; // none for scenery
    std::vector<Clip> clips;
};

} // namespace Baker
