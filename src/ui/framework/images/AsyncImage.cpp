/*
 * Loads the sprites of images from a queue and fades them in. SetSpriteToLoad adds a request, and
 * the routine Process takes requests from the front and serves each from the downloads or from a
 * template. The answer passes through DeliverSprite to SetSprite, which starts the fade. Both ends
 * compare the path with the one that the controller wants now, so a late answer for an older path
 * leaves the image as it is.
 */
#include "ui/framework/images/AsyncImage.h"

#include "assets/AssetManager.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "ui/framework/images/DownloadManager.h"
#include "ui/framework/widgets/CountUp.h"

namespace Tzor::Trevane::UI {

static const Engine::ComponentClasses<AsyncImageController> asyncImageClasses;

static void DeliverSprite(const AsyncImageLoaderManager::Request& request, Engine::AssetRef<Engine::Sprite> sprite)
{
    // Loading may take many frames. The callback of a controller uses its `this`, so it must not
    // run once the requester has gone.
    if (request.requester && request.onLoad)
        request.onLoad({request.spritePath, std::move(sprite)});
}

AsyncImageLoaderManager& AsyncImageLoaderManager::Instance()
{
    if (!Existing())
        Engine::World::Instance().Create("pf_core_async_image_loader_manager").Add<AsyncImageLoaderManager>();
    return *Existing();
}

void AsyncImageLoaderManager::LoadSpriteAsync(Request request)
{
    loadRequests.push_back(std::move(request));
    if (!processing.IsRunning())
        processing = StartRoutine(Process());
}

Engine::Routine AsyncImageLoaderManager::Process()
{
    // When the queue was idle, this lets a controller set several paths in one frame: the requests
    // for all but the last are then dropped before they load.
    co_await Engine::NextFrame();
    while (!loadRequests.empty()) {
        const Request request = std::move(loadRequests.front());
        loadRequests.pop_front();
        if (!request.requester || request.requester.Get()->SpriteToLoad() != request.spritePath)
            continue;
        const bool wasInMemory =
            request.spritePath.starts_with("http") ? ServeDownload(request) : ServeTemplate(request);
        if (!wasInMemory)
            co_await Engine::NextFrame();
    }
}

bool AsyncImageLoaderManager::ServeDownload(const Request& request)
{
    if (const auto found = dlcSprites.find(request.spritePath); found != dlcSprites.end()) {
        DeliverSprite(request, found->second);
        return true;
    }
    const auto keep = [self = Engine::Handle(this), request](std::shared_ptr<Engine::Sprite> sprite) {
        // A failed download is stored as null, so later requests for the address get an empty
        // answer at once, not a new download.
        if (self)
            self.Get()->dlcSprites.emplace(request.spritePath, sprite);
        DeliverSprite(request, sprite);
    };
    Krel::DownloadManager::Instance().DownloadTextureToSprite(request.spritePath, keep, true);
    return false;
}

bool AsyncImageLoaderManager::ServeTemplate(const Request& request)
{
    AssetManager* assets = AssetManager::Existing();
    if (!assets)
        return true;
    const std::string id = request.spritePath + ".prefab";
    // Asked before LoadAsset, since the load itself may bring the template into memory.
    const bool wasInMemory = assets->GetLoadedAsset(id);
    const auto takeSprite = [request](std::shared_ptr<Engine::Asset> asset) {
        const auto model = std::dynamic_pointer_cast<Engine::Template>(asset);
        if (const auto* image = model ? model->Root().Get<Engine::Image>() : nullptr)
            DeliverSprite(request, image->GetSprite());
    };
    assets->LoadAsset(id, takeSprite, AssetStorage::TEMPORARY);
    return wasInMemory;
}

void AsyncImageController::OnCreate()
{
    // If an answer came first, Show has already stored the alpha. Hiding the image now could leave
    // it invisible, as no other answer need follow.
    if (originalAlpha)
        return Show();
    originalAlpha = Color().a;
    fading = true;
    Image().SetAlpha(0);
}

void AsyncImageController::OnDisable()
{
    // Otherwise an image disabled during its fade, or before its answer, would keep a passing
    // alpha.
    if (fading && Listens())
        Show();
}

void AsyncImageController::SetSpriteToLoad(std::string path)
{
    spriteToLoad = std::move(path);
    AsyncImageLoaderManager::Instance().LoadSpriteAsync(
        {this, spriteToLoad, [this](const AsyncImageLoaderManager::Response& response) { SetSprite(response); }});
}

void AsyncImageController::SetSprite(const AsyncImageLoaderManager::Response& response)
{
    if (response.spriteLoadedId == spriteToLoad) {
        if (response.sprite)
            Image().SetSprite(response.sprite);
        // Ends an earlier fade, so that two don't set the alpha in turn.
        StopRoutines();
        if (Object().IsActive())
            StartRoutine(FadeIn());
        else
            Show();
    }
    // Works on a copy, since the callback may replace onLoad while it runs.
    if (const auto callback = onLoad)
        callback();
}

Engine::Routine AsyncImageController::FadeIn()
{
    fading = true;
    // Starts from the present alpha: from 0 towards 0.8, half the progress gives 0.4. An image
    // that is already fully shown doesn't flicker.
    const float start = Color().a;
    for (::UI::CountUp fade(fadeTime); fade.Advance();) {
        Image().SetAlpha(Engine::Lerp(start, originalAlpha.value_or(start), static_cast<float>(fade.Progress())));
        co_await Engine::NextFrame();
    }
    Show();
}

void AsyncImageController::Show()
{
    originalAlpha = originalAlpha.value_or(Color().a);
    Image().SetAlpha(*originalAlpha);
    fading = false;
}

} // namespace Tzor::Trevane::UI
