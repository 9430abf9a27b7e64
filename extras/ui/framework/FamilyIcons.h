#pragma once
// The icons of the families into which our other games sort the properties of units. A family's icon is the template
// "PropertyIcons/FAMILY". GetIcon and GetModifier return an empty reference if there is no such picture.

#include "engine/Asset.h"
#include "engine/scene/SceneObject.h"

#include <string_view>

namespace Engine {
struct Sprite;
}

namespace Tzor::Trevane::UI::FamilyIcons {

Engine::AssetRef<Engine::Sprite> GetIcon(std::string_view family);
Engine::AssetRef<Engine::Sprite> GetModifier(std::string_view family); // the mark on top of the icon

// Creates the family's icon, or else "PropertyIcons/placeholder", as the parent's first child. Null if neither exists.
Engine::SceneObject* CreatePropertyIcon(std::string_view family, Engine::SceneObject* parent);

} // namespace Tzor::Trevane::UI::FamilyIcons
