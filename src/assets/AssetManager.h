#pragma once
// How the game gets art, sound, templates and scenes. A bundle is made available once; its assets are then asked for by
// id (assets/AssetId.h), and kept in a registry for the run or until the next scene:
//
//     auto& assets = AssetManager::Instance();
//     auto oak = assets.LoadAsset<Template>("Characters_Bundle/Oak.prefab", AssetStorage::TEMPORARY);
//
// Lives on Core's object for the whole run, and needs an AssetLibrary. A missing asset is null and isn't logged, since
// callers do without it or log it themselves.

#include "assets/AssetLibrary.h"
#include "assets/DownloadResource.h"
#include "engine/scene/Singleton.h"

namespace Tzor {

enum class AssetStorage
{
    PERMANENT,
    TEMPORARY, // until the next scene is loaded
    CUSTOM,    // not registered: the caller holds it
};

class AssetManager : public Engine::Singleton<AssetManager>
{
public:
    using AssetStorage = Tzor::AssetStorage;
    using AssetCallback = std::function<void(std::shared_ptr<Engine::Asset>)>;
    using BundleCallback = std::function<void(const std::string& result)>; // "", or "error"
    using SceneCallback = std::function<void(bool loaded)>;

    struct AssetInfo
    {
        std::shared_ptr<Engine::Asset> obj;
        bool temporary = false;
    };

    // While it is false, every bundle counts as loaded and holds nothing.
    static inline bool useBundles = true;

    // Whether a level, given by its id, gets its scene of extra detail on this device. Start-up sets it.
    std::function<bool(const std::string& levelId)> wantsAdditiveScene;

    Engine::Handle<DownloadResource> DownloadResourceManager; // null if all bundles are installed
    std::vector<std::string> PreloadList;                     // bundles to fetch before they are used
    std::vector<std::string> OnDemandList;                    // bundles to fetch when they are first needed

    Engine::Routine LoadBundleAsync(std::string name, BundleCallback callback = {});
    void LoadBundle(std::string name, BundleCallback callback = {});
    bool LoadBundleNow(std::string_view name); // for tools and tests; false if the bundle is missing or damaged

    // With unloadAll, the bundle's assets leave the registry too.
    void UnloadBundle(const std::string& name, bool unloadAll);

    const Engine::AssetBundle* GetBundle(std::string_view name) const; // null unless the bundle is available
    const auto& GetBundles() const { return assetBundles; }
    const auto& GetAssets() const { return loadedAssetList; }

    // The names, such as "assets/bundles/ui_bundle/c.txt", that contain the filter. Letter case counts.
    std::vector<std::string> GetAssetNamesFromBundle(std::string_view bundle, std::string_view filter) const;
    static std::string GetBundlePath(); // ends with a slash

    static std::string GetBundleFromId(std::string_view id);
    static std::string GetSceneFromId(std::string_view id);           // "Menu_Bundle/Menu" gives "Menu"
    static std::string GetAdditiveSceneFromId(std::string_view id);   // "a/lvl_merged" gives "lvl_additive"
    static std::string GetAssetIdFromBundlePath(std::string_view id); // the level's id: "Menu_Bundle/Menu" gives "menu"

    // Loads the asset at once. Null if it is missing, or if its bundle hasn't been made available.
    std::shared_ptr<Engine::Asset> LoadAsset(std::string_view id, AssetStorage storage);
    template <class T> std::shared_ptr<T> LoadAsset(std::string_view id, AssetStorage storage)
    {
        return std::dynamic_pointer_cast<T>(LoadAsset(id, storage));
    }

    // These make the asset's bundle available if need be. LoadAsset calls back at once if the asset is registered.
    void LoadAsset(std::string id, AssetCallback callback, AssetStorage storage, bool unloadBundle = false);
    Engine::Routine LoadAssetAsync(std::string id, AssetCallback callback, AssetStorage storage,
                                   bool unloadBundle = false);
    void LoadStreamingAsset(std::string id, AssetCallback callback);

    // Does nothing if the id is already registered.
    void RegisterAsset(AssetStorage storage, std::shared_ptr<Engine::Asset> asset, std::string_view id);
    const AssetInfo* GetLoadedAsset(std::string_view id) const;
    void UnloadAsset(std::string_view id);
    void PurgeAssets(); // drops the temporary assets

    // Replaces the scene. If that fails it is logged, the old scene stays, and the callback gets false.
    void LoadScene(std::string id, SceneCallback callback);

    bool IsBundleTaggedforDownload(std::string_view) const { return false; } // only other platforms fetch bundles
    Engine::Routine DownloadPreloadAssetBundles();
    Engine::Routine DownloadAssetBundle(std::string name);

private:
    Engine::Routine LoadSceneAsync(std::string id, SceneCallback callback);
    Engine::Routine OpenScene(std::string bundle, std::string scene, bool isAdditive, bool* loaded);

    std::map<std::string, std::shared_ptr<Engine::AssetBundle>, std::less<>> assetBundles;
    std::unordered_map<std::string, AssetInfo> loadedAssetList;
};

} // namespace Tzor
