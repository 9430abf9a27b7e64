#include "AssetScene.h"
#include "assets/AssetLoader.h"
#include "engine/scene/Template.h"

#include <gmock/gmock.h>

namespace Tzor {

using namespace Engine;
using Assets = AssetScene;
using testing::ElementsAre;
using testing::HasSubstr;

TEST(AssetIds, NameTheirBundleSceneAndLevel)
{
    EXPECT_EQ(AssetManager::GetBundleFromId("Art/UI_BUNDLE/x_bundle/a.prefab"), "ui_bundle");
    EXPECT_EQ(AssetManager::GetBundleFromId("GameMode/Menu"), "");
    EXPECT_EQ(AssetManager::GetSceneFromId("Transition_Bundle/Transition"), "Transition");
    EXPECT_EQ(AssetManager::GetSceneFromId("a/b/c"), "");
    EXPECT_EQ(AssetManager::GetAdditiveSceneFromId("a/Ford_merged"), "Ford_additive");
    EXPECT_EQ(AssetManager::GetAssetIdFromBundlePath("Ford_Merged_Bundle/x"), "ford_merged");
    EXPECT_EQ(NameOfId("ui_bundle/4.0_Store/4.2.4_Checkout.low.glb"), "4.2.4_Checkout");
}

TEST_F(Assets, AreRegisteredByTheirFirstStorage)
{
    WriteBundle("Bundles/ui_bundle", {{"ui_bundle/a.txt", "A"}, {"ui_bundle/b.txt", "B"}, {"ui_bundle/c.txt", "C"}});
    WriteBundle("Resources", {{"gamemode/menu.prefab", "{}"}, {"gamemode/menu.txt", "text"}});
    EXPECT_FALSE(manager.LoadAsset("ui_bundle/a.txt", AssetStorage::TEMPORARY)) << "the bundle isn't available yet";
    EXPECT_TRUE(Resources::Load<Template>("GameMode/Menu"));
    EXPECT_EQ(Resources::Load<TextAsset>("GameMode/Menu")->bytes, "text");

    ASSERT_TRUE(manager.LoadBundleNow("UI_Bundle"));
    const auto first = manager.LoadAsset<TextAsset>("UI_Bundle/A.txt", AssetStorage::TEMPORARY);
    EXPECT_EQ(manager.LoadAsset("ui_bundle/a.txt", AssetStorage::PERMANENT), first);
    manager.LoadAsset("ui_bundle/b.txt", AssetStorage::PERMANENT);
    EXPECT_TRUE(manager.LoadAsset("ui_bundle/c.txt", AssetStorage::CUSTOM));
    EXPECT_FALSE(manager.LoadAsset("ui_bundle/d.txt", AssetStorage::PERMANENT));
    manager.PurgeAssets();
    EXPECT_THAT(manager.GetAssets(), ElementsAre(testing::Key("ui_bundle/b.txt")));
    EXPECT_THAT(manager.GetAssetNamesFromBundle("ui_bundle", "/c."), ElementsAre("assets/bundles/ui_bundle/c.txt"));

    const auto old = manager.GetLoadedAsset("ui_bundle/b.txt")->obj;
    manager.UnloadBundle("UI_Bundle", true);
    std::shared_ptr<Asset> again;
    manager.LoadAsset(
        "ui_bundle/b.txt", [&](auto asset) { again = asset; }, AssetStorage::TEMPORARY, true);
    Frames(2);
    EXPECT_TRUE(again && again != old);
    EXPECT_FALSE(manager.GetBundle("ui_bundle"));
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(Assets, EveryCallerOfABundleHearsHowItWent)
{
    WriteBundle("Bundles/fine_bundle", {{"fine_bundle/a.txt", "A"}});
    Trevane::WriteFile(folder.path / "Bundles/torn_bundle", "no archive at all");
    std::vector<std::string> results;
    for (const char* name : {"fine_bundle", "fine_bundle", "absent_bundle", "torn_bundle"})
        manager.LoadBundle(name, [&](const std::string& result) { results.push_back(result); });
    Frames(2);
    EXPECT_THAT(results, ElementsAre("", "", "error", "error"));
    EXPECT_EQ(manager.GetBundles().size(), 1u);
    EXPECT_THAT(errors, ElementsAre(HasSubstr("torn_bundle is damaged")));
}

TEST_F(Assets, WhatIsDamagedOrMissingGivesOneLine)
{
    WriteBundle("Bundles/ui_bundle", {{"ui_bundle/a.txt", "precious"}, {"ui_bundle/b.prefab", R"({"nmae": 1})"}});
    std::string bytes = Trevane::ReadFile(folder.path / "Bundles/ui_bundle");
    bytes[bytes.find("precious")] = 'P';
    Trevane::WriteFile(folder.path / "Bundles/ui_bundle", bytes);

    EXPECT_FALSE(AssetRef<TextAsset>("ui_bundle/a.txt"));
    EXPECT_FALSE(AssetRef<Template>("ui_bundle/b.prefab"));
    EXPECT_FALSE(AssetRef<Template>("ui_bundle/c.prefab"));
    EXPECT_THAT(errors, ElementsAre(HasSubstr("damaged at"), HasSubstr("nmae"), HasSubstr("c.prefab\" is missing")));
}

TEST_F(Assets, ABundleThatCantBeOpenedGivesOneLineForAllItsAssetsAndIsTriedAgain)
{
    std::filesystem::create_directories(folder.path / "Bundles");
    Trevane::WriteFile(folder.path / "Bundles/ui_bundle", "cut short");
    EXPECT_FALSE(manager.LoadBundleNow("ui_bundle"));
    for (const char* id : {"ui_bundle/a.txt", "ui_bundle/b.txt", "absent_bundle/c.txt"})
        EXPECT_FALSE(AssetRef<TextAsset>(id));
    EXPECT_THAT(errors, ElementsAre(HasSubstr("ui_bundle is damaged"), HasSubstr("c.txt\" is missing")));

    std::filesystem::remove(folder.path / "Bundles/ui_bundle");
    WriteBundle("Bundles/ui_bundle", {{"ui_bundle/a.txt", "whole"}});
    EXPECT_TRUE(AssetRef<TextAsset>("ui_bundle/a.txt"));
}

TEST_F(Assets, ScenesReplaceEachOtherAndSayWhenTheyCant)
{
    for (const char* name : {"menu", "ford_merged", "ford_additive", "nook_merged"})
        WriteScene(name);
    EXPECT_EQ(LoadScene("ford_merged_bundle/ford_merged"), "loaded: ford_merged");

    manager.wantsAdditiveScene = [](const std::string&) { return true; };
    EXPECT_EQ(LoadScene("ford_merged_bundle/ford_merged"), "loaded: ford_merged ford_additive");
    EXPECT_EQ(LoadScene("nook_merged_bundle/nook_merged"), "loaded: nook_merged");
    EXPECT_EQ(LoadScene("Menu_Bundle/Menu"), "loaded: menu");
    EXPECT_THAT(errors, testing::IsEmpty());
    EXPECT_TRUE(manager.GetBundles().empty());

    for (const char* id : {"", "menu_bundle/other", "absent_bundle/absent"})
        EXPECT_EQ(LoadScene(id), "failed: menu") << id;
    EXPECT_EQ(errors.size(), 3u);
}

} // namespace Tzor
