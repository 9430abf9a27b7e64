#pragma once
// The pictures that a text can name: <sprite="currency" index=2> is the third sprite of this component on the built-in
// template "TextSprites/currency".

#include "engine/Asset.h"
#include "engine/scene/Component.h"

#include <vector>

namespace Engine {

struct Sprite;

class TextSprites : public Component
{
public:
    std::vector<AssetRef<Sprite>> sprites;

    // Null if there is no such sheet or picture.
    static std::shared_ptr<Sprite> Find(std::string_view sheet, int index);

    template <class F> static void Fields(F& f) { f("sprites", &TextSprites::sprites); }
};

} // namespace Engine
