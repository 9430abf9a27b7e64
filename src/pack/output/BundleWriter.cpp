#include "pack/output/BundleWriter.h"

#include "assets/AssetId.h"
#include "pack/output/Digest.h"

#include <fmt/format.h>
#include <zip.h>

#include <algorithm>
#include <functional>

namespace Pack {

namespace {

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;

// All entries have the same time, so that the same content gives the same file.
constexpr time_t ENTRY_TIME = 1'000'000'000;

// The archive's comment is the digest of what it holds.
std::string StampOf(const std::filesystem::path& file)
{
    const Archive archive(zip_open(file.c_str(), ZIP_RDONLY, nullptr), zip_discard);
    const char* comment = archive ? zip_get_archive_comment(archive.get(), nullptr, 0) : nullptr;
    return comment ? comment : "";
}

bool AddEntry(zip_t* archive, const Baked& asset)
{
    zip_source_t* source = zip_source_buffer(archive, asset.bytes.data(), asset.bytes.size(), 0);
    const std::string name = std::string(Engine::BUNDLE_ENTRY_PREFIX) + asset.id;
    const zip_int64_t index = zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8);
    if (index < 0) {
        zip_source_free(source);
        return false;
    }
    // Pictures and sounds are already compressed, and the rest loads faster uncompressed.
    return zip_set_file_compression(archive, index, ZIP_CM_STORE, 0) == 0 &&
           zip_file_set_mtime(archive, index, ENTRY_TIME, 0) == 0;
}

} // namespace

bool WriteBundle(const std::filesystem::path& file, std::span<const Baked> assets)
{
    Digest digest;
    for (const Baked& asset : assets)
        digest.Add(asset.id).Add(asset.bytes);
    const std::string stamp = digest.Finish();
    if (StampOf(file) == stamp)
        return false;

    std::filesystem::create_directories(file.parent_path());
    Archive archive(zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr), zip_discard);
    const bool isWritten = archive && std::ranges::all_of(assets, std::bind_front(AddEntry, archive.get())) &&
                           zip_set_archive_comment(archive.get(), stamp.data(), stamp.size()) == 0 &&
                           zip_close(archive.get()) == 0;
    if (!isWritten)
        throw std::runtime_error(
            fmt::format("can't write it: {}", archive ? zip_strerror(archive.get()) : "no access"));
    static_cast<void>(archive.release()); // closing has freed it
    return true;
}

} // namespace Pack
