#include "ui/framework/layout/UIUtility.h"

#include "data/gamedata/ConstantsManager.h"
#include "ui/framework/UIPrefabsManager.h"

#include <fmt/format.h>

namespace Tzor::Trevane::UI {

void UIUtility::ExpandToParent(Engine::SceneObject* parent, Engine::RectTransform* child)
{
    if (!parent || !child)
        return;
    child->Object().SetParent(parent, Engine::Placement::LOCAL);
    child->FillParent();
}

void UIUtility::ClearChildren(Engine::SceneObject* parent)
{
    if (parent)
        parent->DestroyChildren();
}

Engine::SceneObject* UIUtility::CreatePropertyIcon(std::string_view family, Engine::SceneObject* parent)
{
    for (const std::string_view name : {family, std::string_view("placeholder")})
        if (Engine::SceneObject* icon =
                UIPrefabsManager::Load(fmt::format("{}{}", ConstantsManager::CM::PROPERTY_ICONS_BUNDLE, name), parent,
                                       {.absolutePath = true})) {
            icon->SetSiblingIndex(0);
            return icon;
        }
    return nullptr;
}

void ExtensionMethods::SafeSetActive(Engine::SceneObject* object, bool active)
{
    if (object)
        object->SetActive(active);
}

void ExtensionMethods::SafeSetActive(const Engine::Component* component, bool active)
{
    if (component)
        component->Object().SetActive(active);
}

} // namespace Tzor::Trevane::UI
