#pragma once
// The pictures of a family of properties, by its id. Each is empty if the family's template hasn't got it.

#include "engine/Asset.h"

#include <string_view>

namespace Engine {
struct Sprite;
}

namespace Tzor::Trevane::UI::FamilyIcons {

Engine::AssetRef<Engine::Sprite> GetIcon(std::string_view family);
Engine::AssetRef<Engine::Sprite> GetModifier(std::string_view family); // the mark that lies on the icon

} // namespace Tzor::Trevane::UI::FamilyIcons
