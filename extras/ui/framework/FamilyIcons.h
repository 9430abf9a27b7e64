#pragma once
// The pictures of the families to which units' properties belong, from the templates "PropertyIcons/FAMILY". This
// game's units have none. If a template lacks a picture, the reference is empty.

#include "engine/Asset.h"
#include "engine/scene/SceneObject.h"

#include <string_view>

namespace Engine {
struct Sprite;
}

namespace Tzor::Trevane::UI::FamilyIcons {

Engine::AssetRef<Engine::Sprite> GetIcon(std::string_view family);
Engine::AssetRef<Engine::Sprite> GetModifier(std::string_view family); // the mark on top of the icon

// The template, or else the placeholder, as the parent's first child. Null if there is neither.
Engine::SceneObject* CreatePropertyIcon(std::string_view family, Engine::SceneObject* parent);

} // namespace Tzor::Trevane::UI::FamilyIcons
