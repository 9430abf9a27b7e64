#pragma once
// An image that is coloured by a gradient across its rectangle. The template sets it up; it is worked out whenever the
// mesh is built. For two colours from top to bottom any graphic's `bottomColor` is enough.

#include "animation/Gradient.h"
#include "canvas/Image.h"

namespace Quib::UI {

enum class GradientType
{
    HORIZONTAL, // from left to right
    VERTICAL,   // from the bottom to the top
    RADIAL,     // from the middle outwards
    DIAMOND,
};
JSON_ENUM(GradientType, HORIZONTAL, VERTICAL, RADIAL, DIAMOND)

// How the gradient is combined with the image's own colour.
enum class GradientBlend
{
    OVERRIDE,
    ADD,
    MULTIPLY,
};
JSON_ENUM(GradientBlend, OVERRIDE, ADD, MULTIPLY)

class Gradient : public Engine::Image
{
public:
    GradientType gradientType = GradientType::HORIZONTAL;
    GradientBlend blend = GradientBlend::MULTIPLY;
    bool subdivide = true; // false: each quad of the image just blends the colours at its two ends
    float offset = 0;      // moves the gradient towards its end, as a share of its length
    float zoom = 1;        // stretches the gradient: a straight one about its middle, the others about their start
    Engine::Gradient gradient;

    template <class F> static void Fields(F& f)
    {
        Image::Fields(f);
        f("gradientType", &Gradient::gradientType);
        f("blend", &Gradient::blend);
        f("subdivide", &Gradient::subdivide);
        f("offset", &Gradient::offset);
        f("zoom", &Gradient::zoom);
        f("gradient", &Gradient::gradient);
    }

protected:
    void BuildMesh(Engine::QuadMesh& mesh) override;

private:
    bool IsStraight() const { return gradientType <= GradientType::VERTICAL; }
    float TimeAt(glm::vec2 point) const;
    Engine::Color ColorAt(glm::vec2 point, const Engine::Color& own) const;
    std::vector<float> RowsOf(const Engine::Quad& quad) const;
};

} // namespace Quib::UI
