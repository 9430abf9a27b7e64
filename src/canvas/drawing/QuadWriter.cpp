/*
 * Maps quads into the space of the canvas and writes four vertices for each piece that the clip
 * leaves. The constructor works out once what the quads share: the tint, the surface pixel and
 * whether the whole graphic lies inside the clip. Write then passes a quad on whole, drops it or
 * hands it to WriteCut. It remembers the last plain colour although it is const, so calls to one
 * writer must not overlap.
 */
#include "canvas/drawing/QuadWriter.h"

namespace Engine {

namespace {

bool Encloses(const Rect& outer, glm::vec2 min, glm::vec2 max)
{
    return min.x >= outer.x && min.y >= outer.y && max.x <= outer.x + outer.width && max.y <= outer.y + outer.height;
}

} // namespace

// Keeps a reference to the state, which must outlive the writer. The bottom's alpha is multiplied
// by top.a, which already holds the state's alpha: with 0.5 for the graphic and 0.5 for the state,
// a bottom of alpha 1 ends at 0.25.
QuadWriter::QuadWriter(const Graphic& graphic, const CanvasState& state, const Rect& box)
    : state(state), area(graphic.builtFor), top(graphic.color.WithAlpha(graphic.color.a * state.alpha)),
      bottom(graphic.bottomColor ? graphic.bottomColor->WithAlpha(graphic.bottomColor->a * top.a) : top),
      surface(ToPixel(glm::vec4(std::max(graphic.grey, state.grey), graphic.additive, 0, 0))),
      hasGradient(top != bottom), isWhole(Encloses(state.clip, box.Min(), box.Max()))
{
}

Color QuadWriter::ColorOf(const Quad& quad, int corner) const
{
    const Color& own = corner == 1 || corner == 2 ? quad.top : quad.bottom;
    // The gradient spans the graphic's area, not the single quad, so it runs on across neighbours:
    // in an area from y 0 to 200, a corner at 50 gets a quarter of top.
    const Color tint = hasGradient ? Lerp(bottom, top, InverseLerp(area.y, area.Max().y, quad.corners[corner].y)) : top;
    return quad.tinted ? own * tint : own.WithAlpha(own.a * tint.a);
}

// Writes only the members that the canvas's shader reads.
inline void QuadWriter::Put(Vertex& vertex, glm::vec2 position, glm::vec2 uv, Pixel color) const
{
    vertex.position = {position, 0};
    vertex.uv = uv;
    vertex.color = color;
    vertex.surface = surface;
}

Vertex* QuadWriter::Write(const Quad& quad, Vertex* out) const
{
    const Affine& map = state.toCanvas;
    const std::array points{map(quad.corners[0]), map(quad.corners[1]), map(quad.corners[2]), map(quad.corners[3])};
    if (!isWhole) {
        const glm::vec2 min = glm::min(glm::min(points[0], points[1]), glm::min(points[2], points[3]));
        const glm::vec2 max = glm::max(glm::max(points[0], points[1]), glm::max(points[2], points[3]));
        if (!state.clip.Overlaps(Rect::Between(min, max)))
            return out;
        if (!Encloses(state.clip, min, max))
            return WriteCut(quad, out);
    }

    const bool isEven = !hasGradient && quad.top == quad.bottom;
    if (isEven && (quad.top != lastColor || quad.tinted != lastTinted)) {
        lastColor = quad.top;
        lastTinted = quad.tinted;
        lastPixel = ToPixel(ColorOf(quad, 0));
    }
    for (int i = 0; i < 4; i++)
        Put(*out++, points[i], quad.uv[i], isEven ? lastPixel : ToPixel(ColorOf(quad, i)));
    return out;
}

Vertex* QuadWriter::WriteCut(const Quad& quad, Vertex* out) const
{
    // The quad's four corners, and at most one more for each of the four edges of the clip.
    constexpr int MAX_CORNERS = 2 + 2 * MAX_PIECES;
    std::array<Corner, MAX_CORNERS> first, second;
    Corner *from = first.data(), *to = second.data();
    int count = 4;
    for (int i = 0; i < count; i++)
        from[i] = {state.toCanvas(quad.corners[i]), quad.uv[i], ColorOf(quad, i)};

    for (int edge = 0; edge < 4; edge++) {
        const int axis = edge % 2;
        const float limit = edge < 2 ? state.clip.Min()[axis] : state.clip.Max()[axis];
        const auto depth = [&](const Corner& corner) { return (corner.position[axis] - limit) * (edge < 2 ? 1 : -1); };
        int kept = 0;
        for (int i = 0; i < count; i++) {
            const Corner &a = from[i], &b = from[i + 1 < count ? i + 1 : 0];
            if (depth(a) >= 0 && kept < MAX_CORNERS)
                to[kept++] = a;
            // A corner exactly on the edge gives a product of 0, so it is kept once and not added
            // again as a crossing. Depths of 3 and -1 cross at t = 0.75.
            if (depth(a) * depth(b) < 0 && kept < MAX_CORNERS) {
                const float t = depth(a) / (depth(a) - depth(b));
                to[kept++] = {Lerp(a.position, b.position, t), Lerp(a.uv, b.uv, t), Lerp(a.color, b.color, t)};
            }
        }
        std::swap(from, to);
        count = kept;
    }

    // Fans the polygon out from corner 0. Five corners give the pieces 0 1 2 3 and 0 3 4 4, where
    // the last corner is doubled to fill the fourth vertex.
    for (int next = 1; next + 1 < count; next += 2)
        for (const int i : {0, next, next + 1, std::min(next + 2, count - 1)})
            Put(*out++, from[i].position, from[i].uv, ToPixel(from[i].color));
    return out;
}

} // namespace Engine
