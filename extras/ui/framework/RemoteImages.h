#pragma once
// For templates and screens that treat a picture from the network as a property of an image. This game's news puts an
// AsyncImageController on its images' objects, and its friends list asks the DownloadManager, which keeps what it has
// loaded.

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
