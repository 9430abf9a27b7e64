/*
 * Turns shape statements into solids and measures how far a point is from their surface, negative
 * inside. AddShapes looks up the first word in a table, whose maker takes the numbers in order and
 * returns shapes with a distance function, a reach and a thickness. It then copies, mirrors and
 * appends them. To measure, Solid::Distance passes its shapes through a Melt in the order in which
 * they were added, and puts the relief of lumps and ribs on top. That order matters: a cut only
 * affects what came before it, and the links of a chain have to stay together.
 */
#include "baker/Shapes.h"

#include <fmt/ranges.h>
#include <glm/gtc/constants.hpp>
#include <glm/gtc/quaternion.hpp>

#include <algorithm>
#include <span>

namespace Baker {
namespace {

using glm::vec2;
using glm::vec3;
using glm::vec4;
using Numbers = std::vector<float>;
using Shapes = std::vector<Shape>;

constexpr float GOLDEN_ANGLE = 2.39996f; // radians; spreads points evenly over a sphere
constexpr float FULL_TURN = glm::two_pi<float>();
// The width over which cuts and keeps are rounded. Melt::Add, Near and Thickness all rely on this
// one value, so that shapes are not skipped while they still have an effect.
constexpr float CUT_ROUNDING = .03f;
// Stands for "no surface yet". It has to be much larger than any distance that matters in a model.
constexpr float FAR_AWAY = 1e3f;

// Where the distances differ by `width` or more, this is the plain minimum. Where they are equal,
// the result is lowest, by a quarter of the width: two distances of 0 with a width of .2 give
// -.05, which fills the crease. The width is a divisor, so it must be above 0.
float SmoothMin(float a, float b, float width)
{
    const float overlap = std::max(width - std::abs(a - b), 0.f) / width;
    return std::min(a, b) - overlap * overlap * width / 4;
}

// Swaps inside and outside, so the result is never below the plain maximum: an intersection loses
// material at its edge and gains none.
float SmoothMax(float a, float b, float width)
{
    return -SmoothMin(-a, -b, width);
}

// The inner sines bend the waves of the outer ones, so that no regular grid shows. The result
// stays from -1 to 1, which Swell relies on.
float Bumps(vec3 p)
{
    using std::sin;
    return (sin(p.x + 1.7f * sin(p.y * .9f + p.z * .6f)) + sin(p.y * 1.1f + 1.7f * sin(p.z + p.x * .7f)) +
            sin(p.z * .9f + 1.7f * sin(p.x * .8f + p.y))) /
           3;
}

float Ellipsoid(vec3 p, vec3 radii)
{
    const float k = glm::length(p / radii);
    const float slope = glm::length(p / (radii * radii));
    // Nothing inside is farther from the surface than the smallest radius. At the centre, the
    // slope is 0 and can't be divided by, so this value is the answer there.
    const float deepest = -std::min({radii.x, radii.y, radii.z});
    return slope > 0 ? std::max(k * (k - 1) / slope, deepest) : deepest;
}

// Combines the distances to two surfaces at right angles into the distance to their rounded corner.
float Corner(vec2 distances, float rounding)
{
    // The faces are moved inwards by the rounding and the result is grown by it again, so rounding
    // takes from the corner and leaves the outer size as it is.
    const vec2 d = distances + rounding;
    return glm::length(glm::max(d, 0.f)) + std::min(std::max(d.x, d.y), 0.f) - rounding;
}

float BallDistance(const Shape& shape, vec3 p)
{
    return Ellipsoid(p, shape.size);
}

float LeafDistance(const Shape& shape, vec3 p)
{
    const vec3 s = shape.size;
    // The outline is where two circles overlap; taking |x| lets one circle do for both sides. Its
    // radius makes it pass through both tips and the widest point: for a half width of 1 and a
    // half length of 2 it is 5 / 4 * 2 = 2.5.
    const float arc = (s.x * s.x + s.y * s.y) / (2 * s.x);
    const float edge = glm::length(vec2(std::abs(p.x) + arc - s.x, p.y)) - arc;
    // The ellipsoid only gives the leaf its thickness. It is 15% larger along x and y, so that the
    // circles and not the ellipsoid decide the outline.
    return SmoothMax(edge, Ellipsoid(p, s * vec3(1.15f, 1.15f, 1)), s.z * .5f);
}

// `size` holds half the edges and the rounding. The rounding is taken off the edges first and
// given back at the end, so the box doesn't grow.
float BoxDistance(const Shape& shape, vec3 p)
{
    const vec3 d = glm::abs(p) - vec3(shape.size) + shape.size.w;
    return glm::length(glm::max(d, 0.f)) + std::min(std::max({d.x, d.y, d.z}), 0.f) - shape.size.w;
}

// `size` holds the lower radius, half the height, the upper radius and the rounding.
float ConeDistance(const Shape& shape, vec3 p)
{
    const vec4 s = shape.size;
    const float slope = (s.z - s.x) / (2 * s.y);
    // The gap is measured level with the point, which is too long for a slanted side. The root
    // turns it into the distance at a right angle to the side.
    const float side = (glm::length(vec2(p.x, p.z)) - s.x - slope * (p.y + s.y)) / std::sqrt(1 + slope * slope);
    return Corner({side, std::abs(p.y) - s.y}, s.w);
}

// `size` holds the radius of the ring and that of its tube. The ring lies flat, around the y axis.
float RingDistance(const Shape& shape, vec3 p)
{
    return glm::length(vec2(glm::length(vec2(p.x, p.z)) - shape.size.x, p.y)) - shape.size.y;
}

// `size` holds half the length along y, the radii of both ends, and the taper's slope.
float LimbDistance(const Shape& shape, vec3 p)
{
    // A tapering limb is made of balls. The ball nearest to a point isn't level with the point but nearer to the thick
    // end, by `out` times the slope.
    const float out = glm::length(vec2(p.x, p.z));
    // Clamping keeps the ball between both ends, which rounds them off. With half a length of 1
    // and radii of .5 and 1, the slope is about .26, so a point at y = 0 and 1 away from the axis
    // is measured from the ball at y = .26.
    const float y = std::clamp(p.y + out * shape.size.w, -shape.size.x, shape.size.x);
    return glm::length(vec2(out, p.y - y)) - glm::mix(shape.size.y, shape.size.z, y / shape.size.x * .5f + .5f);
}

// `size` holds half the thickness, and the rounding.
float PlateDistance(const Shape& shape, vec3 point)
{
    const vec2 p = point;
    float nearest = FAR_AWAY;
    bool inside = false;
    // Starting from the last corner closes the outline. It needs at least one corner.
    vec2 a = shape.outline.back();
    for (const vec2 b : shape.outline) {
        const vec2 edge = b - a;
        // The lower limit keeps two equal corners in a row from dividing by 0.
        const float along = std::clamp(glm::dot(p - a, edge) / std::max(glm::dot(edge, edge), 1e-12f), 0.f, 1.f);
        const vec2 away = p - a - edge * along;
        // Squares are enough for comparing; the root is taken once, at the end.
        nearest = std::min(nearest, glm::dot(away, away));
        // Counts the edges that a ray towards +x crosses; an odd number means inside. The first
        // test also rules out level edges, for which edge.y would be 0 in the division.
        if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (p.y - a.y) / edge.y * edge.x)
            inside = !inside;
        a = b;
    }
    return Corner({std::sqrt(nearest) * (inside ? -1 : 1), std::abs(point.z) - shape.size.x}, shape.size.y);
}

// `size` holds the radius, half the height of the shaft, the height of each point, and the number of sides.
float CrystalDistance(const Shape& shape, vec3 p)
{
    const vec4 s = shape.size;
    const float sector = FULL_TURN / s.w;
    const float angle = std::atan2(p.x, p.z);
    // Rounding finds the side that faces the point, and the cosine measures along that side's
    // normal. With 6 sides and an angle of 70 degrees, the nearest side is at 60, so 10 remain.
    // The radius therefore reaches to the middle of a side, not to an edge.
    const float out = glm::length(vec2(p.x, p.z)) * std::cos(angle - sector * std::round(angle / sector)) - s.x;
    // The slanted face runs from the end of the shaft to the tip on the axis, where `out` is -s.x
    // and |y| is s.y + s.z. Both places give 0 here.
    const float point = glm::dot(vec2(out, std::abs(p.y) - s.y), glm::normalize(vec2(s.z, s.x)));
    return SmoothMax(out, point, s.x * .05f);
}

// The numbers of a statement, which its shape takes one after the other. Numbers that are missing at the end are 0.
class Arguments
{
public:
    explicit Arguments(const Numbers& numbers) : left(numbers) {}

