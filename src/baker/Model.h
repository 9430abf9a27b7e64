#pragma once
// A baked model at one level of detail. A plain value in glTF's space: right-handed, y up, the face towards +z, one
// unit for each tile. Triangles run counter-clockwise, seen from outside.

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include <optional>
#include <string>
#include <vector>

namespace Baker {

enum class Level
{
    PORTRAIT, // for close-ups
    BATTLE,
    LOW,
};

struct Vertex
{
    glm::vec3 position{0};
    glm::vec3 normal{0, 1, 0};
    glm::vec3 colour{1}; // sRGB; where `team` is 1, the game multiplies it by the team's colour
    float openness = 1;  // 1 in the open, 0 deep in a crease
    float team = 0;
    float glow = 0;
    float gloss = 0;
    float outline = 1;
    glm::ivec2 bones{0};
    float weight = 1; // the influence of the first bone; the second one has the rest
};

struct Mesh
{
    std::vector<Vertex> vertices;
    std::vector<unsigned> indices;

    size_t Triangles() const { return indices.size() / 3; }
    // Adds another mesh, transformed by `frame`, which may mirror and scale, but by the same factor on each axis.
    void Append(const Mesh& other, const glm::mat4& frame = glm::mat4(1));
};

// A node of the skeleton, or an empty one to which the game attaches things. In the rest pose no bone is rotated.
struct Bone
{
    std::string name;
    int parent = -1;       // the index of the parent, which always comes before its children; -1 for none
    glm::vec3 position{0}; // the position in the model's space
    bool hidden = false;
};

// A bone's transform relative to its parent.
struct BonePose
{
    glm::vec3 position{0};
    glm::quat rotation{1, 0, 0, 0};
    glm::vec3 scale{1};

    bool operator==(const BonePose&) const = default;
};

using Pose = std::vector<BonePose>; // one entry for each bone

struct Clip
{
    std::string name;
    float seconds = 0;
    bool loop = false;
    std::optional<float> hitSeconds;
    std::vector<Pose> frames; // evenly spaced in time; the first is the start, the last the very end
};

struct Model
{
    Mesh mesh;
    std::vector<Bone> bones; // empty for scenery, which doesn't move
    std::vector<Clip> clips;
};

} // namespace Baker
