#pragma once
// Fetches pictures that aren't part of the client, such as those of news and friends. It is made at its first use and
// ends with the scene; downloads that are under way then are dropped.

#include "canvas/Image.h"
#include "engine/scene/Singleton.h"

namespace Krel {

class DownloadManager : public Engine::Singleton<DownloadManager>
{
public:
    using SpriteCallback = std::function<void(std::shared_ptr<Engine::Sprite>)>;

    // Downloads a file. It calls `done` once, on the main thread: with the file's content, or with none after any
    // failure.
    using Fetch = std::function<void(const std::string& url, std::function<void(std::optional<std::string>)> done)>;

    // The address of the folder with all images whose ids aren't full addresses. Each deployment sets it. It ends in a
    // slash.
    static inline std::string contentImageBase;

    Fetch fetch = FetchOverHttp;

    static DownloadManager& Instance();

    // With `fullPath`, the id is the picture's full address. The callback gets null after a failure. For a picture in
    // the cache on disk it is called before the function returns. Without a callback the picture is only put into the
    // cache.
    void DownloadTextureToSprite(const std::string& imageId, SpriteCallback callback, bool fullPath);

private:
    static void FetchOverHttp(const std::string& url, std::function<void(std::optional<std::string>)> done);
};

} // namespace Krel
