/*
 * Builds the small meshes that lie on the front of a part. MakeMark makes one MarkMaker for each
 * mark, and Make picks a builder by the mark's kind. Spots, patches and strokes are drawn flat in
 * x and y, and Hit projects their points along z onto the part's distance field. An eye projects
 * its centre alone and stacks its layers on a dome there. All builders append to one mesh, which
 * Make moves out, so a MarkMaker serves for a single call.
 */
#include "baker/Face.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>

namespace Baker {
namespace {

using glm::vec2;
using glm::vec3;
using Outline = std::vector<vec2>;

const vec3 ink(.1f, .06f, .15f);
constexpr float EYE_HEIGHT = 1.14f; // as a share of the eye's width
constexpr float EYE_BULGE = .36f;

struct MarkDetail
{
    int sides;       // of a circle
    int rings;       // between the middle of a patch and its edge
    int strokeSteps; // along a stroke
    int strokeSides; // across a stroke
    float lift;      // above the head, as a share of its size: coarser patches sag more between their points
    float eyeLayer;  // between the layers of an eye, as a share of its radius
};

// Indexed by the number of the Level, so the rows must keep the order of that enum.
constexpr MarkDetail MARK_DETAILS[] = {
    {32, 5, 20, 6, .002f, .012f}, {16, 1, 8, 3, .012f, .06f}, {9, 1, 4, 1, .022f, .07f}};

// Runs counter-clockwise and doesn't repeat the first point, since Fill joins the last point to
// the first.
Outline Ellipse(vec2 centre, vec2 radii, int sides)
{
    Outline outline;
    for (int i = 0; i < sides; ++i) {
        const float angle = glm::two_pi<float>() * i / sides;
        outline.push_back(centre + radii * vec2(std::cos(angle), std::sin(angle)));
    }
    return outline;
}

// Takes the corners in order around the quad and splits it from a to c, so both triangles wind the
// same way.
void AddQuad(Mesh& mesh, unsigned a, unsigned b, unsigned c, unsigned d)
{
    mesh.indices.insert(mesh.indices.end(), {a, b, c, a, c, d});
}

// Fills an outline, of which every point must be visible from its middle. `vertexAt` gets each point, and how far out
// it is, from 0 to 1.
void Fill(Mesh& mesh, Outline outline, int rings, const std::function<Vertex(vec2, float)>& vertexAt)
{
    // The middle is the mean of the points. The sum in `area` is twice the signed area, negative
    // for a clockwise outline. Reversing such an outline makes the triangles face outwards
    // whichever way the content lists its points.
    const unsigned sides = unsigned(outline.size());
    vec2 middle(0);
    float area = 0;
    for (unsigned i = 0; i < sides; ++i) {
        const vec2 next = outline[(i + 1) % sides];
        middle += outline[i] / float(sides);
        area += outline[i].x * next.y - next.x * outline[i].y;
    }
    if (area < 0)
        std::ranges::reverse(outline);

    // The centre comes first, then `sides` vertices for each ring, so the same point one ring
    // further in is `sides` indices back. Eight sides and two rings give 17 vertices and 24
    // triangles: a fan of 8, then 8 quads.
    const unsigned centre = unsigned(mesh.vertices.size());
    mesh.vertices.push_back(vertexAt(middle, 0));
    for (int ring = 0; ring < rings; ++ring) {
        const float out = float(ring + 1) / rings;
        const unsigned first = centre + 1 + ring * sides;
        for (unsigned i = 0; i < sides; ++i) {
            mesh.vertices.push_back(vertexAt(glm::mix(middle, outline[i], out), out));
            const unsigned next = first + (i + 1) % sides;
            if (ring == 0)
                mesh.indices.insert(mesh.indices.end(), {centre, first + i, next});
            else
                AddQuad(mesh, first + i - sides, first + i, next, next - sides);
        }
    }
}

class MarkMaker
{
public:
    // Each later mark of a part is lifted slightly more, so overlapping marks stack in their
    // listed order. `lift` is computed from `detail` and `headSize`, which must stay declared
    // before it.
    MarkMaker(const Part& part, const Bounds& extent, size_t index, Level level)
        : part(part), mark(part.marks[index]), level(level), detail(MARK_DETAILS[int(level)]), extent(extent),
          headSize((extent.high.x - extent.low.x) / 2), lift(headSize * (detail.lift + .0012f * index))
    {
        for (const glm::vec4 point : mark.points)
            span.Add(point, std::max(mark.size.x, mark.size.y));
    }

