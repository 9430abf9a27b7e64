#pragma once
// Loads a template out of the audio bundles. Null if it is missing, or while there is no AssetManager.

#include "assets/AssetManager.h"
#include "engine/scene/Template.h"

inline std::shared_ptr<Engine::Template> LoadAudioTemplate(std::string_view id, Tzor::AssetStorage storage)
{
    Tzor::AssetManager* assets = Tzor::AssetManager::Existing();
    return assets ? assets->LoadAsset<Engine::Template>(id, storage) : nullptr;
}

// Makes a copy of the template, gives it this name, keeps it across scenes, and returns its component T.
template <class T> T* InstantiateAudioTemplate(std::string_view id, Tzor::AssetStorage storage, std::string name)
{
    const auto prefab = LoadAudioTemplate(id, storage);
    if (!prefab || !prefab->Root().Get<T>())
        return nullptr;
    Engine::SceneObject& object = prefab->Instantiate();
    object.name = std::move(name);
    object.keptAcrossScenes = true;
    return object.Get<T>();
}