    size_t Left() const { return left.size(); }

    // Running out of numbers isn't an error here. MakeShapes has checked their count before, so
    // what is missing is an optional tail such as the turn.
    float Take(float otherwise = 0)
    {
        if (left.empty())
            return otherwise;
        const float number = left.front();
        left = left.subspan(1);
        return number;
    }

    vec3 TakeVector()
    {
        // Separate variables fix the order; the arguments of one function call could be evaluated
        // in any order.
        const float x = Take(), y = Take(), z = Take();
        return {x, y, z};
    }

    // Takes all numbers that are left, as points of `width` numbers each.
    std::vector<vec4> TakePoints(int width)
    {
        // Numbers that don't fill a whole point would be dropped, which the check of `repeat` in
        // MakeShapes prevents. Axes beyond `width` stay 0.
        std::vector<vec4> points(left.size() / width, vec4(0));
        for (vec4& point : points)
            for (int axis = 0; axis < width; ++axis)
                point[axis] = Take();
        return points;
    }

private:
    // Only a view: the numbers have to outlive this object and its copies.
    std::span<const float> left;
};

// The transpose of a rotation is its inverse, so toLocal leads from the model's directions to the
// shape's. The root is the centre unless the maker changes it.
Shape Make(decltype(Shape::distance) distance, vec3 centre, vec3 turn, vec4 size, float reach, float thickness)
{
    return {distance, centre, glm::transpose(Rotation(turn)), size, {}, reach, thickness, centre};
}

// Turns a shape about the origin, or mirrors it, and then moves it.
Shape Moved(Shape shape, const glm::mat3& turn, vec3 offset = vec3(0))
{
    // A transposed matrix is the inverse for mirroring as well as for turning. toLocal undoes the
    // new turn first and then the shape's own; the offset only concerns the centre and the root.
    shape.centre = turn * shape.centre + offset;
    shape.root = turn * shape.root + offset;
    shape.toLocal = shape.toLocal * glm::transpose(turn);
    return shape;
}

// Moves a group as one, so makers can build around the origin and put the result in place
// afterwards.
Shapes Moved(Shapes shapes, vec3 turn, vec3 offset)
{
    for (Shape& shape : shapes)
        shape = Moved(shape, Rotation(turn), offset);
    return shapes;
}

Shape Leaf(vec3 centre, vec3 size, vec3 turn)
{
    return Make(LeafDistance, centre, turn, vec4(size, 0), std::max(size.x, size.y) * 1.05f, size.z * .8f);
}

// The w of each end is its radius.
Shape Limb(vec4 from, vec4 to)
{
    // The tiny addition gives two ends in the same place a direction, and a length that can be
    // divided by.
    const vec3 way = vec3(to - from) + vec3(0, 1e-5f, 0);
    const float half = glm::length(way) / 2;
    const float widest = std::max(from.w, to.w);
    // The sine of the angle at which the sides slant. If one end's ball swallows the other, as
    // with radii of .1 and .5 at a distance of .3, it would pass 1 and the root below would fail.
    const float taper = std::clamp((to.w - from.w) / (2 * half), -.999f, .999f);
    // A limb may end in a point of radius 0. Its thickness then still counts as 40% of the widest
    // end instead of 0, which MakeShapes would reject.
    Shape shape = Make(LimbDistance, (from + to) * .5f, {}, {half, from.w, to.w, taper / std::sqrt(1 - taper * taper)},
                       half + widest, std::max(std::min(from.w, to.w), widest * .4f));
    const vec3 y = glm::normalize(way);
    // Any axis across the limb will do, as it is round. The second choice is for limbs that run
    // nearly along z, where the cross product would vanish.
    const vec3 x = glm::normalize(glm::cross(y, std::abs(y.z) < .9f ? vec3(0, 0, 1) : vec3(1, 0, 0)));
    shape.toLocal = glm::transpose(glm::mat3(x, y, glm::cross(x, y)));
    shape.root = from;
    return shape;
}

Shapes Chain(const std::vector<vec4>& points)
{
    Shapes shapes;
    for (size_t i = 1; i < points.size(); ++i) {
        shapes.push_back(Limb(points[i - 1], points[i]));
        // All links but the first are marked, so that AddShapes gives the whole run one chain
        // number.
        shapes.back().linked = i > 1;
    }
    return shapes;
}

// Corners are relative to the centre. The reach starts at 0 and grows to the farthest corner of
// the front or back face.
Shape Plate(vec3 centre, vec3 turn, float half, float rounding, const std::vector<vec4>& corners)
{
    Shape shape = Make(PlateDistance, centre, turn, {half, rounding, 0, 0}, 0, std::min(half, rounding + half * .3f));
    for (const vec2 corner : corners) {
        shape.outline.push_back(corner);
        shape.reach = std::max(shape.reach, glm::length(vec3(corner, half)));
    }
    return shape;
}

Shapes Cone(vec3 centre, float lower, float upper, float half, float rounding, vec3 turn)
{
    const float widest = std::max(lower, upper);
    return {Make(ConeDistance, centre, turn, {lower, half, upper, rounding}, std::hypot(widest, half),
                 std::min({widest, half, rounding + .04f}))};
}

Shapes MakeBall(Arguments n)
{
    const vec3 centre = n.TakeVector();
    // A single number after the centre is the radius along all axes.
    const vec3 radii = n.Left() == 1 ? vec3(n.Take()) : n.TakeVector();
    const vec3 turn = n.TakeVector();
    return {Make(BallDistance, centre, turn, vec4(radii, 0), std::max({radii.x, radii.y, radii.z}),
                 std::min({radii.x, radii.y, radii.z}))};
}

Shapes MakeLeaf(Arguments n)
{
    const vec3 centre = n.TakeVector(), size = n.TakeVector(), turn = n.TakeVector();
    return {Leaf(centre, size, turn)};
}

Shapes MakeBox(Arguments n)
{
    const vec3 centre = n.TakeVector(), half = n.TakeVector();
    const float rounding = n.Take();
    const vec3 turn = n.TakeVector();
    return {Make(BoxDistance, centre, turn, vec4(half, rounding), glm::length(half),
                 std::min({half.x, half.y, half.z, rounding + .04f}))};
}

Shapes MakeCone(Arguments n)
{
    const vec3 centre = n.TakeVector();
    const float lower = n.Take(), upper = n.Take(), half = n.Take(), rounding = n.Take();
    return Cone(centre, lower, upper, half, rounding, n.TakeVector());
}

Shapes MakeDisc(Arguments n)
{
    const vec3 centre = n.TakeVector();
    const float radius = n.Take(), half = n.Take(), rounding = n.Take();
    return Cone(centre, radius, radius, half, rounding, n.TakeVector());
}

Shapes MakeRing(Arguments n)
{
    const vec3 centre = n.TakeVector();
    const float radius = n.Take(), thickness = n.Take();
    return {Make(RingDistance, centre, n.TakeVector(), {radius, thickness, 0, 0}, radius + thickness, thickness)};
}

Shapes MakeCrystal(Arguments n)
{
    const vec3 centre = n.TakeVector();
    const float sides = n.Take(), radius = n.Take(), half = n.Take(), point = n.Take();
    // The reach is either to the edges of the shaft or to the tips, whichever is farther out.
    return {Make(CrystalDistance, centre, n.TakeVector(), {radius, half, point, sides},
                 std::max(std::hypot(radius * 1.5f, half), half + point), radius * .15f)};
}

// Points of a limb are x, y, z and the radius there.
Shapes MakeLimb(Arguments n)
{
    return Chain(n.TakePoints(4));
}

// Radii are smoothed along with the positions. Three points become 4 and then 6, which makes 5
// links.
Shapes MakeCurve(Arguments n)
{
    return Chain(Smoothed(n.TakePoints(4)));
}

Shapes MakePlate(Arguments n)
{
    const vec3 centre = n.TakeVector();
    const float half = n.Take(), rounding = n.Take();
    return {Plate(centre, {}, half, rounding, n.TakePoints(2))};
}

Shapes MakePad(Arguments n)
{
    const vec3 centre = n.TakeVector();
    const float half = n.Take(), rounding = n.Take();
    return {Plate(centre, {}, half, rounding, Smoothed(n.TakePoints(2), true))};
}

Shapes MakeStar(Arguments n)
{
    const vec3 centre = n.TakeVector();
    const float points = n.Take(), outer = n.Take(), inner = n.Take(), half = n.Take();
    std::vector<vec4> corners;
    // Corners alternate between the tips and the notches, starting with a tip at the top: 5 points
    // make 10 corners, 36 degrees apart.
    for (int i = 0; i < points * 2; ++i) {
        const float angle = FULL_TURN * i / (points * 2);
        corners.push_back(vec4(std::sin(angle), std::cos(angle), 0, 0) * (i % 2 == 0 ? outer : inner));
    }
    return {Plate(centre, n.TakeVector(), half, half * .9f, corners)};
}

Shapes MakeSpiral(Arguments n)
{
    const vec3 centre = n.TakeVector();
    const float turns = n.Take(), firstRadius = n.Take(), lastRadius = n.Take();
    const float firstThickness = n.Take(), lastThickness = n.Take(), depth = n.Take();
    // 28 links for each turn, so 1.5 turns take 42. Negative turns wind the other way, hence the
    // absolute value.
    const int steps = std::max(4, int(std::abs(turns) * 28));
    std::vector<vec4> points;
    for (int i = 0; i <= steps; ++i) {
        const float t = float(i) / steps;
        const float angle = FULL_TURN * turns * t;
        const float radius = glm::mix(firstRadius, lastRadius, t);
        points.push_back({std::sin(angle) * radius, std::cos(angle) * radius, depth * t,
                          glm::mix(firstThickness, lastThickness, t)});
    }
    return Moved(Chain(points), n.TakeVector(), centre);
}

Shapes MakePetals(Arguments n)
{
    const vec3 centre = n.TakeVector();
    const float count = n.Take(), inner = n.Take();
    const vec3 size = n.TakeVector();
    const float degrees = n.Take(), rise = glm::radians(degrees);
    // The leaf's centre lies half its length away from `inner`, so its foot stays there at any
    // rise. At 0 degrees the petal lies flat and points outwards; at 90 it stands upright.
    const Shape petal =
        Leaf(vec3(0, std::sin(rise) * size.y, inner + std::cos(rise) * size.y), size, {90 - degrees, 0, 0});
    Shapes shapes;
    for (int i = 0; i < count; ++i)
        shapes.push_back(Moved(petal, Rotation({0, 360 * i / count, 0})));
    return Moved(shapes, n.TakeVector(), centre);
}

// The direction of one of `count` points that are spread over a sphere, from its top down to the height `lowest`.
vec3 Spread(int index, float count, float lowest)
{
    // Equal steps in height cover equal areas of a sphere. The half step keeps points off the
    // ends: 10 points down to -1 run from .9 to -.9.
    const float y = std::max(1 - (index + .5f) / count * (1 - lowest), -1.f);
    const float out = std::sqrt(std::max(1 - y * y, 0.f));
    return {out * std::cos(index * GOLDEN_ANGLE), y, out * std::sin(index * GOLDEN_ANGLE)};
}

Shapes MakeTufts(Arguments n)
{
    const vec3 centre = n.TakeVector(), radii = n.TakeVector();
    const float count = n.Take(), length = n.Take(), footRadius = n.Take(), tipRadius = n.Take();
    // Without these numbers, the tufts cover the whole ellipsoid and stick straight out.
    const float lowest = n.Take(-1), up = n.Take(), forward = n.Take();
    Shapes shapes;
    for (int i = 0; i < count; ++i) {
        const vec3 direction = Spread(i, count, lowest);
        const vec3 foot = centre + direction * radii;
        // Varies length and radii by up to 18%. It depends on the index alone, so the same
        // statement gives the same tufts each time.
        const float vary = 1 + .18f * std::sin(i * 7.3f);
        const vec3 tip = foot + (direction + vec3(0, up, forward)) * length * vary;
        shapes.push_back(Limb(vec4(foot, footRadius * vary), vec4(tip, tipRadius * vary)));
    }
    return shapes;
}

Shapes MakeThatch(Arguments n)
{
    const vec3 centre = n.TakeVector(), radii = n.TakeVector();
    const float count = n.Take(), size = n.Take(), lowest = n.Take();
    Shapes shapes;
    for (int i = 0; i < count; ++i) {
        const vec3 spread = Spread(i, count, lowest);
        // Leaves lie flat near the top and get steeper further down: a height of .5 is 30 degrees
        // up, which gives a tilt of 54.
        const float droop = std::clamp(glm::degrees(std::asin(spread.y)) + 24, 10.f, 92.f);
        // x and z are swapped so that the leaf's place around the y axis matches its turn about
        // it, and each leaf faces outwards.
        shapes.push_back(Leaf(centre + vec3(spread.z, spread.y, spread.x) * radii, size * vec3(.66f, 1, .24f),
                              {-droop, glm::degrees(i * GOLDEN_ANGLE), 0}));
    }
    return shapes;
}

struct ShapeKind
{
    std::string_view name;
    Shapes (*make)(Arguments);
    std::vector<size_t> counts; // how many numbers the shape can take
    size_t repeat = 0;          // how many numbers each further point adds; 0 for shapes without points
};

// The counts must agree with what the makers take, since Take fills gaps with 0 without complaint.
// Where 3 more numbers are allowed at the end, they are mostly a turn in degrees.
const ShapeKind SHAPE_KINDS[] = {
    {"ball", MakeBall, {4, 6, 9}},     {"leaf", MakeLeaf, {6, 9}},      {"box", MakeBox, {7, 10}},
    {"disc", MakeDisc, {6, 9}},        {"cone", MakeCone, {7, 10}},     {"ring", MakeRing, {5, 8}},
    {"crystal", MakeCrystal, {7, 10}}, {"limb", MakeLimb, {8}, 4},      {"curve", MakeCurve, {12}, 4},
    {"plate", MakePlate, {11}, 2},     {"pad", MakePad, {11}, 2},       {"star", MakeStar, {7, 10}},
    {"spiral", MakeSpiral, {9, 12}},   {"petals", MakePetals, {9, 12}}, {"tufts", MakeTufts, {10, 11, 13}},
    {"thatch", MakeThatch, {9}},
};

Shapes MakeShapes(const Statement& statement)
{
    const auto kind = std::ranges::find(SHAPE_KINDS, statement.Word(0), &ShapeKind::name);
    if (kind == std::end(SHAPE_KINDS))
        statement.Fail(fmt::format("unknown word \"{}\"", statement.Word(0)));
    const Numbers numbers = statement.Numbers(1);
    const size_t least = kind->counts[0];
    // Shapes with points take the least count plus whole points: a limb accepts 8 or 12 numbers,
    // but not 10.
    if (kind->repeat ? numbers.size() < least || (numbers.size() - least) % kind->repeat != 0
                     : std::ranges::count(kind->counts, numbers.size()) == 0)
        statement.Fail(fmt::format("{} takes {} numbers{}, not {}", kind->name, fmt::join(kind->counts, " or "),
                                   kind->repeat ? fmt::format(" and {} for each further point", kind->repeat) : "",
                                   numbers.size()));
    Shapes shapes = kind->make(Arguments(numbers));
    // Written as "not above 0" so that a thickness that isn't a number fails too.
    if (shapes.empty() || std::ranges::any_of(shapes, [](const Shape& shape) { return !(shape.thickness > 0); }))
        statement.Fail(fmt::format("this {} has no size", kind->name));
    return shapes;
}

// Combines the distances from one point to the shapes of a solid. The links of a chain are joined before they melt into
// the rest, since links that melted into each other would swell at every joint.
class Melt
{
public:
    Melt(float blend, vec3 point) : blend(blend), point(point) {}

