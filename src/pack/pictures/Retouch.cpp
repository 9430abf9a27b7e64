/*
 * Composes a picture from layers on an Easel, from back to front: backdrop, shadow, edge and
 * finally the photograph, each covering what lies below by its opacity. Layers are functions from
 * a pixel's position to a colour, which Paint blends in. Colours stay premultiplied until Finish
 * divides the alpha out again.
 */
#include "pack/pictures/Retouch.h"

#include <random>

namespace Pack {
namespace {

using glm::vec2;
using glm::vec3;
using glm::vec4;

// A picture to paint on, whose colours are multiplied by their alpha.
class Easel
{
public:
    explicit Easel(glm::ivec2 size) : size(size), pixels(static_cast<size_t>(size.x) * size.y, vec4(0)) {}

    // Paints a square around the centre. `colourAt` gives the colour of each pixel, not premultiplied.
    template <class ColourAt> void Paint(vec2 centre, float reach, const ColourAt& colourAt)
    {
        // Clips the square to the picture, with `to` exclusive: centre 10 and reach 3 give pixels
        // 7 to 13. A square wholly outside gives an empty loop.
        const glm::ivec2 from = glm::max(centre - reach, 0.f);
        const glm::ivec2 to = glm::min(centre + reach + 1.f, vec2(size));
        for (int y = from.y; y < to.y; ++y)
            for (int x = from.x; x < to.x; ++x) {
                const vec4 colour = colourAt(glm::ivec2(x, y));
                vec4& pixel = pixels[y * size.x + x];
                // Mixing towards alpha 1 keeps the result premultiplied: two layers of opacity 0.5
                // on an empty pixel give alpha 0.5, then 0.75. Opacities may come in below 0 or
                // above 1, so they are clamped.
                pixel = glm::mix(pixel, vec4(vec3(colour), 1), glm::clamp(colour.a, 0.f, 1.f));
            }
    }

    // From the corner, the sum of both sides reaches across the whole picture.
    template <class ColourAt> void PaintAll(const ColourAt& colourAt) { Paint({0, 0}, size.x + size.y, colourAt); }

    void Glow(vec2 centre, float radius, vec3 colour, float strength)
    {
        Paint(centre, radius, [&](vec2 at) {
            // The square's corners lie beyond the radius, where the power of a negative number
            // would be NaN. Halfway out, about 0.38 of the strength is left.
            return vec4(colour, strength * std::pow(std::max(1 - glm::distance(at, centre) / radius, 0.f), 1.4f));
        });
    }

    // The angle is in radians, clockwise from straight up.
    void Leaf(vec2 foot, float length, float angle, vec4 colour)
    {
        // y grows downwards, so angle 0 points to (0, -1) and a quarter turn to (1, 0).
        const vec2 along(std::sin(angle), -std::cos(angle));
        Paint(foot + along * length * 0.5f, length * 0.6f, [&](vec2 at) {
            const float share = glm::dot(at - foot, along) / length;
            const float aside = std::abs(glm::dot(at - foot, vec2(-along.y, along.x)));
            // The leaf's half width is 0 at the foot and the tip and largest in the middle: 22.5
            // pixels for a length of 100. Subtracting the distance from the axis leaves an edge
            // that fades over about one pixel.
            return vec4(vec3(colour), colour.a * glm::clamp(share * (1 - share) * length * 0.9f - aside, 0.f, 1.f));
        });
    }

