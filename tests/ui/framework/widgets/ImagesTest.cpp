/*
 * Checks how pictures reach an Image from memory, from the disk cache or by a fetch, and what
 * happens to bad or late answers. The fixture replaces the download function with one that only
 * counts the call and stores its callback in underWay, so each test decides when and with what a
 * fetch is answered. Asking creates a picture and Ask sends it to a path; steps let fetches begin
 * and Settle lets the fade end. The cache works in a temporary folder and sits in an optional, so
 * that a test can build it anew over the same files.
 */
#include "../windows/WindowScene.h"
#include "support/TemporaryFolder.h"
#include "ui/framework/images/AsyncImage.h"
#include "ui/framework/images/CacheManager.h"
#include "ui/framework/images/DownloadManager.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/framework/layout/UIUtility.h"

#include <chrono>

namespace {

using Tzor::Trevane::UI::AsyncImageController;
using Tzor::Trevane::UI::AsyncImageLoaderManager;

struct RemoteImages : WindowScene
{
    Tzor::Trevane::TemporaryFolder folder;
    std::optional<CacheManager> cache{std::in_place, folder.path};
    std::map<std::string, std::function<void(std::optional<std::string>)>> underWay;
    int fetches = 0;

    RemoteImages()
    {
        // Holds this, so no fetch may begin after the fixture has gone.
        Krel::DownloadManager::Instance().fetch = [this](const std::string& url, auto done) {
            fetches++;
            underWay[url] = done;
        };
    }

    static std::string PngOf(int width) { return Engine::Picture(width, 1).EncodePng(); }
    static int WidthOf(const Engine::Image& image)
    {
        return image.GetSprite() ? image.GetSprite().Get()->area.width : 0;
    }

    Engine::Image& Asking(const std::string& path)
    {
        auto& image = world.Create("Picture").Add<Engine::Image>();
        // Not 1, so that the end of the fade shows whether the picture's own alpha comes back.
        image.SetAlpha(0.8f);
        Ask(image, path);
        return image;
    }
    static AsyncImageController& Ask(const Engine::Image& image, const std::string& path)
    {
        auto& controller = image.Object().GetOrAdd<AsyncImageController>();
        controller.SetSpriteToLoad(path);
        return controller;
    }
};

} // namespace

TEST_F(RemoteImages, APictureFadesInAndIsFetchedOnce)
{
    Engine::Image& first = Asking("https://a/pic.png");
    // The same file name on another host: a cache that went by the name alone would mix the two
    // up.
    Engine::Image& namesake = Asking("https://b/pic.png");
    Step();
    EXPECT_EQ(fetches, 1); // only one fetch begins in each frame
    Step();
    EXPECT_EQ(first.GetColor().a, 0);
    underWay["https://a/pic.png"](PngOf(3));
    underWay["https://b/pic.png"](PngOf(5));
    Settle();
    EXPECT_EQ(first.GetColor().a, 0.8f);
    EXPECT_EQ(WidthOf(namesake), 5);

    Engine::Image& fromMemory = Asking("https://a/pic.png");
    Step();
    EXPECT_EQ(fromMemory.GetSprite(), first.GetSprite());
    // Empties the memory, so the next request has to come from the disk; the count of fetches
    // stays at 2.
    AsyncImageLoaderManager::Instance().ClearDLC();
    Engine::Image& fromDisk = Asking("https://a/pic.png");
    Step();
    EXPECT_EQ(WidthOf(fromDisk), 3);
    EXPECT_EQ(fetches, 2);
}

TEST_F(RemoteImages, StaleAndBadAnswersChangeNoSprite)
{
    Engine::Image& image = Asking("https://a/dropped");
    // Replaces the first request before a frame has passed, so that one is never fetched.
    Ask(image, "https://a/late").SetOnLoad(Note("answer"));
    Engine::Image& gone = Asking("https://a/gone");
    Step(2);
    EXPECT_FALSE(underWay.contains("https://a/dropped"));
    gone.Object().Destroy();

    for (const std::optional<std::string>& bad :
         {std::optional<std::string>(), {"<html>"}, {PngOf(CacheManager::MAX_SIDE + 1)}}) {
        // Bad answers call back too, so the count grows and gives each round a new address.
        const std::string url = fmt::format("https://a/bad{}", calls.size());
        Ask(image, url);
        Step(2);
        underWay.at(url)(bad);
    }
    // Has to be checked before the answers below, which are good pictures.
    EXPECT_TRUE(std::filesystem::is_empty(folder.path / "CachedImages"));
    underWay["https://a/late"](PngOf(3));
    underWay["https://a/gone"](PngOf(3));
    Settle();
    EXPECT_EQ(WidthOf(image), 0);
    EXPECT_EQ(image.GetColor().a, 0.8f);
    EXPECT_EQ(calls.size(), 4u);
}

TEST_F(RemoteImages, ATemplateLendsItsSprite)
{
    Engine::Image& image = Asking("ui_bundle/Krel/CommonIcons/GuildIcons/guild_icon_none");
    Settle();
    ASSERT_TRUE(image.GetSprite());
    EXPECT_EQ(image.GetSprite().Get()->name, "guild_icon_none");
}

TEST_F(RemoteImages, TheCacheKeepsItsNewestFilesAndStaysInItsFolder)
{
    const Engine::Texture texture(Engine::Picture(2, 2));
    for (int i = 0; i < 12; i++) {
        cache->SaveTextureToCache(texture, std::to_string(i));
        // Files written in the same moment couldn't be told apart by age, so file i is made i
        // hours old. The new cache below keeps the ten newest, 0 to 9.
        std::filesystem::last_write_time(folder.path / "CachedImages" / std::to_string(i),
                                         std::filesystem::file_time_type::clock::now() - std::chrono::hours(i));
    }
    cache->SaveTextureToCache(texture, "../outside");
    EXPECT_FALSE(std::filesystem::exists(folder.path / "outside"));

    cache.emplace(folder.path);
    EXPECT_TRUE(cache->LoadTexture("9"));
    EXPECT_FALSE(cache->LoadTexture("10"));
    EXPECT_FALSE(cache->LoadTexture("11"));

    cache.emplace(folder.path / "CachedImages" / "9"); // a file, so the cache can't make its folder there
    cache->SaveTextureToCache(texture, "0");
    EXPECT_FALSE(cache->LoadTexture("0"));
}

TEST_F(RemoteImages, AtlasesFindSpritesByName)
{
    EXPECT_FALSE(KrelSpriteManager::Find("icon_sc").IsSet());
    const auto& sprites = world.Create("Sprites").Add<KrelSpriteManager>();
    EXPECT_EQ(KrelSpriteManager::Find("Icon_SC").Get()->name, "icon_sc");
    EXPECT_TRUE(sprites.GetSprite("KrelAtlas_CardArt02", "card_icon_tower_king"));
    // The sprite exists, as the search above shows, but in another atlas.
    EXPECT_FALSE(sprites.GetSprite("KrelAtlas_Stickers", "icon_sc").IsSet());
    EXPECT_FALSE(sprites.GetSprite("Nowhere", "icon_sc").IsSet());
    EXPECT_FALSE(sprites.GetSprite("").IsSet());
}