    Mesh Make()
    {
        if (mark.kind == Mark::Kind::EYE)
            MakeEye();
        else if (mark.kind == Mark::Kind::SPOT)
            MakeSpot();
        else if (mark.kind == Mark::Kind::STROKE)
            MakeStroke();
        else
            MakePatch();
        return std::move(mesh);
    }

private:
    // Where a ray from the front meets the part. A point that misses the part is moved towards the part's middle.
    Vertex Hit(vec2 at) const
    {
        // Each retry goes 4% further towards the middle of the mark: with the middle at x = 0, a
        // point at x = 1 is tried next at .96, then at .92. Marks that overhang the part's edge
        // are thus pulled in.
        for (float inward = 0; inward < .6f; inward += .04f) {
            vec3 point(glm::mix(at, vec2(span.Centre()), inward), extent.high.z + headSize * .05f);
            for (int step = 0; step < 200 && point.z > extent.low.z; ++step) {
                const float distance = part.solid.Distance(point);
                if (distance < headSize * .0005f)
                    return Coloured(point, part.solid.Normal(point, headSize * .05f));
                // Advancing by only .8 of the distance keeps the ray from jumping through where
                // the field overstates it by up to a quarter. The minimum step keeps it moving
                // close to the surface.
                point.z -= std::max(distance * .8f, headSize * .0005f);
            }
        }
        // Reports the point as requested, not the last one tried.
        Statement{mark.place}.Fail(fmt::format("{:.2f} {:.2f} lies beside the part", at.x, at.y));
    }

    // The colour is taken before the lift, and over the bounds of the mark instead of the part, so
    // a gradient spans the mark itself.
    Vertex Coloured(vec3 point, vec3 normal) const
    {
        return {.position = point + normal * lift,
                .normal = normal,
                .colour = mark.finish.ColourAt(point, span),
                .team = float(mark.finish.team),
                .glow = mark.finish.glow,
                .gloss = mark.finish.gloss,
                .outline = 0};
    }

    // Outside portraits, a mark wider than a quarter of the part gets one more ring, to follow the
    // curve better.
    int Rings() const { return detail.rings + (level != Level::PORTRAIT && span.high.x - span.low.x > headSize * .5f); }

    void MakeSpot()
    {
        const vec2 centre = mark.points[0];
        Fill(mesh, Ellipse(centre, mark.size, detail.sides), Rings(), [&](vec2 at, float out) {
            Vertex vertex = Hit(at);
            // A positive z raises the spot into a dome: full height in the middle, .8 of it at out
            // = .6, and none at the rim. The normals lean outwards to match.
            if (mark.size.z > 0) {
                vertex.position += vertex.normal * mark.size.z * std::sqrt(std::max(1 - out * out, 0.f));
                vertex.normal = glm::normalize(vertex.normal + vec3((at - centre) / vec2(mark.size), 0) * out);
            }
            return vertex;
        });
    }

    void MakePatch()
    {
        // Whole-number division, so 20 points with 9 sides give a stride of 2 and keep 10 points,
        // while 17 points are all kept.
        const size_t stride = std::max<size_t>(mark.points.size() / detail.sides, 1);
        Outline outline;
        for (size_t i = 0; i < mark.points.size(); i += stride)
            outline.push_back(mark.points[i]);
        Fill(mesh, outline, Rings(), [&](vec2 at, float) { return Hit(at); });
    }

