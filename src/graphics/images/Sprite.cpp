/*
 * Wraps a whole texture, which must not be null, in a sprite of the same name.
 */
#include "graphics/images/Sprite.h"

namespace Engine {

std::shared_ptr<Sprite> Sprite::Whole(std::shared_ptr<Texture> texture)
{
    auto sprite = std::make_shared<Sprite>();
    sprite->name = texture->name;
    sprite->area = {0, 0, texture->Width(), texture->Height()};
    // Moved last, because the lines above still read it.
    sprite->texture = std::move(texture);
    return sprite;
}

} // namespace Engine