    void Add(const Shape& shape)
    {
        // A new chain number means that the previous chain is complete, so it melts into the rest
        // now. This has to come before a cut or keep, which would miss it otherwise.
        if (shape.chain != chain) {
            distance = Distance();
            chainDistance = FAR_AWAY;
            chain = shape.chain;
        }
        // Keeping has no shortcut, as a shape removes the most where it is far away. A cut matters
        // only up to the rounding plus the depth of the point: at a distance of -.5, within .53.
        // An added shape matters only if it is nearer than the rest of its chain and close enough
        // to blend.
        if (shape.role == Shape::Role::KEEP)
            distance = SmoothMax(distance, shape.Distance(point), CUT_ROUNDING);
        else if (shape.role == Shape::Role::CUT && IsWithin(shape, CUT_ROUNDING - std::min(distance, 0.f)))
            distance = SmoothMax(distance, -shape.Distance(point), CUT_ROUNDING);
        else if (shape.role == Shape::Role::ADD &&
                 IsWithin(shape, std::max(std::min(distance + blend, chainDistance), 0.f)))
            chainDistance = std::min(chainDistance, shape.Distance(point));
    }

    // Also gives the result so far, because a chain that is still open, or has no links, is taken
    // in without being closed.
    float Distance() const { return SmoothMin(distance, chainDistance, blend); }

private:
    bool IsWithin(const Shape& shape, float margin) const
    {
        // Compares squares to save the root. That needs a margin of at least 0, which both callers
        // ensure.
        const vec3 away = point - shape.centre;
        return glm::dot(away, away) < (shape.reach + margin) * (shape.reach + margin);
    }