    // Half a tube, which swells in the middle and closes at both ends.
    void MakeStroke()
    {
        const std::vector<glm::vec4> line = Smoothed(Smoothed(mark.points));
        const auto pointAt = [&](float along) {
            const float position = std::clamp(along, 0.f, 1.f) * (line.size() - 1);
            // At the very end, the cap on the index selects the last segment with a fraction of 1,
            // instead of reading past the line.
            const size_t index = std::min(size_t(position), line.size() - 2);
            return vec2(glm::mix(line[index], line[index + 1], position - index));
        };
        // Longer lists of points get more steps: at 4 strokeSteps, two points give 3 steps and
        // four points give 5 + 1 = 6.
        const int steps = detail.strokeSteps * int(mark.points.size() + 1) / 4 + (mark.points.size() > 3);
        const int caps = level == Level::PORTRAIT ? 3 : 0;
        const unsigned across = detail.strokeSides + 1;
        for (int step = -caps; step <= steps + caps; ++step) {
            const float along = float(std::clamp(step, 0, steps)) / steps;
            // In the caps `along` stays at the end while `beyond` runs to a quarter turn. Its sine
            // pushes the ring forward and its cosine shrinks it to a point, which rounds the end.
            const float beyond = caps ? float(step - std::clamp(step, 0, steps)) / caps * glm::half_pi<float>() : 0;
            // The tiny offset avoids normalizing a zero vector where both samples coincide.
            const vec2 forward = glm::normalize(pointAt(along + .02f) - pointAt(along - .02f) + vec2(1e-7f, 0));
            const float width = mark.size.x * (.65f + .35f * std::sin(along * glm::pi<float>()));
            const Vertex middle = Hit(pointAt(along) + forward * width * std::sin(beyond));
            const vec3 side = glm::normalize(glm::cross(middle.normal, vec3(forward, 0)));
            for (unsigned i = 0; i < across; ++i) {
                // Goes from one edge over the top to the other. With a single strokeSide only the
                // two edges remain, a flat ribbon.
                const float angle = glm::pi<float>() * i / detail.strokeSides;
                Vertex vertex = middle;
                vertex.position +=
                    (middle.normal * std::sin(angle) * .8f - side * std::cos(angle)) * width * std::cos(beyond);
                vertex.normal = glm::normalize(middle.normal * (std::sin(angle) + .6f) - side * std::cos(angle));
                const unsigned index = unsigned(mesh.vertices.size());
                mesh.vertices.push_back(vertex);
                if (step > -caps && i > 0)
                    AddQuad(mesh, index - across - 1, index - 1, index, index - across);
            }
        }
    }

