#pragma once
// A named piece of a texture, usually of an atlas page. Shared by all that show it.

#include "graphics/images/Texture.h"

namespace Engine {

struct Sprite : Asset
{
    static constexpr std::string_view KIND = "sprite";

    std::shared_ptr<Texture> texture; // never null
    PixelArea area;
    glm::vec2 pivot{0.5f, 0.5f};  // 0 to 1 from the bottom left
    glm::vec4 border{0, 0, 0, 0}; // the pixels that slicing doesn't stretch: left, bottom, right, top
    float bleed = 0;         // how many pixels on every side, such as a shadow's, are drawn outside of the rectangle
    float pixelsPerUnit = 1; // 3 for art drawn at three times its size on the canvas

    static std::shared_ptr<Sprite> Whole(std::shared_ptr<Texture> texture);

    Rect Uv() const { return texture->UvOf(area); }
    // In units, without bleed.
    glm::vec2 Size() const { return (glm::vec2(area.width, area.height) - 2 * bleed) / pixelsPerUnit; }
};

} // namespace Engine