    const float blend;
    const vec3 point;
    float distance = FAR_AWAY;
    float chainDistance = FAR_AWAY;
    size_t chain = 0;
};

float Relief(const Solid& solid, vec3 p)
{
    // `lumps` sets the height and the width alike, so larger lumps are also further apart.
    float relief = solid.lumps > 0 ? solid.lumps * Bumps(p * (.3f / solid.lumps)) : 0;
    if (solid.ribs > 0) {
        // The sine is 0 `ribs` times around the axis, and there the surface sinks by .6 of the
        // depth; between, it rises by .4. A whole number of ribs leaves no seam where the angle
        // jumps.
        const float groove = std::abs(std::sin(std::atan2(p.x, p.z) * solid.ribs / 2 + solid.ribTwist * p.y));
        // Ribs fade out within .25 of the axis, where they would otherwise crowd together.
        relief += solid.ribDepth * (.6f - groove) * std::min(glm::length(vec2(p.x, p.z)) * 4, 1.f);
    }
    return relief;
}

// An upper limit for how far the relief pushes the surface outwards. Near and Extent would lose
// parts of the surface if this were too small.
float Swell(const Solid& solid)
{
    return solid.lumps + (solid.ribs > 0 ? solid.ribDepth : 0);
}

} // namespace

float Solid::Distance(vec3 point) const
{
    Melt melt(blend, point);
    for (const Shape& shape : shapes)
        melt.Add(shape);
    return melt.Distance() + Relief(*this, point);
}

