/*
 * Holds a texture's pixels in memory and notes which rows have changed since they were last sent.
 * Cube textures use the same storage, with their faces stacked in one tall picture.
 */
#include "graphics/images/Texture.h"

namespace Engine {

Texture::Texture(Picture picture, std::string name) : size(picture.width, picture.height), picture(std::move(picture))
{
    this->name = std::move(name);
}

const std::shared_ptr<Texture>& Texture::White()
{
    static const auto white = std::make_shared<Texture>(Picture(1, 1, Pixel(255)), "white");
    return white;
}

const std::shared_ptr<Texture>& Texture::WhiteCube()
{
    const Picture& white = White()->Pixels();
    static const auto cube = Cube({white, white, white, white, white, white});
    return cube;
}

std::shared_ptr<Texture> Texture::Cube(const std::array<Picture, 6>& faces)
{
    const int side = faces[0].width;
    Picture stacked(side, side * 6);
    for (int face = 0; face < 6; ++face)
        stacked.Paste(faces[face], 0, face * side);
    auto texture = std::make_shared<Texture>(std::move(stacked));
    // The size is that of one face, while the picture is six times as high. With a side of 64,
    // face 2 begins at row 128.
    texture->size = {side, side};
    texture->cube = true;
    return texture;
}

void Texture::Write(const Picture& part, int x, int y)
{
    picture.Paste(part, x, y);
    const int first = std::clamp(y, 0, picture.height);
    const int end = std::clamp(y + part.height, 0, picture.height);
    // An empty range means that nothing is pending. Otherwise the range grows to span both writes:
    // rows 10 to 20 and then 40 to 50 become 10 to 50.
    firstChangedRow = firstChangedRow < endOfChangedRows ? std::min(firstChangedRow, first) : first;
    endOfChangedRows = std::max(endOfChangedRows, end);
}

Rect Texture::UvOf(const PixelArea& area) const
{
    const glm::vec2 whole = glm::max(size, 1);
    // Areas count from the top, texture coordinates from the bottom. In a texture 100 high, an
    // area at y = 10 with height 20 runs from 0.7 to 0.9.
    return Rect::Between(glm::vec2(area.x, size.y - area.y - area.height) / whole,
                         glm::vec2(area.x + area.width, size.y - area.y) / whole);
}

} // namespace Engine
