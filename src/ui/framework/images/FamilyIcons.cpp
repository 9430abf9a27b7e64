/*
 * Loads both pictures of a family from one path, "PropertyIcons/" plus the family's id. GetIcon
 * loads it as a sprite, while GetModifier loads it as a template and reads the image on its
 * "modifier" object.
 */
#include "ui/framework/images/FamilyIcons.h"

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
    // Each step passes a null on, so a missing template, object or image gives an empty reference.
    const Engine::SceneObject* mark = icon ? icon->Root().Find("modifier") : nullptr;
    const auto* image = mark ? mark->Get<Engine::Image>() : nullptr;
    return image ? image->GetSprite() : nullptr;
}

} // namespace Tzor::Trevane::UI::FamilyIcons
