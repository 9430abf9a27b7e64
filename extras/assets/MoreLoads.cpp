/*
 * One function reads a single file and hands the asset to a callback, the other waits for a bundle
 * and registers what the library can load from it.
 */
#include "extras/assets/MoreLoads.h"

#include "assets/AssetId.h"
#include "assets/AssetLoader.h"
#include "engine/File.h"

namespace Tzor {

using namespace Engine;

Routine LoadStreamingFileAsync(std::string name, AssetManager::AssetCallback callback)
{
    co_await NextFrame();
    const AssetKind* kind = AssetKind::Of(NormalId(name));
    std::optional<std::string> bytes = ReadFile(AssetLibrary::Instance().Folder() / name);
    std::shared_ptr<Asset> asset;
    // A loader that throws leaves `asset` null, so the callback is still called.
    try {
        if (kind && bytes && !bytes->empty())
            asset = kind->load({NormalId(name), std::move(*bytes), [](std::string_view) { return std::nullopt; }});
    } catch (const std::exception& error) {
        LogError("can't load {}: {}", name, error.what());
    }
    if (asset)
        asset->name = name;
    callback(asset);
}

void LoadAllAssetsFromBundle(AssetManager& manager, std::string bundle, AssetStorage storage)
{
    // The callback copies the bundle's name but refers to the manager, which must outlive the
    // load. Entries have to begin with the prefix that is cut off here.
    manager.LoadBundle(bundle, [&manager, bundle, storage](const std::string&) {
        for (const std::string& entry : manager.GetAssetNamesFromBundle(bundle, ""))
            if (const auto asset = AssetLibrary::Instance().Load(entry.substr(BUNDLE_ENTRY_PREFIX.size())))
                manager.RegisterAsset(storage, asset, asset->name);
    });
}

} // namespace Tzor
