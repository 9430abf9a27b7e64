#include "chat/kit/widgets/Gradient.h"

#include "engine/scene/ComponentClass.h"

#include <algorithm>

namespace Quib::UI {

namespace {

const Engine::ComponentClasses<Gradient> gradientClasses;

constexpr int ROUND_GRADIENT_CELLS = 24; // along each side of a quad

// Interpolates between the corners of a quad. `across` and `up` run from 0 to 1.
glm::vec2 WithinCorners(const std::array<glm::vec2, 4>& corners, float across, float up)
{
    return glm::mix(glm::mix(corners[0], corners[3], across), glm::mix(corners[1], corners[2], across), up);
}

} // namespace

// A quad has only two colours: one for its lower and one for its upper edge. So each quad is turned until the gradient
// runs from its lower to its upper edge, and is cut into rows. A round gradient needs columns as well.
void Gradient::BuildMesh(Engine::QuadMesh& mesh)
{
    Image::BuildMesh(mesh);
    const int columns = subdivide && !IsStraight() ? ROUND_GRADIENT_CELLS : 1;
    for (Engine::Quad whole : std::exchange(mesh.quads, {})) {
        if (gradientType == GradientType::HORIZONTAL)
            for (auto* points : {&whole.corners, &whole.uv})
                std::rotate(points->begin(), points->begin() + 1, points->end());
        const std::vector<float> rows = RowsOf(whole);
        for (size_t row = 1; row < rows.size(); ++row) {
            for (int column = 0; column < columns; ++column) {
                const float left = static_cast<float>(column) / columns, right = left + 1.f / columns;
                const auto cut = [&](const auto& points) {
                    return std::array{WithinCorners(points, left, rows[row - 1]),
                                      WithinCorners(points, left, rows[row]), WithinCorners(points, right, rows[row]),
                                      WithinCorners(points, right, rows[row - 1])};
                };
                Engine::Quad& cell = mesh.quads.emplace_back(whole);
                cell.corners = cut(whole.corners);
                cell.uv = cut(whole.uv);
                cell.bottom = ColorAt(WithinCorners(cell.corners, 0.5f, 0), whole.bottom);
                cell.top = ColorAt(WithinCorners(cell.corners, 0.5f, 1), whole.top);
                cell.tinted = blend == GradientBlend::MULTIPLY;
            }
        }
    }
}

// Where the rows begin and end, from 0 to 1. The rows of a straight gradient meet at the gradient's keys.
std::vector<float> Gradient::RowsOf(const Engine::Quad& quad) const
{
    std::vector<float> rows{0, 1};
    const float from = TimeAt(quad.corners[0]), to = TimeAt(quad.corners[1]);
    const auto cutAt = [&](const auto& key) {
        if (key.time > from && key.time < to)
            rows.push_back((key.time - from) / (to - from));
    };
    if (subdivide && IsStraight()) {
        std::ranges::for_each(gradient.colorKeys, cutAt);
        std::ranges::for_each(gradient.alphaKeys, cutAt);
    } else if (subdivide) {
        for (int row = 1; row < ROUND_GRADIENT_CELLS; ++row)
            rows.push_back(static_cast<float>(row) / ROUND_GRADIENT_CELLS);
    }
    std::ranges::sort(rows);
    rows.erase(std::unique(rows.begin(), rows.end()), rows.end());
    return rows;
}

float Gradient::TimeAt(glm::vec2 point) const
{
    constexpr float TINY = 0.001f;
    const Engine::Rect area = GetRect().LocalRect();
    const glm::vec2 place =
        ((point - area.Min()) / glm::max(area.Max() - area.Min(), TINY) - 0.5f) / std::max(zoom, TINY);
    const std::array byType{place.x + 0.5f, place.y + 0.5f, 2 * glm::length(place),
                            2 * (std::abs(place.x) + std::abs(place.y))};
    return byType[static_cast<size_t>(gradientType)] - offset;
}

// The canvas always applies the alpha of GetColor(), but its colour only for MULTIPLY. So ADD includes the colour here.
Engine::Color Gradient::ColorAt(glm::vec2 point, const Engine::Color& own) const
{
    const Engine::Color color = gradient.Evaluate(TimeAt(point));
    if (blend != GradientBlend::ADD)
        return blend == GradientBlend::MULTIPLY ? own * color : color;
    const Engine::Color base = own * GetColor();
    return {std::min(base.r + color.r, 1.f), std::min(base.g + color.g, 1.f), std::min(base.b + color.b, 1.f), own.a};
}

} // namespace Quib::UI
