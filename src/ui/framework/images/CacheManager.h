#pragma once
// Downloaded pictures, kept on the device between runs as PNG files. Core has one for the whole run. Old files are
// deleted only when the manager is made. If reading or writing a file fails, the picture is just downloaded again.

#include "engine/SingleInstance.h"
#include "graphics/images/Texture.h"

#include <filesystem>

class CacheManager : public Engine::SingleInstance<CacheManager>
{
public:
    static constexpr size_t CACHE_SIZE = 10; // the number of files that a purge keeps
    static constexpr int MAX_SIDE = 2048;    // pixels; a larger picture isn't decoded

    // The pictures are kept in "CachedImages" below the folder `temporaryCache`, which the operating system may empty.
    explicit CacheManager(const std::filesystem::path& temporaryCache);

    // Gives each address a plain file name of its own.
    static std::string FileNameFor(std::string_view url);

    // Does nothing if the name contains a folder.
    void SaveTextureToCache(const Engine::Texture& texture, std::string_view fileName) const;
    void SavePngToCache(std::string_view png, std::string_view fileName) const;
    std::shared_ptr<Engine::Texture> LoadTexture(std::string_view fileName) const; // null if there is no such file

    void PurgeCache() const; // deletes all but the newest files

    // Null if the bytes are no PNG or JPEG file, or one that is too large.
    static std::shared_ptr<Engine::Texture> Decode(std::string_view bytes);

private:
    bool Accepts(const std::filesystem::path& fileName) const;

    std::filesystem::path folder;
    bool cacheEnabled = true;
};
