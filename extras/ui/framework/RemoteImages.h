#pragma once
// Two ways to show a picture from the network, for other games. In this game, the news has an AsyncImageController on
// the object of each image, and the friends list asks the DownloadManager, which keeps what it has loaded.

#include "ui/framework/images/AsyncImage.h"

namespace Tzor::Trevane::UI {

// An image that adds an AsyncImageController to its object when it first needs one.
class UIImage : public Engine::Image
{
public:
    void SetAsyncSprite(std::string path);
    void RegisterOnAsyncSpriteLoaded(std::function<void()> callback);
};

// A developer's setting: the address, ending in a slash, that is put before an image's id if `fullPath` is false.
inline std::string developmentImageBase;

// Downloads the picture without the cache. After a failure the image keeps its sprite.
void DownloadTextureToImage(const std::string& imageId, Engine::Handle<Engine::Image> image, bool fullPath);

} // namespace Tzor::Trevane::UI
