/*
 * Finds a picture by its index in the TextSprites component at the root of the sheet's template.
 */
#include "canvas/text/TextSprites.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/Template.h"
#include "graphics/images/Sprite.h"

namespace Engine {

static const ComponentClasses<TextSprites> textSpritesClasses;

std::shared_ptr<Sprite> TextSprites::Find(std::string_view sheet, int index)
{
    const AssetRef<Template> source(fmt::format("textsprites/{}", sheet));
    const auto* list = source ? source.Get()->Root().Get<TextSprites>() : nullptr;
    // With three sprites, only 0 to 2 give a picture.
    return list && index >= 0 && index < std::ssize(list->sprites) ? list->sprites[index].Shared() : nullptr;
}

} // namespace Engine
