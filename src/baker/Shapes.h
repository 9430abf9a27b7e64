#pragma once
// The solids that models are made of, as distance functions: negative inside, and never much more than the true
// distance outside.

#include "baker/Statements.h"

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
        CUT,  // cuts its volume out of the shapes before it
        KEEP, // keeps only what the shapes before it have inside its volume
    };

    float (*distance)(const Shape&, glm::vec3 local) = nullptr;
    glm::vec3 centre{0};
    glm::mat3 toLocal{1};
    glm::vec4 size{0};              // its meaning depends on the distance function
    std::vector<glm::vec2> outline; // only for plates
    float reach = 0;                // radius of a ball around the centre that contains the whole shape
    float thickness = 0;            // half of its thinnest extent; decides how fine the mesh must be
    glm::vec3 root{0};              // if a bone begins with this shape, the point around which it turns
    Role role = Role::ADD;
    bool linked = false; // whether it continues the shape before it, like the links of a curve
    size_t chain = 0;    // the index in its solid of the first link of that curve

    float Distance(glm::vec3 point) const { return distance(*this, toLocal * (point - centre)); }
};

// Shapes that melt into one another, and a relief on their surface.
struct Solid
{
    std::vector<Shape> shapes;
    float blend = .004f; // the distance between two shapes at which they begin to melt together
    float lumps = 0;     // the height of irregular bumps
    float ribs = 0;      // the number of grooves around the y axis
    float ribDepth = .03f;
    float ribTwist = 0; // how far the grooves turn, in radians for each unit of height

    float Distance(glm::vec3 point) const;
    // The distance to only some of the shapes. They must be in the same order as in the solid.
    float Distance(glm::vec3 point, std::span<const Shape* const> some) const;
    // Finds the shapes that can form the surface within `radius` of the point.
    std::vector<const Shape*> Near(glm::vec3 point, float radius, std::span<const Shape* const> among) const;
    // The surface's normal near the point. Details smaller than `step` are smoothed over.
    glm::vec3 Normal(glm::vec3 point, float step) const;
    Bounds Extent() const;
    float Thickness() const;
};

// Adds the shapes of a statement such as "both cut ball 0 1 0 .5". Throws for an unknown shape or wrong numbers.
void AddShapes(Solid& solid, Statement statement);

// Rotates by so many degrees about x, then about z, then about y.
glm::mat3 Rotation(glm::vec3 degrees);

// Rounds off the corners of a line, twice. The ends of an open line stay where they are.
std::vector<glm::vec4> Smoothed(std::vector<glm::vec4> points, bool closed = false);

} // namespace Baker
