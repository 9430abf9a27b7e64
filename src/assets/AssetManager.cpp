/*
 * Gives the game its assets in two stages: a bundle is made available in `assetBundles`, then its
 * assets are loaded through the AssetLibrary and registered in `loadedAssetList`. Both maps have
 * lower-case keys. The routines wait a frame before they open a bundle or load an asset that isn't
 * there yet. A scene load drops the temporary assets, opens the bundle, waits for World to report
 * the outcome and unloads the bundle, then may do the same for a scene of extra detail.
 */
#include "assets/AssetManager.h"

#include "assets/AssetId.h"
#include "assets/AssetLoader.h"
#include "engine/File.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "json/Find.h"

#include <boost/algorithm/string/replace.hpp>

namespace Tzor {

using namespace Engine;

namespace {

const ComponentClasses<AssetManager> managerClass;

std::string ToAdditive(const std::string& name)
{
    return boost::replace_all_copy(name, "_merged", "_additive");
}

} // namespace

std::string AssetManager::GetBundlePath()
{
    return (AssetLibrary::Instance().Folder() / AssetLibrary::BUNDLE_FOLDER / "").string();
}

std::string AssetManager::GetBundleFromId(std::string_view id)
{
    return BundleOfId(id);
}

std::string AssetManager::GetSceneFromId(std::string_view id)
{
    // A scene lies directly in its bundle. "Menu_Bundle/Sub/Menu" has two slashes and gives "",
    // which OpenScene treats as not loaded.
    return std::string(std::ranges::count(id, '/') == 1 ? id.substr(id.find('/') + 1) : "");
}

std::string AssetManager::GetAdditiveSceneFromId(std::string_view id)
{
    return ToAdditive(GetSceneFromId(id));
}

std::string AssetManager::GetAssetIdFromBundlePath(std::string_view id)
{
    return boost::replace_all_copy(NormalId(id.substr(0, id.find('/'))), "_bundle", "");
}

bool AssetManager::LoadBundleNow(std::string_view name)
{
    const std::string key = NormalId(name);
    // With bundles switched off this reports success but opens nothing, so GetBundle still gives
    // null.
    if (!useBundles || assetBundles.contains(key))
        return true;
    auto bundle = key.empty() ? nullptr : AssetLibrary::Instance().OpenBundle(key);
    if (!bundle)
        return false;
    assetBundles.emplace(key, std::move(bundle));
    RetryMissingAssets();
    return true;
}

// The name is taken by value, since a reference could dangle once the routine has waited. If the
// bundle is already available, there is no wait.
Routine AssetManager::LoadBundleAsync(std::string name, BundleCallback callback)
{
    if (useBundles && !GetBundle(name))
        co_await NextFrame();
    const bool isLoaded = LoadBundleNow(name);
    if (callback)
        callback(isLoaded ? "" : "error");
}

void AssetManager::LoadBundle(std::string name, BundleCallback callback)
{
    StartRoutine(LoadBundleAsync(std::move(name), std::move(callback)));
}

void AssetManager::UnloadBundle(const std::string& name, bool unloadAll)
{
    const std::string key = NormalId(name);
    if (useBundles && assetBundles.erase(key) > 0) {
        AssetLibrary::Instance().CloseBundle(key, unloadAll);
        // `obj` is never null, as RegisterAsset takes no null asset. The asset's own id decides,
        // whatever id it was registered under.
        if (unloadAll)
            std::erase_if(loadedAssetList, [&](const auto& entry) { return BundleOfId(entry.second.obj->id) == key; });
    }
    if (DownloadResource* downloads = DownloadResourceManager.Get())
        downloads->ReleaseRequest(name);
}

const AssetBundle* AssetManager::GetBundle(std::string_view name) const
{
    const auto* found = Json::FindValue(assetBundles, NormalId(name));
    return useBundles && found ? found->get() : nullptr;
}

std::vector<std::string> AssetManager::GetAssetNamesFromBundle(std::string_view bundle, std::string_view filter) const
{
    std::vector<std::string> names;
    if (const AssetBundle* found = GetBundle(bundle))
        std::ranges::copy_if(found->Names(), std::back_inserter(names),
                             [&](const std::string& name) { return name.find(filter) != name.npos; });
    return names;
}

std::shared_ptr<Asset> AssetManager::LoadAsset(std::string_view id, AssetStorage storage)
{
    // This test comes before the registry, so once its bundle is unloaded even a registered asset
    // gives null here, while the overload with a callback still hands it out. Ids without a bundle
    // go on to the built-in resources.
    if (const std::string bundle = BundleOfId(id); !bundle.empty() && !GetBundle(bundle))
        return nullptr;
    if (const AssetInfo* registered = GetLoadedAsset(id))
        return registered->obj;
    std::shared_ptr<Asset> asset = AssetLibrary::Instance().Load(id);
    // The key is the id as asked for: "ui_bundle/a" and "ui_bundle/a.txt" become two entries that
    // share one object, and UnloadAsset drops only the one it is given.
    RegisterAsset(storage, asset, id);
    return asset;
}

void AssetManager::LoadAsset(std::string id, AssetCallback callback, AssetStorage storage, bool unloadBundle)
{
    const AssetInfo* registered = GetLoadedAsset(id);
    if (!registered)
        StartRoutine(LoadAssetAsync(std::move(id), std::move(callback), storage, unloadBundle));
    else if (callback)
        callback(registered->obj);
}

Routine AssetManager::LoadAssetAsync(std::string id, AssetCallback callback, AssetStorage storage, bool unloadBundle)
{
    const bool wasRegistered = GetLoadedAsset(id);
    if (!wasRegistered)
        co_await NextFrame();
    const std::string bundle = BundleOfId(id);
    LoadBundleNow(bundle);
    const std::shared_ptr<Asset> asset = LoadAsset(id, storage);
    if (callback)
        callback(asset);
    if (unloadBundle && !wasRegistered)
        UnloadBundle(bundle, false);
}

void AssetManager::LoadStreamingAsset(std::string id, AssetCallback callback)
{
    StartRoutine(LoadAssetAsync(std::move(id), std::move(callback), AssetStorage::PERMANENT));
}

void AssetManager::RegisterAsset(AssetStorage storage, std::shared_ptr<Asset> asset, std::string_view id)
{
    if (asset && storage != AssetStorage::CUSTOM)
        loadedAssetList.emplace(NormalId(id), AssetInfo{std::move(asset), storage == AssetStorage::TEMPORARY});
}

const AssetManager::AssetInfo* AssetManager::GetLoadedAsset(std::string_view id) const
{
    return Json::FindValue(loadedAssetList, NormalId(id));
}

void AssetManager::UnloadAsset(std::string_view id)
{
    loadedAssetList.erase(NormalId(id));
}

void AssetManager::PurgeAssets()
{
    // The AssetLibrary has its own reference, so the object lives on at least until ReleaseUnused
    // or CloseBundle drops that too.
    std::erase_if(loadedAssetList, [](const auto& entry) { return entry.second.temporary; });
}

void AssetManager::LoadScene(std::string id, SceneCallback callback)
{
    // Done before the new scene starts to load, so that temporary assets registered during the
    // load are kept.
    PurgeAssets();
    StartRoutine(LoadSceneAsync(std::move(id), std::move(callback)));
}

Routine AssetManager::LoadSceneAsync(std::string id, SceneCallback callback)
{
    const std::string bundle = BundleOfId(id);
    bool isLoaded = false;
    co_await OpenScene(bundle, GetSceneFromId(id), false, &isLoaded);
    if (!isLoaded)
        LogError("can't load the scene \"{}\"", id);

    // A level can be played without its scene of extra detail, so callers aren't told if that scene can't be loaded.
    const bool hasAdditiveName = GetAdditiveSceneFromId(id) != GetSceneFromId(id);
    // "Lvl_merged_Bundle/Lvl_merged" asks about the level "lvl_merged", then opens "Lvl_additive"
    // from "lvl_additive_bundle".
    if (isLoaded && hasAdditiveName && wantsAdditiveScene && wantsAdditiveScene(GetAssetIdFromBundlePath(id))) {
        bool hasDetail = false;
        co_await OpenScene(ToAdditive(bundle), GetAdditiveSceneFromId(id), true, &hasDetail);
    }
    if (callback)
        callback(isLoaded);
}

// Writes `loaded` only if World was asked for the scene, so the caller must set it to false first
// and keep it alive while it awaits.
Routine AssetManager::OpenScene(std::string bundle, std::string scene, bool isAdditive, bool* loaded)
{
    co_await LoadBundleAsync(bundle);
    if (!scene.empty() && GetBundle(bundle) && AssetLibrary::Instance().Exists(bundle + '/' + scene, Scenes::KIND)) {
        // Shared with the callback, which can still write to it if this routine ends first. It is
        // empty until World reports, which tells "failed" from "not yet known".
        const auto outcome = std::make_shared<std::optional<bool>>();
        World::Instance().scenes.Load(scene, isAdditive ? SceneMode::ADDITIVE : SceneMode::REPLACE,
                                      [outcome](bool isThere) { *outcome = isThere; });
        while (!*outcome)
            co_await NextFrame();
        *loaded = **outcome;
    }
    // Comes after the wait because FindScene looks only in open bundles. Assets that were loaded
    // from the bundle stay.
    UnloadBundle(bundle, false);
}

Routine AssetManager::DownloadPreloadAssetBundles()
{
    // Goes through a copy, since PreloadList may change while a download is awaited.
    for (const std::string& name : std::vector(PreloadList))
        co_await DownloadAssetBundle(name);
}

Routine AssetManager::DownloadAssetBundle(std::string name)
{
    if (!DownloadResourceManager) {
        co_await NextFrame();
        co_return;
    }
    DownloadResourceManager.Get()->RequestResource(name);
    // The handle is tested again each frame, since the component may go away during the wait,
    // which also ends it. The bundle is only fetched here, not opened.
    while (DownloadResourceManager && !DownloadResourceManager.Get()->IsRequestComplete(name))
        co_await NextFrame();
}

} // namespace Tzor
