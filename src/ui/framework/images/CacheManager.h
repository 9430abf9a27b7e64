#pragma once
// Downloaded pictures, kept on the device between runs as PNG files. Core has one for the whole run. It is trimmed only
// when it is made. Whatever fails only means that a picture is downloaded again.

#include "engine/SingleInstance.h"
#include "graphics/images/Texture.h"

#include <filesystem>

class CacheManager : public Engine::SingleInstance<CacheManager>
{
public:
    static constexpr size_t CacheSize = 10; // files that a purge keeps
    static constexpr int MaxSide = 2048;    // pixels; a larger picture isn't decoded

    // Its files lie in "CachedImages" below this folder, which the system may empty.
    explicit CacheManager(const std::filesystem::path& temporaryCache);

    // A plain file name that no other address has.
    static std::string FileNameFor(std::string_view url);

    // A name with a folder in it is refused.
    void SaveTextureToCache(const Engine::Texture& texture, std::string_view fileName) const;
    void SavePngToCache(std::string_view png, std::string_view fileName) const;
    std::shared_ptr<Engine::Texture> LoadTexture(std::string_view fileName) const; // null if there is none

    void PurgeCache() const; // all but the newest files

    // Null if the bytes are no PNG or JPEG file, or one that is too large.
    static std::shared_ptr<Engine::Texture> Decode(std::string_view bytes);

private:
    bool Accepts(const std::filesystem::path& fileName) const;

    std::filesystem::path folder;
    bool cacheEnabled = true;
};
