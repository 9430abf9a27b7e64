#pragma once
// Turns the path of a template, "Krel/0.0_Global/GlobalPopup", into an object:
//
//     if (auto* row = UIPrefabsManager::Load<RewardRow>("Krel/Common/RewardRow", &list))
//
// Paths are relative to the bundle "ui_bundle", which must have been loaded. A missing template gives null and isn't
// logged. Main thread only.

#include "engine/Asset.h"
#include "engine/scene/SceneObject.h"

#include <functional>

namespace Engine {
class Template;
struct Sprite;
} // namespace Engine

struct PrefabOptions
{
    bool absolutePath = false;  // the path begins with the bundle's name
    bool resourceLoad = false;  // the path is that of a built-in resource
    bool permanentLoad = false; // the template stays loaded across scenes
};

class UIPrefabsManager
{
public:
    // Makes an instance of the template, and runs its creation hooks before it returns.
    static Engine::SceneObject* Load(std::string_view path, Engine::SceneObject* parent = nullptr,
                                     PrefabOptions options = {});

    // Makes an instance and returns its component T. Returns null, and leaves no instance, if the template has no such
    // component.
    template <class T>
    static T* Load(std::string_view path, Engine::SceneObject* parent = nullptr, PrefabOptions options = {})
    {
        Engine::SceneObject* instance = Load(path, parent, options);
        T* component = instance ? instance->Get<T>() : nullptr;
        if (instance && !component)
            instance->Destroy();
        return component;
    }

    // These two load without making an instance. The sprite is that of the image on the template's root.
    static std::shared_ptr<Engine::Template> LoadTemplate(std::string_view path, PrefabOptions options = {});
    static Engine::AssetRef<Engine::Sprite> LoadSprite(std::string_view path, PrefabOptions options = {});

    // Calls back exactly once: at once if the template is already loaded.
    static void LoadAsync(std::string_view path, std::function<void(std::shared_ptr<Engine::Template>)> callback,
                          bool permanentLoad = false);

    // Here the path includes the bundle's name: it begins with "ui_bundle/".
    static bool PrefabExists(std::string_view fullPath);
};
