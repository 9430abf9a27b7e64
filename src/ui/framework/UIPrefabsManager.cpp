/*
 * Builds an asset id from a path and fetches the template from the asset manager, or from the
 * built-in resources if the options say so. Load and LoadSprite both go through LoadTemplate and
 * turn its null into their own, while LoadAsync asks the manager itself and hands the result to a
 * callback. PrefabExists loads nothing: it looks for a file or for an entry in the loaded bundle.
 */
#include "ui/framework/UIPrefabsManager.h"

#include "assets/AssetId.h"
#include "assets/AssetManager.h"
#include "canvas/Image.h"
#include "engine/scene/Template.h"
#include "graphics/images/Sprite.h"

namespace {

constexpr std::string_view UI_BUNDLE = "ui_bundle";

std::string PrefabId(std::string_view path, bool absolutePath)
{
    // "Krel/Common/RewardRow" becomes "ui_bundle/Krel/Common/RewardRow.prefab"; an absolute path
    // only gets the ending.
    return absolutePath ? fmt::format("{}.prefab", path) : fmt::format("{}/{}.prefab", UI_BUNDLE, path);
}

Tzor::AssetStorage PrefabStorage(bool permanentLoad)
{
    return permanentLoad ? Tzor::AssetStorage::PERMANENT : Tzor::AssetStorage::TEMPORARY;
}

} // namespace

std::shared_ptr<Engine::Template> UIPrefabsManager::LoadTemplate(std::string_view path, PrefabOptions options)
{
    // Built-in resources are loaded by the bare path, so the other two options have no effect on
    // them.
    if (options.resourceLoad)
        return Engine::Resources::Load<Engine::Template>(path);
    Tzor::AssetManager* assets = Tzor::AssetManager::Existing();
    if (!assets)
        return nullptr;
    return assets->LoadAsset<Engine::Template>(PrefabId(path, options.absolutePath),
                                               PrefabStorage(options.permanentLoad));
}

Engine::SceneObject* UIPrefabsManager::Load(std::string_view path, Engine::SceneObject* parent, PrefabOptions options)
{
    const auto source = LoadTemplate(path, options);
    return source ? &source->Instantiate(parent) : nullptr;
}

Engine::AssetRef<Engine::Sprite> UIPrefabsManager::LoadSprite(std::string_view path, PrefabOptions options)
{
    const auto source = LoadTemplate(path, options);
    const auto* image = source ? source->Root().Get<Engine::Image>() : nullptr;
    return image ? image->GetSprite() : nullptr;
}

void UIPrefabsManager::LoadAsync(std::string_view path, std::function<void(std::shared_ptr<Engine::Template>)> callback,
                                 bool permanentLoad)
{
    Tzor::AssetManager* assets = Tzor::AssetManager::Existing();
    if (!assets)
        return callback(nullptr);
    assets->LoadAsset(
        PrefabId(path, false),
        [callback](std::shared_ptr<Engine::Asset> asset) {
            // The cast turns an asset of another type into null, so the callback must check what
            // it gets.
            callback(std::dynamic_pointer_cast<Engine::Template>(asset));
        },
        PrefabStorage(permanentLoad));
}

bool UIPrefabsManager::PrefabExists(std::string_view fullPath)
{
    const std::string id = PrefabId(fullPath, true);
    if (!Tzor::AssetManager::useBundles) {
        std::error_code ignored;
        // With the error code, a failing file system query counts as "doesn't exist" instead of
        // throwing.
        return std::filesystem::exists(Tzor::AssetManager::GetBundlePath() + id, ignored);
    }
    const Tzor::AssetManager* assets = Tzor::AssetManager::Existing();
    const Engine::AssetBundle* bundle = assets ? assets->GetBundle(UI_BUNDLE) : nullptr;
    return bundle && bundle->Contains(std::string(Engine::BUNDLE_ENTRY_PREFIX) + Engine::NormalId(id));
}
