/*
 * Turns the distance function of a part into a triangle mesh, and can reduce that mesh.
 * FindSurface chooses the cell size, lets SurfaceNet build points and triangles, and then has
 * ApplyPaints cut them along the paints' areas. From then on `paints` runs parallel to `points`,
 * which Thin relies on. Thin keeps the triangles that Simplified returns and drops the points that
 * these no longer use.
 */
#include "baker/Surface.h"

#include <meshoptimizer.h>

#include <algorithm>
#include <unordered_map>

namespace Baker {
namespace {

constexpr int BLOCK_CELLS = 4;
constexpr float FEWEST_CELLS = 40; // along a part's longest side, if `fineness` is 1
constexpr float MOST_CELLS = 130;

// Makes a mesh by the method "surface nets": one point in each cell that the surface crosses, one quad for each edge of
// a cell that the surface crosses. Distances are only measured in the blocks of cells near the surface.
class SurfaceNet
{
public:
    // Keeps a reference to the solid, and Find keeps pointers to its shapes, so the solid must
    // outlive this object unchanged. The grid begins 1.37 cells below the extent and ends at least
    // 2 cells above it.
    SurfaceNet(const Solid& solid, float cell) : solid(solid), cell(cell)
    {
        const Bounds extent = solid.Extent();
        corner = extent.low - cell * 1.37f; // not a round number, so that flat sides aren't exactly on the grid
        cells = glm::ivec3(glm::ceil((extent.high - corner) / cell)) + 2;
    }

    Surface Find()
    {
        std::vector<const Shape*> shapes;
        for (const Shape& shape : solid.shapes)
            shapes.push_back(&shape);
        // The span is BLOCK_CELLS times a power of two, so that halving it in Search ends exactly
        // at a block: 50 cells give a span of 64, then 32, 16, 8, 4.
        int span = BLOCK_CELLS;
        while (span < std::max({cells.x, cells.y, cells.z}))
            span *= 2;
        Search({0, 0, 0}, span, shapes);
        // Quads must wait until the search is over, since the four cells around an edge can lie in
        // different blocks. Find moves the surface out, so it can be called only once.
        for (const Crossing& crossing : crossings)
            AddQuad(crossing);
        surface.cell = cell;
        return std::move(surface);
    }

private:
    struct Crossing
    {
        glm::ivec3 at;
        int axis;
        bool leaves; // true if the edge, along the axis, runs from inside to outside
    };

    glm::vec3 Position(glm::vec3 at) const { return corner + at * cell; }
    // The keys are distinct as long as each coordinate is from 0 to 1023.
    static int Key(glm::ivec3 at) { return at.x + at.y * 1024 + at.z * 1024 * 1024; }
    // Bits 0, 1 and 2 of the index stand for x, y and z: corner 5 is (1, 0, 1).
    static glm::ivec3 CubeCorner(int index) { return {index & 1, index >> 1 & 1, index >> 2}; }

    void Search(glm::ivec3 from, int span, const std::vector<const Shape*>& among)
    {
        // The first cube can be larger than the grid, so cubes that begin beyond it are skipped.
        if (glm::any(glm::greaterThanEqual(from, cells)))
            return;
        const glm::vec3 middle = Position(glm::vec3(from) + span * .5f);
        // Half the diagonal of a cube is .866 of its side, so this ball contains the whole cube.
        // For a block of 4 cells, the test below skips it if its middle is more than about 5.9
        // cells outside or 10.4 cells inside.
        const float radius = span * cell * .87f;
        const std::vector<const Shape*> near = solid.Near(middle, radius + cell, among);
        // The margins are wide, since Distance returns too much for flat ellipsoids and reliefs, mostly on the inside.
        const float distance = solid.Distance(middle, near);
        if (distance > radius * 1.7f || distance < radius * -3)
            return;
        if (span == BLOCK_CELLS)
            return MeshBlock(from, near);
        // Each level passes on only the shapes near its cube, so the lists can shrink on the way
        // down.
        for (int i = 0; i < 8; ++i)
            Search(from + CubeCorner(i) * (span / 2), span / 2, near);
    }

    void MeshBlock(glm::ivec3 from, const std::vector<const Shape*>& near)
    {
        // Four cells in a row have five corners. Measuring the corners once for the block takes
        // 125 distances instead of 8 for each of 64 cells.
        constexpr int SIDE = BLOCK_CELLS + 1;
        float distances[SIDE][SIDE][SIDE];
        for (int i = 0; i < SIDE * SIDE * SIDE; ++i) {
            const glm::ivec3 at(i % SIDE, i / SIDE % SIDE, i / (SIDE * SIDE));
            distances[at.z][at.y][at.x] = solid.Distance(Position(from + at), near);
        }
        for (int i = 0; i < BLOCK_CELLS * BLOCK_CELLS * BLOCK_CELLS; ++i) {
            const glm::ivec3 at(i % BLOCK_CELLS, i / BLOCK_CELLS % BLOCK_CELLS, i / (BLOCK_CELLS * BLOCK_CELLS));
            float corners[8];
            int inside = 0;
            for (int c = 0; c < 8; ++c) {
                const glm::ivec3 p = at + CubeCorner(c);
                corners[c] = distances[p.z][p.y][p.x];
                inside += corners[c] < 0;
            }
            // With 0 or 8 corners inside, the surface crosses no edge of the cell.
            if (inside % 8 != 0)
                MeshCell(from + at, corners, near);
        }
    }