// `some` has to keep the solid's order, as the result of Near does, or cuts and chains come out
// differently.
float Solid::Distance(vec3 point, std::span<const Shape* const> some) const
{
    Melt melt(blend, point);
    for (const Shape* shape : some)
        melt.Add(*shape);
    return melt.Distance() + Relief(*this, point);
}

// Keeps the order of `among`, which may itself come from an earlier call for a larger region. The
// pointers are only good as long as the shapes they point to stay in place.
std::vector<const Shape*> Solid::Near(vec3 point, float radius, std::span<const Shape* const> among) const
{
    std::vector<const Shape*> near;
    const float margin = radius + std::max(blend * 2, CUT_ROUNDING) + Swell(*this);
    // A keep shape counts at any distance, because it removes everything outside itself.
    for (const Shape* shape : among)
        if (shape->role == Shape::Role::KEEP || glm::distance(point, shape->centre) < shape->reach + margin)
            near.push_back(shape);
    return near;
}

// Compares the distance on both sides along each axis, so it measures six times. Details smaller
// than the step are smoothed over. Where the slope cancels out, the answer is up.
vec3 Solid::Normal(vec3 point, float step) const
{
    vec3 slope(0);
    for (int axis = 0; axis < 3; ++axis) {
        vec3 offset(0);
        offset[axis] = step;
        slope[axis] = Distance(point + offset) - Distance(point - offset);
    }
    const float length = glm::length(slope);
    return length > 0 ? slope / length : vec3(0, 1, 0);
}

