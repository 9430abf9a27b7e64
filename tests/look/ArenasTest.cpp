// Draws every level as the low profile shows it. The pictures are saved in build/screens/arenas.png.

#include "assets/AssetLibrary.h"
#include "engine/File.h"
#include "graphics/Graphics.h"
#include "graphics/Quality.h"
#include "graphics/driver/HeadlessContext.h"
#include "look/Stage.h"
#include "support/Folders.h"
#include "json/Json.h"

#include <gtest/gtest.h>

namespace Look {

TEST(Arenas, EachLevelIsThereAndKeepsToItsTriangles)
{
    using namespace Engine;
    constexpr int WIDTH = 337, HEIGHT = 730;
    const HeadlessContext context;
    AssetLibrary assets;
    // The flag is static and would carry over into later tests, so it is set back after the loop.
    Quality::lowDetailMeshes = true;
    std::vector<std::string> levels{"sc_lvl_arena_merged"};
    const Json::Value leagues = Json::ParseText(ReadFile(SourcePath("content/gamedata/pvpleagues.json")).value());
    for (const Json::Value& league : leagues.at("items").as_array())
        levels.emplace_back(league.at("lid").as_string());

    const Options options{.width = WIDTH, .zoom = 0.925f, .eye = {{0, 74.8f, -56.4f}}, .focus = {{0, 0, -2.9f}}};
    // One column for each level: three levels give a sheet 1011 pixels wide.
    Picture sheet(WIDTH * levels.size(), HEIGHT);
    for (size_t i = 0; i < levels.size(); ++i) {
        // The name fills both places, as in sc_lvl_arena_merged_bundle/sc_lvl_arena_merged.scene.
        Stage stage(fmt::format("{0}_bundle/{0}.scene", levels[i]), options, {float(WIDTH) / HEIGHT, "", 0});
        sheet.Paste(stage.PictureAt(2), i * WIDTH, 0);
        // The counts belong to the drawing that PictureAt has just done, so these checks must stay
        // behind it and inside the loop.
        EXPECT_GT(Graphics::Counts().triangles, 2000) << levels[i];
        EXPECT_LE(Graphics::Counts().triangles, 25'000) << levels[i];
    }
    Quality::lowDetailMeshes = false;
    std::filesystem::create_directories(BuildPath("screens"));
    EXPECT_TRUE(sheet.SavePng(BuildPath("screens/arenas.png")));
}

} // namespace Look