    void MeshCell(glm::ivec3 at, const float (&corners)[8], const std::vector<const Shape*>& near)
    {
        glm::vec3 sum(0);
        glm::vec3 slope(0);
        float count = 0;
        for (int c = 0; c < 8; ++c) {
            for (int axis = 0; axis < 3; ++axis) {
                // If the corner already has this axis' bit, `other` is the same corner and adds
                // nothing. So each of the 12 edges counts once.
                const int other = c | 1 << axis;
                slope[axis] += corners[other] - corners[c];
                if ((corners[c] < 0) == (corners[other] < 0))
                    continue;
                glm::vec3 crossing = CubeCorner(c);
                // Where the distance would be 0 if it changed evenly: corners of -1 and 3 give
                // .25. The signs differ, so the divisor can't be 0.
                crossing[axis] = corners[c] / (corners[c] - corners[other]);
                sum += crossing;
                ++count;
                // Up to four cells share an edge. Only the cell in which it starts at corner 0
                // records it, which gives one quad for each edge.
                if (c == 0)
                    crossings.push_back({at, axis, corners[0] < 0});
            }
        }
        // The mean of the crossings lies inside a curved surface; one step along the slope moves it to the surface.
        glm::vec3 point = Position(glm::vec3(at) + sum / count);
        // The slope points outwards, so a negative distance moves the point out and a positive one
        // moves it in. The limit of half a cell keeps a wrong distance from throwing the point far
        // away.
        if (const float steepness = glm::length(slope); steepness > 0)
            point -= slope / steepness * std::clamp(solid.Distance(point, near), -cell * .5f, cell * .5f);
        pointOfCell[Key(at)] = unsigned(surface.points.size());
        surface.points.push_back(point);
    }

    void AddQuad(const Crossing& crossing)
    {
        // The quad joins the cells around the edge. Swapping u and v reverses its direction, so
        // that the triangles run counterclockwise seen from outside, whichever way the edge
        // crosses the surface.
        glm::ivec3 u(0), v(0);
        u[(crossing.axis + (crossing.leaves ? 1 : 2)) % 3] = 1;
        v[(crossing.axis + (crossing.leaves ? 2 : 1)) % 3] = 1;
        unsigned quad[4];
        int count = 0;
        for (const glm::ivec3 at : {crossing.at, crossing.at - u, crossing.at - u - v, crossing.at - v}) {
            const auto found = pointOfCell.find(Key(at));
            if (found == pointOfCell.end())
                return;
            quad[count++] = found->second;
        }
        surface.indices.insert(surface.indices.end(), {quad[0], quad[1], quad[2], quad[0], quad[2], quad[3]});
    }

