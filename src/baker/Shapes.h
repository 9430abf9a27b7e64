#pragma once
// The solids that models are made of, as distance functions: negative inside, and never much more than the true
// distance outside. Plain values.

#include "baker/Script.h"

#include <glm/glm.hpp>

#include <span>

namespace Baker {

struct Bounds
{
    glm::vec3 low{1e9f};
    glm::vec3 high{-1e9f};

    void Add(glm::vec3 point, float radius = 0)
    {
        low = glm::min(low, point - radius);
        high = glm::max(high, point + radius);
    }
    glm::vec3 Centre() const { return (low + high) * .5f; }
    float Distance(glm::vec3 point) const { return glm::distance(point, glm::clamp(point, low, high)); }
};

struct Shape
{
    enum class Role
    {
        ADD,
        CUT,  // carved out of what came before
        KEEP, // what came before is trimmed to it
    };

    float (*distance)(const Shape&, glm::vec3 local) = nullptr;
    glm::vec3 centre{0};
    glm::mat3 toLocal{1};
    glm::vec4 size{0};              // its meaning is the distance function's
    std::vector<glm::vec2> outline; // of plates
    float reach = 0;                // radius around the centre that holds all of it
    float thickness = 0;            // half of its thinnest extent, which sets how finely it is meshed
    glm::vec3 root{0};              // where a bone that begins with this shape turns
    Role role = Role::ADD;
    bool linked = false; // continues the shape before it, as the links of a curve do
    size_t chain = 0;    // the index in its solid of the first of these links

    float Distance(glm::vec3 point) const { return distance(*this, toLocal * (point - centre)); }
};

// Shapes that melt into each other, with a relief on top.
struct Solid
{
    std::vector<Shape> shapes;
    float blend = .004f; // how far apart two shapes begin to melt together
    float lumps = 0;     // height of irregular bumps
    float ribs = 0;      // number of grooves around the y axis
    float ribDepth = .03f;
    float ribTwist = 0; // radians a unit of height

    float Distance(glm::vec3 point) const;
    // The same from some of the shapes, which must be in their order.
    float Distance(glm::vec3 point, std::span<const Shape* const> some) const;
    // Those of the shapes that can form the surface within `radius` of the point.
    std::vector<const Shape*> Near(glm::vec3 point, float radius, std::span<const Shape* const> among) const;
    // A wider `step` smooths over details that are smaller than it.
    glm::vec3 Normal(glm::vec3 point, float step) const;
    Bounds Extent() const;
    float Thickness() const;
};

// Adds the shapes of a statement such as "both cut ball 0 1 0 .5". Fails for an unknown shape or wrong numbers.
void AddShapes(Solid& solid, Statement statement);

// Degrees about x, then z, then y.
glm::mat3 Rotation(glm::vec3 degrees);

// Rounds the corners of a line twice over. An open line keeps its ends.
std::vector<glm::vec4> Smoothed(std::vector<glm::vec4> points, bool closed = false);

} // namespace Baker
