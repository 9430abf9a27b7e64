#include "canvas/RoundedImage.h"

#include "engine/scene/ComponentClass.h"
#include "graphics/images/Sprite.h"

namespace Engine {

static const ComponentClasses<RoundedImage> roundedImageClasses;

void RoundedImage::BuildMesh(QuadMesh& mesh)
{
    const Sprite* shown = GetSprite().Get();
    const Rect area = GetRect().LocalRect();
    if (area.IsEmpty() || (GetSprite().IsSet() && !shown))
        return;

    const Rect uv = shown ? shown->Uv() : Rect();
    const glm::vec2 shape = shown ? shown->Size() : area.Size();
    const glm::vec2 covering = shape * std::max(area.width / shape.x, area.height / shape.y);

    // The image is made of strips, from the bottom up. `below` and `above` are the edges of a strip: x is how far the
    // edge is set in from both sides, y its height.
    glm::vec2 below(0);
    const auto addStripUpTo = [&](glm::vec2 above) {
        Quad& quad = mesh.Add({}, {}, shown ? shown->texture.get() : nullptr);
        quad.corners = {glm::vec2(area.x + below.x, below.y),
                        {area.x + above.x, above.y},
                        {area.Max().x - above.x, above.y},
                        {area.Max().x - below.x, below.y}};
        for (size_t i = 0; i < quad.uv.size(); ++i)
            quad.uv[i] = uv.Center() + (quad.corners[i] - area.Center()) / covering * uv.Size();
        below = above;
    };

    constexpr int STRIPS_IN_CORNER = 5;
    const auto onArc = [](int step) {
        return glm::vec2(std::cos(step * PI / 2 / STRIPS_IN_CORNER), std::sin(step * PI / 2 / STRIPS_IN_CORNER));
    };
    const float side = std::min(area.width, area.height);
    const float low = bottomRadius * side;
    const float high = topRadius * side;
    below = {low, area.y};
    for (int step = STRIPS_IN_CORNER - 1; step >= 0; --step)
        addStripUpTo(glm::vec2(0, area.y) + low * (1.f - onArc(step)));
    for (int step = 0; step <= STRIPS_IN_CORNER; ++step)
        addStripUpTo({high * (1 - onArc(step).x), area.Max().y - high * (1 - onArc(step).y)});
}

} // namespace Engine