    const Solid& solid;
    const float cell;
    glm::vec3 corner;
    glm::ivec3 cells;
    std::unordered_map<int, unsigned> pointOfCell;
    std::vector<Crossing> crossings;
    Surface surface;
};

// Cuts the triangles along the edge of an area, and marks those inside the area with the paint's number.
void CutAlong(Surface& surface, std::vector<int>& paintOfTriangle, const Solid& area, int paint)
{
    std::vector<float> distances;
    for (const glm::vec3 point : surface.points)
        distances.push_back(area.Distance(point));
    // Neighbouring triangles share the point at which their common edge is cut, or the mesh would
    // tear. The sorted pair finds it from either side.
    std::map<std::pair<unsigned, unsigned>, unsigned> cuts;
    const auto cut = [&](unsigned a, unsigned b) {
        const auto [entry, added] = cuts.emplace(std::minmax(a, b), unsigned(surface.points.size()));
        // The limits keep the cut away from the ends of the edge, where it would make triangles
        // with almost no area.
        if (added)
            surface.points.push_back(glm::mix(surface.points[a], surface.points[b],
                                              std::clamp(distances[a] / (distances[a] - distances[b]), .02f, .98f)));
        return entry->second;
    };

    std::vector<unsigned> indices;
    std::vector<int> paints;
    for (size_t triangle = 0; triangle < paintOfTriangle.size(); ++triangle) {
        // `deciding` must be one of the old points, since cut points have no entry in `distances`.
        const auto add = [&](unsigned a, unsigned b, unsigned c, unsigned deciding) {
            indices.insert(indices.end(), {a, b, c});
            paints.push_back(distances[deciding] < 0 ? paint : paintOfTriangle[triangle]);
        };
        unsigned* p = &surface.indices[triangle * 3];
        const auto sameSide = [&](int i, int j) { return (distances[p[i]] < 0) == (distances[p[j]] < 0); };
        if (sameSide(0, 1) && sameSide(0, 2)) {
            add(p[0], p[1], p[2], p[0]);
            continue;
        }
        // Turns the triangle until p[0] is the corner that is alone on its side. Rotating, unlike
        // swapping, keeps the direction of the triangle.
        while (!sameSide(1, 2))
            std::rotate(p, p + 1, p + 3);
        const unsigned first = cut(p[0], p[1]);
        const unsigned second = cut(p[0], p[2]);
        // The lone corner keeps a small triangle, and the four-sided rest is divided into two,
        // which take their side from p[1].
        add(p[0], first, second, p[0]);
        add(first, p[1], p[2], p[1]);
        add(first, p[2], second, p[1]);
    }
    surface.indices = std::move(indices);
    paintOfTriangle = std::move(paints);
}

void ApplyPaints(Surface& surface, const std::vector<Paint>& paints)
{
    // -1 means no paint. Where areas overlap, the later paint wins, because each cut overwrites
    // the numbers inside its area. Paints with a fade cut nothing here.
    std::vector<int> paintOfTriangle(surface.indices.size() / 3, -1);
    for (size_t i = 0; i < paints.size(); ++i)
        if (paints[i].fade <= 0)
            CutAlong(surface, paintOfTriangle, paints[i].area, int(i));

    constexpr int UNCLAIMED = -2;
    surface.paints.assign(surface.points.size(), UNCLAIMED);
    // A point has only one paint, so where paints meet it is doubled. If point 7 already has paint
    // -1, the first triangle of paint 2 there makes a copy, and later ones of paint 2 use the same
    // copy.
    std::map<std::pair<unsigned, int>, unsigned> doubles;
    for (size_t i = 0; i < surface.indices.size(); ++i) {
        unsigned& index = surface.indices[i];
        const int paint = paintOfTriangle[i / 3];
        if (surface.paints[index] == UNCLAIMED)
            surface.paints[index] = paint;
        if (surface.paints[index] == paint)
            continue;
        const auto [entry, added] = doubles.emplace(std::pair(index, paint), unsigned(surface.points.size()));
        if (added) {
            surface.points.push_back(glm::vec3(surface.points[index]));
            surface.paints.push_back(paint);
        }
        index = entry->second;
    }
}

} // namespace

Surface FindSurface(const Part& part, float fineness)
{
    const Bounds extent = part.solid.Extent();
    const glm::vec3 sides = extent.high - extent.low;
    const float longest = std::max({sides.x, sides.y, sides.z});
    float thickness = part.solid.Thickness();
    for (const Paint& paint : part.paints)
        thickness = std::min({thickness, paint.area.Thickness(), longest / 30});
    // Half the thickness makes a cell, within limits. With a longest side of 6 and a fineness of
    // 1, a thickness of .2 gives .1, while .5 gives .25, which is cut to 6 / 40 = .15. The
    // fineness must be above 0 and at most 3.25, or the lower limit would exceed the upper one.
    const float cell =
        std::clamp(thickness * .5f / fineness, longest / MOST_CELLS, longest / (FEWEST_CELLS * fineness));

    Surface surface = SurfaceNet(part.solid, cell).Find();
    if (surface.indices.empty())
        Statement{part.place}.Fail("nothing is left of this part");
    ApplyPaints(surface, part.paints);
    for (const glm::vec3 point : surface.points)
        surface.bounds.Add(point);
    return surface;
}

std::vector<unsigned> Simplified(const Surface& surface, float error)
{
    std::vector<unsigned> indices(surface.indices.size());
    if (indices.empty())
        return indices;
    const float* points = &surface.points[0].x;
    const float extent = meshopt_simplifyScale(points, surface.points.size(), sizeof(glm::vec3));
    // The target of 0 indices leaves the error as the only limit. meshoptimizer expects it
    // relative to the mesh's extent: .01 on an extent of 2 becomes .005. The result still refers
    // to the surface's own points.
    indices.resize(meshopt_simplify(indices.data(), surface.indices.data(), indices.size(), points,
                                    surface.points.size(), sizeof(glm::vec3), 0, error / extent, 0, nullptr));
    return indices;
}

void Thin(Surface& surface, float error)
{
    // The old bounds still hold, since simplifying only picks from the existing points.
    Surface thinned{.indices = Simplified(surface, error), .cell = surface.cell, .bounds = surface.bounds};
    std::vector<int> renumbered(surface.points.size(), -1);
    for (unsigned& index : thinned.indices) {
        // Points are numbered in the order in which triangles first use them, and each takes its
        // paint along.
        if (renumbered[index] < 0) {
            renumbered[index] = int(thinned.points.size());
            thinned.points.push_back(surface.points[index]);
            thinned.paints.push_back(surface.paints[index]);
        }
        index = renumbered[index];
    }
    surface = std::move(thinned);
}

} // namespace Baker
