#pragma once
// An open bundle: a zip file of assets, which stays readable while a newer one takes its place on the disk. Belongs to
// the AssetLibrary. Main thread only.

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct zip;

namespace Engine {

class AssetBundle
{
public:
    // Null if the file is missing or damaged. Damage is logged as an error.
    static std::shared_ptr<AssetBundle> Open(const std::filesystem::path& file);

    ~AssetBundle();
    AssetBundle(const AssetBundle&) = delete;
    AssetBundle& operator=(const AssetBundle&) = delete;

    // The names of all entries, sorted: "assets/bundles/ui_bundle/krel/mainui.prefab".
    const std::vector<std::string>& Names() const { return names; }
    bool Contains(std::string_view name) const;

    // nullopt if the entry is missing or damaged. Damage is logged as an error.
    std::optional<std::string> Read(const std::string& name) const;

private:
    AssetBundle(std::string file, zip* archive);

    std::string file;
    zip* archive;
    std::vector<std::string> names;
};

} // namespace Engine
