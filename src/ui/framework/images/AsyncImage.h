#pragma once
// Images whose sprite comes later and fades in:
//
//     picture.Get()->Object().GetOrAdd<AsyncImageController>().SetSpriteToLoad(news.image);
//
// A path that begins with "http" is downloaded. Any other is the id, without the ending ".prefab", of a template whose
// root has an image.

#include "canvas/Image.h"
#include "engine/scene/Singleton.h"

#include <deque>
#include <map>

namespace Tzor::Trevane::UI {

class AsyncImageController;

// Loads the sprites of all AsyncImageControllers, one request after the other. It starts at most one load in a frame,
// but delivers any number of pictures that are in memory. It is made at its first use and ends with the scene.
class AsyncImageLoaderManager : public Engine::Singleton<AsyncImageLoaderManager>
{
public:
    struct Response
    {
        std::string spriteLoadedId;
        Engine::AssetRef<Engine::Sprite> sprite; // none after a failed download
    };

    // A request is dropped without an answer if, when its turn comes, the requester has gone or wants another path, or
    // if the template has no image.
    struct Request
    {
        Engine::Handle<AsyncImageController> requester;
        std::string spritePath;
        std::function<void(const Response&)> onLoad;
    };

    static AsyncImageLoaderManager& Instance();

    void LoadSpriteAsync(Request request);
    void ClearDLC() { dlcSprites.clear(); } // forgets the downloads, also those that failed

private:
    Engine::Routine Process();

    // Both fetch the picture for the request, and return whether it was in memory.
    bool ServeDownload(const Request& request);
    bool ServeTemplate(const Request& request);

    std::map<std::string, std::shared_ptr<Engine::Sprite>> dlcSprites;
    std::deque<Request> loadRequests;
    Engine::RoutineHandle processing;
};

// Keeps the image on its object invisible until the first answer. After a failed download the image shows the sprite
// that it had.
class AsyncImageController : public Engine::Component
{
public:
    const std::string& SpriteToLoad() const { return spriteToLoad; }
    void SetSpriteToLoad(std::string path);

    // Called for every answer, even one for a path that is no longer wanted.
    void SetOnLoad(std::function<void()> callback) { onLoad = std::move(callback); }

    Engine::Image& Image() const { return Object().GetOrAdd<Engine::Image>(); }
    Engine::Color Color() const { return Image().GetColor(); }
    void SetColor(const Engine::Color& color) { Image().SetColor(color); }

    void SetSprite(const AsyncImageLoaderManager::Response& response);

    template <class F> static void Fields(F& f)
    {
        f("fadeTime", &AsyncImageController::fadeTime);
        f.Unserialised(&AsyncImageController::originalAlpha);
    }

private:
    void OnCreate() override;
    void OnDisable() override;
    Engine::Routine FadeIn();
    void Show();

    float fadeTime = 0.1f;
    std::optional<float> originalAlpha;
    std::string spriteToLoad;
    bool fading = false; // the image is fading in, or still invisible
    std::function<void()> onLoad;
};

} // namespace Tzor::Trevane::UI