    Engine::Picture Finish() const
    {
        Engine::Picture picture(size.x, size.y);
        std::ranges::transform(pixels, picture.pixels.begin(), [](vec4 pixel) {
            // The lower limit avoids dividing by zero where nothing was painted.
            return Engine::ToPixel(vec4(vec3(pixel) / std::max(pixel.a, 1e-4f), pixel.a));
        });
        return picture;
    }

private:
    glm::ivec2 size;
    std::vector<vec4> pixels;
};

float OpacityAt(const Engine::Picture& picture, glm::ivec2 at)
{
    // Outside the picture all is transparent, so the shadow and the edge can sample past its
    // sides.
    return at.x < 0 || at.y < 0 || at.x >= picture.width || at.y >= picture.height ? 0
                                                                                   : picture.At(at.x, at.y).a / 255.f;
}

// The leaves and fireflies differ from picture to picture, but are the same for a name at every build.
void PaintBackdrop(Easel& easel, const Baker::Shot& shot)
{
    std::seed_seq seed(shot.name.begin(), shot.name.end());
    std::mt19937 generator(seed);
    // The standard fixes the generator's numbers but not those of its distributions, so the
    // scaling is done by hand. 24 bits fit a float exactly, and the share stays below 1.
    const auto random = [&](float least, float most) { return glm::mix(least, most, (generator() >> 8) / 16777216.f); };
    const vec2 size = shot.size;
    const float unit = std::sqrt(size.x * size.y);
    const auto [glow, depth, isSky] = *shot.backdrop;

    easel.PaintAll([depth = depth](vec2) { return vec4(depth, 1); });
    easel.Glow(size * vec2(0.5f, 0.4f), unit * 0.95f, glow, 1);
    easel.Glow(size * vec2(0.5f, 0.4f), unit * 0.6f, glow, 0.7f);
    for (int i = 0; i < (isSky ? 0 : 18); ++i) {
        const float side = i % 2 ? 1 : -1;
        // Odd leaves stand near the left side and lean right, even ones the reverse. The braces
        // matter here and for the fireflies: they fix the order of the random calls, which
        // parentheses would leave open.
        const vec2 foot{0.5f - side * random(0.42f, 0.56f), random(0.45f, 1.15f)};
        const float length = random(0.22f, 0.4f) * unit;
        easel.Leaf(foot * size, length, side * random(0, 0.7f), vec4(depth * (1 - i / 60.f), 0.55f));
    }
    for (int i = 0; i < 14; ++i) {
        const vec2 centre = size * vec2{random(0, 1), random(0, 0.7f)};
        // The limit keeps fireflies at a radius of 6 to 16 pixels in large pictures.
        const float radius = random(0.015f, 0.04f) * std::min(unit, 400.f);
        easel.Glow(centre, radius, {1, 1, 0.82f}, 0.5f);
        // The strength above 1 is clipped, which makes the core solid to about a fifth of its
        // radius.
        easel.Glow(centre, radius * 0.35f, {1, 1, 0.95f}, 1.4f);
    }
}

// A soft shadow lifts the figure off its backdrop.
void PaintDropShadow(Easel& easel, const Engine::Picture& figure)
{
    constexpr int BLUR = 3;
    // The 7 x 7 samples lie a step apart, so a figure 1200 pixels high is blurred over 30 pixels
    // each way. Below 120 pixels the step would be 0 and nothing would blur.
    const int step = std::max(figure.height / 120, 1);
    easel.PaintAll([&](glm::ivec2 at) {
        float sum = 0;
        for (int y = -BLUR; y <= BLUR; ++y)
            for (int x = -BLUR; x <= BLUR; ++x)
                sum += OpacityAt(figure, at + glm::ivec2(x - 1, y - 2) * step);
        return vec4(0.08f, 0.03f, 0.16f, 0.4f * sum / ((2 * BLUR + 1) * (2 * BLUR + 1)));
    });
}

void PaintEdge(Easel& easel, const Engine::Picture& figure, vec3 colour, float width)
{
    const int reach = static_cast<int>(std::ceil(width));
    easel.PaintAll([&](glm::ivec2 at) {
        float opacity = OpacityAt(figure, at);
        for (int y = -reach; y <= reach && opacity < 1; ++y)
            for (int x = -reach; x <= reach; ++x)
                if (const float there = OpacityAt(figure, at + glm::ivec2(x, y)); there > 0)
                    opacity = std::max(opacity, there + width - glm::length(vec2(x, y)));
        return vec4(colour, opacity);
    });
}

} // namespace

Engine::Picture Retouched(const Engine::Picture& photograph, const Baker::Shot& shot)
{
    Easel easel(shot.size);
    if (shot.backdrop) {
        PaintBackdrop(easel, shot);
        if (!shot.backdrop->isSky)
            PaintDropShadow(easel, photograph);
    }
    if (shot.edgeWidth > 0)
        PaintEdge(easel, photograph, shot.edgeColour, shot.edgeWidth);
    // Reads the photograph at each position of shot.size, so it must be at least that large.
    easel.PaintAll([&](glm::ivec2 at) { return vec4(photograph.At(at.x, at.y)) / 255.f; });
    return easel.Finish();
}

} // namespace Pack
