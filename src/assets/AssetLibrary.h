#pragma once
// The assets that are installed with the program: the files Bundles/NAME and the built-in resources, as vortiglade-pack
// makes them. While an AssetLibrary exists, every AssetRef is resolved through it. The program has one, and so does
// each test that needs content, which must depend on the target `bundles`:
//
//     AssetLibrary assets;
//     assets.Load<Template>("ui_bundle/Krel/MainUI.prefab")->Instantiate();
//
// Bundles are opened when they are first needed. The game's code asks AssetManager for assets of bundles, and Resources
// for the built-in ones. Main thread only.

#include "assets/AssetBundle.h"
#include "engine/Asset.h"
#include "engine/SingleInstance.h"

#include <map>
#include <unordered_map>

namespace Engine {

class AssetLibrary : public SingleInstance<AssetLibrary>
{
public:
    static constexpr std::string_view BUNDLE_FOLDER = "Bundles";
    static constexpr std::string_view RESOURCES_FILE = "Resources";

    explicit AssetLibrary(std::filesystem::path folder = {}); // by default the installed one
    ~AssetLibrary();

    // "assets", next to the folder of the running program. Not to be kept, since that may be moved while it runs.
    static std::filesystem::path InstalledFolder();
    std::filesystem::path Folder() const { return folder.empty() ? InstalledFolder() : folder; }

    // While an asset is loaded, each call returns the same object. Null if there is no such asset or if it is damaged,
    // which is logged as an error. The id may lack its ending; a kind then chooses among the assets that fit.
    std::shared_ptr<Asset> Load(std::string_view id, std::string_view kind = {});
    template <class T> std::shared_ptr<T> Load(std::string_view id)
    {
        return std::dynamic_pointer_cast<T>(Load(id, T::KIND));
    }

    bool Exists(std::string_view id, std::string_view kind = {}) { return !CompleteId(id, kind).empty(); }

    // The ids that begin with `beginning`, sorted. If `beginning` names no bundle, lists built-in resources.
    std::vector<std::string> List(std::string_view beginning);

    // The name is in lower case; an empty one means the built-in resources. Null if the bundle is missing or damaged.
    std::shared_ptr<AssetBundle> OpenBundle(const std::string& name);

    // With `withAssets`, later loads make new objects. Whoever holds an old one can go on using it.
    void CloseBundle(const std::string& name, bool withAssets);

    // Forgets the assets that nobody else holds.
    void ReleaseUnused();

    const std::unordered_map<std::string, std::shared_ptr<Asset>>& Loaded() const { return loaded; }

private:
    std::string CompleteId(std::string_view id, std::string_view kind);
    std::string FindScene(std::string_view name) const;
    std::shared_ptr<Asset> Decode(const std::string& id);
    std::shared_ptr<Asset> Resolve(std::string_view id, std::string_view kind);

    std::filesystem::path folder;
    std::map<std::string, std::shared_ptr<AssetBundle>> bundles;
    std::unordered_map<std::string, std::shared_ptr<Asset>> loaded;
    AssetResolver previousResolver;
};

// The built-in resources, by their path without ending: Resources::Load<Template>("GameMode/MenuMode").
struct Resources
{
    // Null if there is no such resource.
    template <class T> static std::shared_ptr<T> Load(std::string_view path)
    {
        AssetLibrary* library = AssetLibrary::Existing();
        return library ? library->Load<T>(path) : nullptr;
    }

    // All resources of this kind in a folder and below it, sorted by name.
    template <class T> static std::vector<std::shared_ptr<T>> LoadAll(std::string_view folder)
    {
        std::vector<std::shared_ptr<T>> assets;
        if (AssetLibrary* library = AssetLibrary::Existing())
            for (const std::string& id : library->List(std::string(folder) + '/'))
                if (auto asset = library->Load<T>(id))
                    assets.push_back(std::move(asset));
        return assets;
    }
};

} // namespace Engine