Bounds Solid::Extent() const
{
    Bounds bounds;
    // Cuts and keeps only take away, so they can't widen the bounds. The share of the blend leaves
    // room for the swelling where shapes melt together.
    for (const Shape& shape : shapes)
        if (shape.role == Shape::Role::ADD)
            bounds.Add(shape.centre, shape.reach + blend * .6f + Swell(*this));
    return bounds;
}

// The finest detail of the solid. A cut or keep counts with the width of its rounded edge, and
// ribs with their depth.
float Solid::Thickness() const
{
    float thickness = ribs > 0 ? ribDepth * 1.5f : FAR_AWAY;
    for (const Shape& shape : shapes)
        thickness = std::min(thickness, shape.role == Shape::Role::ADD ? shape.thickness : CUT_ROUNDING * 2);
    return thickness;
}

// Takes a copy of the statement, because taking flags and options changes it.
void AddShapes(Solid& solid, Statement statement)
{
    const bool both = statement.TakeFlag("both");
    const Shape::Role role = statement.TakeFlag("cut")    ? Shape::Role::CUT
                             : statement.TakeFlag("keep") ? Shape::Role::KEEP
                                                          : Shape::Role::ADD;
    const int around = int(statement.TakeNumber("around", 1));
    // Only checks for options that are left. MakeShapes checks the words, which by now should be
    // the kind and its numbers.
    statement.ExpectEnd(statement.words.size());

    Shapes shapes = MakeShapes(statement);
    for (Shape& shape : shapes)
        shape.role = role;
    // Fixed before copies are added, so that only the originals are turned. One ball with around=3
    // becomes 3, and with `both` 6.
    const size_t made = shapes.size();
    for (int turn = 1; turn < around; ++turn)
        for (size_t i = 0; i < made; ++i)
            shapes.push_back(Moved(shapes[i], Rotation({0, 360.f * turn / around, 0})));
    // Mirrors in x, after the copies around the y axis, so those get mirrored too.
    if (both)
        for (size_t i = 0, count = shapes.size(); i < count; ++i)
            shapes.push_back(Moved(shapes[i], glm::mat3(-1, 0, 0, 0, 1, 0, 0, 0, 1)));
    for (Shape& shape : shapes) {
        // A chain is numbered by the index of its first link, which makes it unique in the solid.
        // A linked shape always follows another, as each copy begins with an unlinked one, so
        // back() exists.
        shape.chain = shape.linked ? solid.shapes.back().chain : solid.shapes.size();
        solid.shapes.push_back(std::move(shape));
    }
}

