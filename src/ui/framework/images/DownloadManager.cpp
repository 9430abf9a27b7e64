/*
 * Turns a picture's address into a sprite, from the cache on disk if possible and otherwise
 * through `fetch`. A download is decoded and stored before the callback gets its sprite.
 */
#include "ui/framework/images/DownloadManager.h"

#include "engine/scene/World.h"
#include "net/client/ClientManager.h"
#include "net/transport/HttpClient.h"
#include "ui/framework/images/CacheManager.h"

namespace Krel {

DownloadManager& DownloadManager::Instance()
{
    return Existing() ? *Existing() : Engine::World::Instance().Create("download_manager").Add<DownloadManager>();
}

void DownloadManager::FetchOverHttp(const std::string& url, std::function<void(std::optional<std::string>)> done)
{
    using namespace Tzor::Client;
    HttpRequest request;
    request.url = url;
    // 8 times 1,048,576 bytes, which is 8 MiB.
    request.maxBytes = 8 << 20;
    request.followsRedirects = true;
    ClientManager::Instance().Http().Send(std::move(request), [done = std::move(done)](HttpResult result) {
        // The division drops the remainder: 200 to 299 give 2 and pass, while 304 gives 3 and
        // counts as a failure.
        const bool isGood = result.state == HttpState::FINISHED && result.response.statusCode / 100 == 2;
        done(isGood ? std::optional(std::move(result.response.body)) : std::nullopt);
    });
}

void DownloadManager::DownloadTextureToSprite(const std::string& imageId, SpriteCallback callback, bool fullPath)
{
    if (!callback)
        callback = [](const auto&) {};
    const std::string url = fullPath ? imageId : contentImageBase + imageId;
    const std::string fileName = CacheManager::FileNameFor(url);
    if (const auto kept = CacheManager::Existing() ? CacheManager::Instance().LoadTexture(fileName) : nullptr)
        return callback(Engine::Sprite::Whole(kept));
    fetch(url, [=, self = Engine::Handle(this)](std::optional<std::string> bytes) {
        if (!self)
            return;
        const auto texture = bytes ? CacheManager::Decode(*bytes) : nullptr;
        // Only bytes that could be decoded reach the cache, so a broken picture is fetched again
        // next time.
        const CacheManager* cache = texture ? CacheManager::Existing() : nullptr;
        if (cache && bytes->starts_with("\x89PNG")) // stored as it came, since encoding is slow
            cache->SavePngToCache(*bytes, fileName);
        else if (cache)
            cache->SaveTextureToCache(*texture, fileName);
        callback(texture ? Engine::Sprite::Whole(texture) : nullptr);
    });
}

} // namespace Krel
