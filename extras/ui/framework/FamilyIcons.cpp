/*
 * Turns a family's name into art by way of UIPrefabsManager: as a plain sprite, as the sprite of
 * one child inside the icon's template, or as a live copy under a parent.
 */
#include "extras/ui/framework/FamilyIcons.h"

#include "canvas/Image.h"
#include "engine/scene/Template.h"
#include "ui/framework/UIPrefabsManager.h"

namespace Tzor::Trevane::UI::FamilyIcons {

Engine::AssetRef<Engine::Sprite> GetIcon(std::string_view family)
{
    return UIPrefabsManager::LoadSprite(fmt::format("PropertyIcons/{}", family), {.permanentLoad = true});
}

Engine::AssetRef<Engine::Sprite> GetModifier(std::string_view family)
{
    const auto icon = UIPrefabsManager::LoadTemplate(fmt::format("PropertyIcons/{}", family), {.permanentLoad = true});
    // A missing template, one without a "modifier" child, and a child without an Image all lead to
    // the same empty result.
    const Engine::SceneObject* mark = icon ? icon->Root().Find("modifier") : nullptr;
    const auto* image = mark ? mark->Get<Engine::Image>() : nullptr;
    return image ? image->GetSprite() : nullptr;
}

Engine::SceneObject* CreatePropertyIcon(std::string_view family, Engine::SceneObject* parent)
{
    for (const std::string_view name : {family, std::string_view("placeholder")})
        if (Engine::SceneObject* icon = UIPrefabsManager::Load(fmt::format("PropertyIcons/{}", name), parent)) {
            // Lower siblings are drawn further back, so the icon lies behind what the parent
            // already holds.
            icon->SetSiblingIndex(0);
            return icon;
        }
    return nullptr;
}

} // namespace Tzor::Trevane::UI::FamilyIcons
