#pragma once
// Templates out of the audio bundles. Null for what is missing, and while there is no AssetManager.

#include "assets/AssetManager.h"
#include "engine/scene/Template.h"

inline std::shared_ptr<Engine::Template> LoadAudioTemplate(std::string_view id, Tzor::AssetStorage storage)
{
    Tzor::AssetManager* assets = Tzor::AssetManager::Existing();
    return assets ? assets->LoadAsset<Engine::Template>(id, storage) : nullptr;
}

// The T of a new copy that has this name and is kept across scenes.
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
