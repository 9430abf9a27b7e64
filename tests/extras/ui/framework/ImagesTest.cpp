/*
 * Checks where interface images get their pictures: from the network, from a placeholder or from
 * the templates of a family. Downloads never leave the process, since the fetch function is
 * replaced by one that notes the address and keeps the callback. The test then answers when it
 * likes, with a picture or with a failure.
 */
#include "../../../ui/framework/windows/WindowScene.h"
#include "extras/ui/framework/FamilyIcons.h"
#include "extras/ui/framework/RemoteImages.h"
#include "ui/framework/images/DownloadManager.h"

using namespace Tzor::Trevane::UI;

using OlderImages = WindowScene;

TEST_F(OlderImages, APictureFromTheNetworkIsAPropertyOfItsImage)
{
    std::function<void(std::optional<std::string>)> answer;
    Krel::DownloadManager::Instance().fetch = [&](const std::string& url, auto done) {
        calls.push_back(url);
        // Kept for the test to call. It is empty until the first fetch, and calling it then would
        // throw.
        answer = done;
    };
    auto& image = world.Create("Picture").Add<UIImage>();
    // The pictures differ in width, so the width tells which one is shown, and 0 means none.
    const auto width = [&] { return image.GetSprite() ? image.GetSprite().Get()->area.width : 0; };
    image.SetAsyncSprite("https://a/pic.png");
    image.RegisterOnAsyncSpriteLoaded(Note("answer"));
    Step();
    answer(Engine::Picture(3, 1).EncodePng());
    EXPECT_EQ(width(), 3);
    EXPECT_THAT(calls, testing::ElementsAre("https://a/pic.png", "answer"));

    developmentImageBase = "https://b/";
    // A bare file name is completed with developmentImageBase, which must be set before the call.
    DownloadTextureToImage("pic.png", &image, false);
    EXPECT_EQ(calls.back(), "https://b/pic.png");
    answer(Engine::Picture(7, 1).EncodePng());
    // A failed download leaves the earlier picture in place, so the width stays 7.
    answer(std::nullopt);
    EXPECT_EQ(width(), 7);

    Krel::DownloadManager::Instance().DownloadTextureToSprite("https://a/pic.png", {}, true);
    answer(Engine::Picture(5, 1).EncodePng()); // works without a callback
}

TEST_F(OlderImages, AnUnknownPropertyGetsThePlaceholderInFrontOfItsRow)
{
    Engine::SceneObject& row = world.Create("Row");
    world.Create("Name", &row);
    const Engine::SceneObject* icon = Tzor::Trevane::UI::FamilyIcons::CreatePropertyIcon("unheard_of", &row);
    // The icon goes in front of the child that was already there. The assertion also makes sure
    // that icon isn't null before it is used.
    ASSERT_EQ(icon, &row.Child(0));
    EXPECT_TRUE(icon->Get<Engine::Image>()->GetSprite());
}

TEST_F(OlderImages, AFamilyHasOnlyThePicturesOfItsOwnTemplate)
{
    using namespace Tzor::Trevane::UI::FamilyIcons;
    ASSERT_TRUE(GetIcon("burning") && GetModifier("burning"));
    EXPECT_EQ(GetIcon("burning").Get()->name, "icon_flame");
    EXPECT_NE(GetModifier("burning").Get(), GetIcon("burning").Get());
    // The placeholder has no modifier, and the lookup doesn't borrow one from another family.
    EXPECT_FALSE(GetModifier("placeholder"));
    // Unlike CreatePropertyIcon, these lookups don't fall back to the placeholder.
    EXPECT_FALSE(GetIcon("unheard_of") || GetModifier("unheard_of"));
}