glm::mat3 Rotation(vec3 degrees)
{
    const vec3 angle = glm::radians(degrees);
    // The rightmost turn comes first: about x, then z, then y.
    return glm::mat3_cast(glm::angleAxis(angle.y, vec3(0, 1, 0)) * glm::angleAxis(angle.z, vec3(0, 0, 1)) *
                          glm::angleAxis(angle.x, vec3(1, 0, 0)));
}

// Cuts every corner twice, replacing each edge by the points at a quarter and three quarters of
// it. A closed outline doubles its points each time, so 3 become 12. An open line needs at least 2
// points.
std::vector<vec4> Smoothed(std::vector<vec4> points, bool closed)
{
    for (int pass = 0; pass < 2; ++pass) {
        std::vector<vec4> finer;
        const size_t edges = points.size() - (closed ? 0 : 1);
        for (size_t i = 0; i < edges; ++i) {
            const vec4 from = points[i];
            const vec4 to = points[(i + 1) % points.size()];
            // The two ends of an open line stay where they are, so a curve starts and stops
            // exactly at its given points.
            finer.push_back(closed || i > 0 ? glm::mix(from, to, .25f) : from);
            finer.push_back(closed || i + 1 < edges ? glm::mix(from, to, .75f) : to);
        }
        points = std::move(finer);
    }
    return points;
}

} // namespace Baker
