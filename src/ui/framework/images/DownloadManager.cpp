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
    request.maxBytes = 8 << 20;
    request.followsRedirects = true;
    ClientManager::Instance().Http().Send(std::move(request), [done = std::move(done)](HttpResult result) {
        const bool isGood = result.state == HttpState::FINISHED && result.response.statusCode / 100 == 2;
        done(isGood ? std::optional(std::move(result.response.body)) : std::nullopt);
    });
}

void DownloadManager::Download(const std::string& url, bool keep, SpriteCallback callback)
{
    fetch(url, [=, self = Engine::Handle(this)](std::optional<std::string> bytes) {
        if (!self)
            return;
        const auto texture = bytes ? CacheManager::Decode(*bytes) : nullptr;
        if (const CacheManager* cache = keep && texture ? CacheManager::Existing() : nullptr) {
            if (bytes->starts_with("\x89PNG")) // encoding it again would hold up the frame
                cache->SavePngToCache(*bytes, CacheManager::FileNameFor(url));
            else
                cache->SaveTextureToCache(*texture, CacheManager::FileNameFor(url));
        }
        callback(texture ? Engine::Sprite::Whole(texture) : nullptr);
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
    Download(url, true, std::move(callback));
}

void DownloadManager::DownloadTextureToImage(const std::string& imageId, Engine::Handle<Engine::Image> image,
                                             bool fullPath)
{
    Download(fullPath ? imageId : developmentImageBase + imageId, false,
             [image](std::shared_ptr<Engine::Sprite> sprite) {
                 if (sprite && image)
                     image.Get()->SetSprite(sprite);
             });
}

} // namespace Krel
