#include "assets/AssetBundle.h"

#include "engine/Log.h"

#include <zip.h>

#include <algorithm>
#include <set>

namespace Engine {

namespace {

// A limit in bytes, so that a damaged size can't exhaust the memory.
constexpr zip_uint64_t LARGEST_ENTRY = 1 << 28;

} // namespace

std::shared_ptr<AssetBundle> AssetBundle::Open(const std::filesystem::path& file)
{
    // Each load from a damaged bundle tries to open it again, since a download may have replaced it. The damage is
    // logged only once.
    static std::set<std::filesystem::path> reported;

    int error = 0;
    if (zip* archive = zip_open(file.c_str(), ZIP_RDONLY, &error)) {
        reported.erase(file);
        return std::shared_ptr<AssetBundle>(new AssetBundle(file.string(), archive));
    }
    if (error != ZIP_ER_NOENT && reported.insert(file).second)
        LogError("the bundle {} is damaged", file.string());
    return nullptr;
}

AssetBundle::AssetBundle(std::string file, zip* archive) : file(std::move(file)), archive(archive)
{
    for (zip_int64_t index = 0; index < zip_get_num_entries(archive, 0); ++index)
        if (const char* name = zip_get_name(archive, index, 0))
            names.emplace_back(name);
    std::ranges::sort(names);
}

AssetBundle::~AssetBundle()
{
    zip_discard(archive);
}

bool AssetBundle::Contains(std::string_view name) const
{
    return std::binary_search(names.begin(), names.end(), name);
}

std::optional<std::string> AssetBundle::Read(const std::string& name) const
{
    zip_stat_t status;
    if (zip_stat(archive, name.c_str(), 0, &status) != 0)
        return std::nullopt;

    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> entry(zip_fopen_index(archive, status.index, 0),
                                                                   zip_fclose);
    if (entry && status.size <= LARGEST_ENTRY) {
        // libzip compares the checksum only on a read beyond the last byte.
        std::string bytes(status.size, '\0');
        char beyond = 0;
        if (zip_fread(entry.get(), bytes.data(), bytes.size()) == static_cast<zip_int64_t>(bytes.size()) &&
            zip_fread(entry.get(), &beyond, 1) == 0)
            return bytes;
    }
    LogError("the bundle {} is damaged at {}", file, name);
    return std::nullopt;
}

} // namespace Engine