    // Layers on one shallow dome, in units of the eye's radius: liner, white, iris, pupil, glint and lid.
    void MakeEye()
    {
        const Vertex seat = Hit(mark.points[0]);
        const vec3 out = glm::normalize(seat.normal * vec3(.88f, .95f, 1) + vec3(0, 0, .06f));
        const vec3 right = glm::normalize(glm::cross(vec3(0, 1, 0), out));
        const glm::mat3 axes(right, glm::cross(out, right), out);
        // Points from the eye towards x = 0, so gaze and slant mirror between the two eyes. An eye
        // at x = 0 gets neither.
        const float nose = -glm::sign(mark.points[0].x);
        // Each layer lies one eyeLayer above the previous one, so the order of the calls below
        // decides what covers what.
        float height = -detail.eyeLayer;
        const auto layer = [&](const Outline& outline, vec3 bottom, vec3 top, float glow, int rings) {
            Fill(mesh, outline, rings, [&](vec2 at, float) {
                const vec3 local(at.x, at.y * EYE_HEIGHT, EYE_BULGE * (1 - glm::dot(at, at)) + height);
                return Vertex{.position = seat.position + axes * local * mark.size.x,
                              .normal = axes * glm::normalize(vec3(at * .7f, 1)),
                              .colour = glm::mix(bottom, top, glm::smoothstep(-.6f, .75f, at.y)),
                              .glow = glow,
                              .outline = 0};
            });
            height += detail.eyeLayer;
        };
        const int sides = detail.sides;
        const int small = std::max(sides * 2 / 3, 4);
        // The sideways shift is limited so that the iris stays within the white: an iris of .9
        // moves by .1 at most.
        const vec2 gaze(nose * std::min(.14f, 1 - mark.iris), -.02f);
        if (level != Level::LOW)
            layer(Ellipse({0, .04f}, vec2(1.1f), sides + 2), ink, ink, .7f, 1);
        layer(Ellipse({0, 0}, vec2(1), sides + 2), mark.white, mark.white * vec3(.9f, .88f, .96f), .75f, detail.rings);
        const vec3 iris = mark.finish.bottom;
        layer(Ellipse(gaze, vec2(mark.iris), sides), glm::min(iris * 1.2f, 1.f), glm::mix(iris, ink, .8f), .8f,
              detail.rings);
        layer(Ellipse(gaze + vec2(0, .04f), mark.pupil, small), ink, ink, .8f, detail.rings);
        // A lid of 0 puts the edge at the top, 1, and a lid of 1 at the bottom, -1. At .25 the
        // edge is .5, and the glint drops from .3 to .14 above the gaze to stay below it.
        const float edge = 1 - mark.lid * 2;
        const vec2 glint = gaze + vec2(-.24f, std::min(.3f, edge - .36f));
        layer(Ellipse(glint, {.21f, .19f}, small - 1), vec3(1), vec3(1), 1, detail.rings);
        if (level == Level::PORTRAIT)
            layer(Ellipse(gaze + vec2(.27f, -.33f), {.09f, .08f}, small), vec3(1), vec3(1), .6f, 2);
        if (mark.lid <= 0)
            return;
        const vec3 skin = SkinAt(seat.position + axes[1] * mark.size.x * .6f);
        const int lidRings = level == Level::BATTLE ? 2 : detail.rings;
        // This dark lid reaches .13 lower than the skin lid laid over it, which leaves a line
        // along the edge.
        if (level != Level::LOW)
            layer(Lid(edge - .13f, nose, 1.1f), ink, ink, .7f, lidRings);
        layer(Lid(edge, nose, 1.17f), skin * .92f, skin, 0, lidRings);
    }

    // The last paint that contains the point wins. Team paints are passed over, as the lid's
    // vertices carry no team mask.
    vec3 SkinAt(vec3 point) const
    {
        const Finish* finish = &part.finish;
        for (const Paint& paint : part.paints)
            if (paint.area.Distance(point) < 0 && !paint.finish.team)
                finish = &paint.finish;
        return finish->ColourAt(point, extent);
    }

    // The outline of a lid: the piece of a circle above a slanted line.
    Outline Lid(float edge, float nose, float radius) const
    {
        // Half the angle of the arc: an edge of 0 gives a quarter turn to each side, so half the
        // circle. The clamp turns edges beyond the circle into an empty or a full one.
        const float opening = std::acos(std::clamp(edge / radius, -1.f, 1.f));
        const float middle = glm::half_pi<float>() - nose * glm::radians(mark.slant);
        const int steps = detail.sides / 2;
        Outline outline;
        for (int i = 0; i <= steps; ++i) {
            const float angle = middle + opening * (2.f * i / steps - 1);
            outline.push_back(radius * vec2(std::cos(angle), std::sin(angle)));
        }
        // Points along the straight edge let it bend over the dome, since layer raises only
        // vertices. Both ends are already in the arc: with 4 steps it has 5 points, and this adds
        // 2.
        const vec2 from = outline.back();
        for (int i = 1; i < steps - 1; ++i)
            outline.push_back(glm::mix(from, outline[0], float(i) / (steps - 1)));
        return outline;
    }

    // Borrowed from the caller, so the part must outlive the maker.
    const Part& part;
    const Mark& mark;
    const Level level;
    const MarkDetail detail;
    const Bounds extent;
    const float headSize;
    const float lift;
    Bounds span;
    Mesh mesh;
};

} // namespace

// The index must be that of an existing mark. The mesh is in the part's own space.
Mesh MakeMark(const Part& part, const Bounds& bounds, size_t index, Level level)
{
    return MarkMaker(part, bounds, index, level).Make();
}

} // namespace Baker
