/*
 * Turns an asset id into one shared object. Load completes the id from the names in its bundle,
 * looks it up in `loaded`, and otherwise has Decode pass the entry's bytes to the loader for its
 * ending. The constructor installs Resolve as the asset resolver, so references share the same
 * cache. `bundles` and `loaded` hold only what succeeded, so a bundle or asset that failed is
 * tried again on the next request.
 */
#include "assets/AssetLibrary.h"

#include "assets/AssetId.h"
#include "assets/AssetLoader.h"
#include "engine/Log.h"
#include "engine/scene/Scenes.h"

namespace Engine {

namespace {

std::string EntryOf(std::string_view id)
{
    return std::string(BUNDLE_ENTRY_PREFIX).append(id);
}

std::filesystem::path FileOfBundle(const std::filesystem::path& folder, const std::string& name)
{
    return name.empty() ? folder / AssetLibrary::RESOURCES_FILE : folder / AssetLibrary::BUNDLE_FOLDER / name;
}

bool IsOfKind(std::string_view id, std::string_view kind)
{
    const AssetKind* found = AssetKind::Of(id);
    return found && (kind.empty() || found->name == kind);
}

} // namespace

AssetLibrary::AssetLibrary(std::filesystem::path folder)
    : folder(std::move(folder)), previousResolver(SetAssetResolver(std::bind_front(&AssetLibrary::Resolve, this)))
{
}

AssetLibrary::~AssetLibrary()
{
    // The resolver set in the constructor is bound to this object, so it must be replaced before
    // the object is gone.
    SetAssetResolver(std::move(previousResolver));
}

std::filesystem::path AssetLibrary::InstalledFolder()
{
    // "/opt/game/bin/app" gives "/opt/game/assets". Throws if the link can't be read.
    return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "assets";
}

std::shared_ptr<AssetBundle> AssetLibrary::OpenBundle(const std::string& name)
{
    if (const auto found = bundles.find(name); found != bundles.end())
        return found->second;
    // Ids also come from the server's game data, so they must not lead out of the folder.
    if (name.find('/') != name.npos)
        return nullptr;
    auto bundle = AssetBundle::Open(FileOfBundle(Folder(), name));
    if (bundle)
        bundles.emplace(name, bundle);
    return bundle;
}

void AssetLibrary::CloseBundle(const std::string& name, bool withAssets)
{
    // Only this reference goes. A `readBeside` that a loader kept still reads the old file, while
    // the next OpenBundle opens what is on the disk by then.
    bundles.erase(name);
    if (withAssets)
        std::erase_if(loaded, [&](const auto& entry) { return BundleOfId(entry.first) == name; });
}

std::vector<std::string> AssetLibrary::List(std::string_view beginning)
{
    std::vector<std::string> ids;
    if (const auto bundle = OpenBundle(BundleOfId(beginning))) {
        const std::string first = EntryOf(NormalId(beginning));
        const auto& names = bundle->Names();
        // Sorted names put the matches side by side, so the walk can end at the first that doesn't
        // fit. The match is by text: "ui_bundle/krel" also finds "ui_bundle/krel2/a.txt".
        for (auto name = std::ranges::lower_bound(names, first); name != names.end() && name->starts_with(first);
             ++name)
            ids.push_back(name->substr(BUNDLE_ENTRY_PREFIX.size()));
    }
    return ids;
}

std::string AssetLibrary::CompleteId(std::string_view id, std::string_view kind)
{
    const auto bundle = OpenBundle(BundleOfId(id));
    std::string complete = NormalId(id);
    if (bundle && bundle->Contains(EntryOf(complete)))
        return complete;
    // The dot keeps "a_bundle/oak" from listing "a_bundle/oak2.prefab", and WithoutEndings rejects
    // "a_bundle/oak.2_old.prefab", which it cuts to "a_bundle/oak.2_old". The first fit in sorted
    // order wins.
    for (std::string& candidate : List(complete + '.'))
        if (IsOfKind(candidate, kind) && WithoutEndings(candidate) == complete)
            return std::move(candidate);
    return {};
}

std::shared_ptr<Asset> AssetLibrary::Load(std::string_view id, std::string_view kind)
{
    if (const auto found = loaded.find(NormalId(id)); found != loaded.end())
        return found->second;
    const std::string complete = CompleteId(id, kind);
    if (complete.empty())
        return nullptr;
    // Keys are complete ids, so "ui_bundle/krel/mainui" misses the first lookup. Without this
    // second one it would be decoded again, into an object other than the cached one.
    if (const auto found = loaded.find(complete); found != loaded.end())
        return found->second;

    std::shared_ptr<Asset> asset = Decode(complete);
    if (asset)
        loaded.emplace(complete, asset);
    return asset;
}

std::shared_ptr<Asset> AssetLibrary::Decode(const std::string& id)
{
    // Callers must pass an id that CompleteId has found: its bundle is then open and the pointer
    // isn't null.
    const auto bundle = OpenBundle(BundleOfId(id));
    std::optional<std::string> bytes = bundle->Read(EntryOf(id));
    if (!bytes)
        return nullptr;
    const auto readBeside = [bundle, id](std::string_view ending) {
        return bundle->Read(EntryOf(WithoutEndings(id)).append(ending));
    };

    try {
        const AssetKind* kind = AssetKind::Of(id);
        if (!kind)
            throw std::runtime_error("this program has no loader for its ending");
        std::shared_ptr<Asset> asset = kind->load({id, std::move(*bytes), readBeside});
        if (!asset)
            throw std::runtime_error("it is damaged");
        asset->id = id;
        if (asset->name.empty())
            asset->name = NameOfId(id);
        return asset;
    } catch (const std::exception& error) {
        LogError("can't load {}: {}", id, error.what());
        return nullptr;
    }
}

std::string AssetLibrary::FindScene(std::string_view name) const
{
    // Only open bundles count, in order of their names: "Menu" becomes "menu_bundle/menu.scene" if
    // that bundle has it. A name found in none is looked for as it stands.
    for (const auto& [bundleName, bundle] : bundles)
        if (std::string id = fmt::format("{}/{}.scene", bundleName, NormalId(name)); bundle->Contains(EntryOf(id)))
            return id;
    return std::string(name);
}

std::shared_ptr<Asset> AssetLibrary::Resolve(std::string_view id, std::string_view kind)
{
    const std::string wanted = kind == Scenes::KIND ? FindScene(id) : std::string(id);
    std::shared_ptr<Asset> asset = Load(wanted, kind);
    // An asset that exists but didn't load was already logged by Decode.
    if (asset || Exists(wanted, kind))
        return asset;

    // A damaged bundle was logged when it was opened, so nothing is logged for each asset in it.
    const std::string bundle = BundleOfId(wanted);
    std::error_code ignored;
    if (OpenBundle(bundle) || !std::filesystem::exists(FileOfBundle(Folder(), bundle), ignored))
        LogError("the {} \"{}\" is missing", kind, id);
    return nullptr;
}

void AssetLibrary::ReleaseUnused()
{
    // An asset that is released may have been the last to hold others, so this goes on until none is left.
    while (std::erase_if(loaded, [](const auto& entry) { return entry.second.use_count() == 1; }) > 0) {
    }
}

} // namespace Engine
