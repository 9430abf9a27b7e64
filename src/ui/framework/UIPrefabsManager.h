#pragma once
// Turns the path of a template, "Krel/0.0_Global/GlobalPopup", into an object:
//
//     if (auto* row = UIPrefabsManager::Load<RewardRow>("Krel/Common/RewardRow", &list))
//
// Paths lie in the bundle "ui_bundle", which must have been loaded. Whatever is missing gives null and isn't logged.
// Main thread only.

#include "engine/Asset.h"
#include "engine/scene/SceneObject.h"

#include <functional>

namespace Engine {
class Template;
struct Sprite;
} // namespace Engine

struct PrefabOptions
{
    bool absolutePath = false;  // the path names its bundle itself
    bool resourceLoad = false;  // it is that of a built-in resource
    bool permanentLoad = false; // the template stays loaded across scenes
};

class UIPrefabsManager
{
public:
    // A new instance, whose creation hooks have run.
    static Engine::SceneObject* Load(std::string_view path, Engine::SceneObject* parent = nullptr,
                                     PrefabOptions options = {});

    // This component of a new instance. If it has none, no instance stays behind.
    template <class T>
    static T* Load(std::string_view path, Engine::SceneObject* parent = nullptr, PrefabOptions options = {})
    {
        Engine::SceneObject* instance = Load(path, parent, options);
        T* component = instance ? instance->Get<T>() : nullptr;
        if (instance && !component)
            instance->Destroy();
        return component;
    }

    // These make no instance. The sprite is that of the image on the template's root.
    static std::shared_ptr<Engine::Template> LoadTemplate(std::string_view path, PrefabOptions options = {});
    static Engine::AssetRef<Engine::Sprite> LoadSprite(std::string_view path, PrefabOptions options = {});

    // Calls back exactly once, at once if the template is loaded already.
    static void LoadAsync(std::string_view path, std::function<void(std::shared_ptr<Engine::Template>)> callback,
                          bool permanentLoad = false);

    // This path begins with "ui_bundle/".
    static bool PrefabExists(std::string_view fullPath);
};
