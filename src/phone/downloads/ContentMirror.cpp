/*
 * Keeps a folder of downloaded files in step with a manifest. Validate clears out what isn't
 * listed and picks the entries to fetch; for each of these, Prepare comes before the transfer into
 * the buffer and Store after it. The sidecar ties the steps together: Prepare deletes it and Store
 * writes it last, so a file whose transfer was cut off counts as missing at the next Validate.
 */
#include "phone/downloads/ContentMirror.h"

#include "engine/File.h"
#include "engine/Log.h"
#include "json/Json.h"

#include <boost/algorithm/string/erase.hpp>
#include <zlib.h>

#include <fstream>
#include <set>

namespace fs = std::filesystem;

namespace {

constexpr std::string_view SIDECAR_MARK = "_version";

std::string StoredName(const ContentMirror::Entry& entry)
{
    // Every ".gz" goes, not just one at the end: "units.json.gz" is stored as "units.json", but
    // "..gz./a" would turn into "../a". That is why IsSafe checks the stored name as well as the
    // listed one.
    return boost::erase_all_copy(entry.assetName, ".gz");
}

bool StaysInside(const std::string& name)
{
    // The explicit length 2 keeps the zero byte in the set of refused characters. An empty name or
    // one that ends in a slash has no filename and is refused too.
    const fs::path path = name;
    return name.find_first_of(std::string_view("\\\0", 2)) == std::string::npos && path.is_relative() &&
           path.has_filename() &&
           std::ranges::none_of(path, [](const fs::path& step) { return step == ".." || step == "."; });
}

// The file's length; -1 if there is no such file.
int64_t LengthOf(const fs::path& file)
{
    std::error_code missing;
    return static_cast<int64_t>(fs::file_size(file, missing));
}

// Unpacks a file, but gives up beyond the limit, so that a small download can't fill the device.
bool Unpack(const fs::path& from, const fs::path& to, int64_t limit)
{
    const std::unique_ptr<gzFile_s, int (*)(gzFile)> packed(gzopen(from.c_str(), "rb"), gzclose);
    // gzread would copy a file that isn't in gzip format unchanged, so gzdirect is asked first.
    if (!packed || gzdirect(packed.get()))
        return false;
    std::ofstream out(to, std::ios::binary);
    std::vector<char> piece(1 << 18);
    // With a limit of 300000, pieces of 262144 and 37856 bytes bring it to exactly 0, which still
    // passes; one byte more makes it negative.
    for (int count; limit >= 0 && (count = gzread(packed.get(), piece.data(), piece.size())) > 0; limit -= count)
        out.write(piece.data(), count);

    // Damaged data ends the loop just as the end of the file does; only gzerror tells them apart.
    int error = Z_OK;
    gzerror(packed.get(), &error);
    return error == Z_OK && limit >= 0 && out.flush();
}

} // namespace

bool ContentMirror::IsSafe(const Entry& entry)
{
    return StaysInside(entry.assetName) && StaysInside(StoredName(entry)) && StoredName(entry) != BUFFER_NAME &&
           entry.assetSize >= 0;
}

fs::path ContentMirror::SidecarOf(const fs::path& name) const
{
    return (folder / name).replace_extension().concat(SIDECAR_MARK).concat(".json");
}

bool ContentMirror::IsCurrent(const Entry& entry) const
{
    const auto sidecar = Engine::ReadFile(SidecarOf(entry.assetName));
    try {
        const auto stored = sidecar ? std::optional(Json::Parse<Entry>(*sidecar)) : std::nullopt;
        // The checksum is that of the file as it was sent, perhaps packed, so it is compared with
        // the sidecar's and not computed from the stored file.
        return stored && stored->assetCRC == entry.assetCRC && stored->assetSize == entry.assetSize &&
               LengthOf(folder / StoredName(entry)) == entry.assetSize;
    } catch (const Json::Error&) {
        return false;
    }
}

std::vector<ContentMirror::Entry> ContentMirror::Validate(const std::vector<Entry>& manifest) const
{
    std::set<fs::path> listed;
    std::vector<Entry> missing;
    for (const Entry& entry : manifest) {
        if (!IsSafe(entry)) {
            Engine::LogWarning("the manifest's file {} is left out: it can't be stored", entry.assetName);
            continue;
        }
        listed.insert({folder / StoredName(entry), SidecarOf(entry.assetName)});
        if (!IsCurrent(entry))
            missing.push_back(entry);
    }

    std::error_code error;
    fs::create_directories(folder, error);
    // Collected first and deleted afterwards, so that the folder doesn't change while it is being
    // walked. A buffer left from an earlier run isn't listed and goes too.
    std::vector<fs::path> unlisted;
    for (fs::recursive_directory_iterator file(folder, error), end; file != end; file.increment(error))
        if (!file->is_directory(error) && !listed.contains(file->path()))
            unlisted.push_back(file->path());
    for (const fs::path& file : unlisted)
        fs::remove(file, error);
    return missing;
}

bool ContentMirror::Prepare(const Entry& entry) const
{
    if (!IsSafe(entry))
        return false;
    std::error_code error;
    fs::remove(Buffer(), error);
    fs::remove(SidecarOf(entry.assetName), error);
    fs::create_directories((folder / StoredName(entry)).parent_path(), error);
    return !error;
}

bool ContentMirror::Store(const Entry& entry, uint32_t receivedCrc) const
{
    const fs::path target = folder / StoredName(entry);
    // An empty transfer isn't a gzip stream and Unpack would refuse it, so it is moved as it is.
    const bool isPacked = StoredName(entry) != entry.assetName && LengthOf(Buffer()) != 0;
    std::error_code error;
    bool isStored = receivedCrc == entry.assetCRC;
    if (isStored && isPacked)
        isStored = Unpack(Buffer(), target, entry.assetSize);
    else if (isStored)
        fs::rename(Buffer(), target, error);

    isStored = isStored && !error && LengthOf(target) == entry.assetSize;
    fs::remove(Buffer(), error);
    if (!isStored)
        fs::remove(target, error);
    return isStored && Engine::ReplaceFile(SidecarOf(entry.assetName), Json::WriteText(entry));
}
