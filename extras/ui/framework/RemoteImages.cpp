/*
 * Puts downloaded pictures into images, either through an AsyncImageController on the image's own
 * object or by a direct download that sets the sprite when the bytes arrive.
 */
#include "extras/ui/framework/RemoteImages.h"

#include "engine/scene/ComponentClass.h"
#include "ui/framework/images/CacheManager.h"
#include "ui/framework/images/DownloadManager.h"

namespace Tzor::Trevane::UI {

static const Engine::ComponentClasses<UIImage> remoteImageClasses;

void UIImage::SetAsyncSprite(std::string path)
{
    // Path and callback may be set in either order, as both calls reach the same controller.
    Object().GetOrAdd<AsyncImageController>().SetSpriteToLoad(std::move(path));
}

void UIImage::RegisterOnAsyncSpriteLoaded(std::function<void()> callback)
{
    Object().GetOrAdd<AsyncImageController>().SetOnLoad(std::move(callback));
}

void DownloadTextureToImage(const std::string& imageId, Engine::Handle<Engine::Image> image, bool fullPath)
{
    const std::string url = fullPath ? imageId : developmentImageBase + imageId;
    Krel::DownloadManager::Instance().fetch(url, [image](const std::optional<std::string>& bytes) {
        // The image may be destroyed during the download, so its handle is tested here. Without an
        // image or bytes, nothing is decoded.
        const auto texture = bytes && image ? CacheManager::Decode(*bytes) : nullptr;
        if (texture)
            image.Get()->SetSprite(Engine::Sprite::Whole(texture));
    });
}

} // namespace Tzor::Trevane::UI
