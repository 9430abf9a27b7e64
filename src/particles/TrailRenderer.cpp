/*
 * Draws a ribbon from a list of points that StepFrame maintains and Collect reads. StepFrame ages
 * the points, drops the expired ones and adds or moves the newest; Collect turns each joined point
 * and its predecessor into one quad. A pause in emitting leaves a gap, since the first point after
 * it isn't joined.
 */
#include "particles/TrailRenderer.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "graphics/cameras/Camera.h"

namespace Engine {

static const ComponentClasses<TrailRenderer> trailRendererClass;

void TrailRenderer::OnCreate()
{
    World::Instance().At(FramePhase::PARTICLES).Add({this, &TrailRenderer::StepFrame});
}

void TrailRenderer::OnDisable()
{
    QuadRenderer::OnDisable();
    Clear();
}

void TrailRenderer::StepFrame()
{
    if (!IsActive())
        return;
    for (Point& point : points)
        point.seconds += static_cast<float>(Clock::Instance().FrameTime());
    std::erase_if(points, [this](const Point& point) { return point.seconds >= lifetime; });

    // The exchange comes before the return, so that a frame without emit is remembered and the
    // next point starts a separate ribbon.
    const bool goesOn = std::exchange(wasEmitting, emit) && !points.empty();
    if (!emit)
        return;

    // The newest point follows the object until it is far enough from the point before it.
    const float step = minDistance * Object().WorldScale().x;
    // With minDistance 0.1 and scale 2, step is 0.2: a last point 0.15 from its predecessor is
    // replaced by the new position, but one at 0.25 stays and the new point follows it.
    if (goesOn && points.size() >= 2 && points.back().isJoined &&
        glm::distance(points.back().position, points[points.size() - 2].position) < step)
        points.pop_back();
    points.push_back({.position = Object().WorldPosition(), .isJoined = goesOn});
}

void TrailRenderer::Collect(DrawList& list)
{
    if (points.size() < 2 || lifetime <= 0)
        return;
    const glm::vec3 toCamera = -list.GetCamera().Object().Forward();
    const float halfWidth = width / 2 * Object().WorldScale().x;
    const Rect uv = UvOf(sprite.Get());

    // The ribbon's left and right edge at a point.
    const auto edgesAt = [&](size_t index) {
        const Point& point = points[index];
        // At an end of a ribbon, the point itself stands in for the neighbour. The oldest point
        // can still be marked as joined after its predecessor has expired, hence the test of
        // index.
        const Point& before = index > 0 && point.isJoined ? points[index - 1] : point;
        const Point& after = index + 1 < points.size() && points[index + 1].isJoined ? points[index + 1] : point;
        const float age = point.seconds / lifetime;
        const glm::vec3 across = Normalized(glm::cross(toCamera, after.position - before.position)) *
                                 (halfWidth * widthOverLife.Evaluate(age));
        Vertex left{.position = point.position - across,
                    .uv = {uv.x, uv.y + uv.height * (1 - age)},
                    .color = ToPixel(color * colorOverLife.Evaluate(age)),
                    .surface = Surface()};
        Vertex right = left;
        right.position = point.position + across;
        right.uv.x += uv.width;
        return std::pair(left, right);
    };

    // Flags no, yes, yes, no, yes give 3 quads. The loop below writes four vertices under the same
    // condition, so the two must stay alike.
    const auto count =
        static_cast<size_t>(std::count_if(points.begin() + 1, points.end(), std::mem_fn(&Point::isJoined)));
    Vertex* vertex = ResizeQuads(count);
    auto older = edgesAt(0);
    for (size_t i = 1; i < points.size(); i++) {
        const auto newer = edgesAt(i);
        if (points[i].isJoined)
            for (const Vertex& corner : {older.first, newer.first, newer.second, older.second})
                *vertex++ = corner;
        // Also done across a gap, so that the next quad starts at its own ribbon's first point.
        older = newer;
    }
    AddQuads(list, 0, count, sprite.Get(), points.back().position);
}

} // namespace Engine
