/*
 * Keeps pictures as files in one folder, each named by a hash of its address. The constructor
 * makes the folder and then purges it. If the folder can't be made, cacheEnabled is false: saving
 * writes nothing, and loading returns null.
 */
#include "ui/framework/images/CacheManager.h"

#include "engine/File.h"
#include "engine/Log.h"
#include "foundation/storage/Digest.h"

CacheManager::CacheManager(const std::filesystem::path& temporaryCache) : folder(temporaryCache / "CachedImages")
{
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    cacheEnabled = !error;
    PurgeCache();
}

std::string CacheManager::FileNameFor(std::string_view url)
{
    return Tzor::Trevane::Sha256(url) + ".png";
}

bool CacheManager::Accepts(const std::filesystem::path& fileName) const
{
    // Only a bare name passes: "a.png" equals its last part, but "x/a.png" doesn't. ".." is its
    // own last part too, so it needs a separate test.
    return cacheEnabled && !fileName.empty() && fileName == fileName.filename() && fileName != "..";
}

void CacheManager::SaveTextureToCache(const Engine::Texture& texture, std::string_view fileName) const
{
    SavePngToCache(texture.Pixels().EncodePng(), fileName);
}

void CacheManager::SavePngToCache(std::string_view png, std::string_view fileName) const
{
    if (Accepts(fileName))
        Engine::ReplaceFile(folder / fileName, png);
}

std::shared_ptr<Engine::Texture> CacheManager::LoadTexture(std::string_view fileName) const
{
    const auto bytes = Accepts(fileName) ? Engine::ReadFile(folder / fileName) : std::nullopt;
    return bytes ? Decode(*bytes) : nullptr;
}

std::shared_ptr<Engine::Texture> CacheManager::Decode(std::string_view bytes)
{
    auto picture = Engine::Picture::Decode(bytes, MAX_SIDE);
    return picture ? std::make_shared<Engine::Texture>(std::move(*picture)) : nullptr;
}

void CacheManager::PurgeCache() const
{
    std::error_code error;
    std::vector<std::pair<std::filesystem::file_time_type, std::filesystem::path>> files;
    for (std::filesystem::directory_iterator entry(folder, error), end; entry != end; entry.increment(error))
        if (entry->is_regular_file(error))
            files.emplace_back(entry->last_write_time(error), entry->path());
    // The newest come first. With 13 files, the loop below keeps those at 0 to 9 and removes those
    // at 10 to 12.
    std::ranges::sort(files, std::greater());
    for (size_t i = CACHE_SIZE; i < files.size(); i++) {
        Engine::LogInfo("CacheManager: Purging: {}", files[i].second.filename().string());
        std::filesystem::remove(files[i].second, error);
    }
}
