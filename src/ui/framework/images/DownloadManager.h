#pragma once
// Fetches pictures that aren't part of the client, such as those of news and friends. It is made at its first use and
// ends with the scene; what is under way then is dropped.

#include "canvas/Image.h"
#include "engine/scene/Singleton.h"

namespace Krel {

class DownloadManager : public Engine::Singleton<DownloadManager>
{
public:
    using SpriteCallback = std::function<void(std::shared_ptr<Engine::Sprite>)>;

    // Answers once, on the main thread: with the file, or with none after any failure.
    using Fetch = std::function<void(const std::string& url, std::function<void(std::optional<std::string>)> done)>;

    // A deployment's setting, which ends in a slash: what stands before an id that isn't a full address.
    static inline std::string contentImageBase;

    Fetch fetch = FetchOverHttp;

    static DownloadManager& Instance();

    // The callback gets null after a failure. A picture from the disk's cache is there before this returns.
    void DownloadTextureToSprite(const std::string& imageId, SpriteCallback callback, bool fullPath);

private:
    static void FetchOverHttp(const std::string& url, std::function<void(std::optional<std::string>)> done);
};

} // namespace Krel
