// Checks the art of the bundles against the game data, and draws it into build/screens/cast_*.png.

#include "animation/ClipPlayer.h"
#include "assets/AssetLibrary.h"
#include "engine/File.h"
#include "engine/scene/Template.h"
#include "graphics/Graphics.h"
#include "graphics/Quality.h"
#include "graphics/cameras/MeshRenderer.h"
#include "graphics/driver/HeadlessContext.h"
#include "graphics/images/AtlasPage.h"
#include "graphics/images/Sprite.h"
#include "look/Stage.h"
#include "support/Folders.h"

#include <gtest/gtest.h>

namespace Look {
namespace {

using namespace Engine;

// Side of a square cell in pixels. InBattle draws at this width and SaveSheet steps by it in both
// directions.
constexpr int CELL = 150;
const Pixel LAWN{0x2F, 0x6A, 0x58, 255};

// Returns the rows by value, because the parsed document is a temporary that ends with the return
// statement.
boost::json::array RowsOf(const std::string& table)
{
    return Json::ParseText(ReadFile(SourcePath("content/gamedata/" + table + ".json")).value()).at("items").as_array();
}

// A missing key gives an empty text, but a key that is there must hold a string.
std::string TextOf(const Json::Value& row, const char* key)
{
    const Json::Value* value = row.as_object().if_contains(key);
    return value ? std::string(value->as_string()) : "";
}

struct Figure
{
    std::string folder; // "troops", "buildings" or "towers"
    std::string model;
    std::string portrait; // empty for figures that no card shows
};

// Joins units with cards to get one entry for each distinct model, in the order of the units
// table.
std::vector<Figure> Figures()
{
    constexpr int ROOTED = 0, SPELL = 3, TOWER = 3;
    std::map<std::string, std::string> portraits;
    // Only the first unit of a card gets its portrait, and emplace keeps the first card that names
    // a unit.
    for (const Json::Value& card : RowsOf("cards"))
        portraits.emplace(card.at("un").at(0).as_string(), TextOf(card, "i"));

    std::vector<Figure> figures;
    for (const Json::Value& unit : RowsOf("units")) {
        const Json::Value& stats = unit.at("stats");
        // A unit with bmv 0 and bat 3 goes to "towers", one with bmv 0 and another bat to
        // "buildings", the rest to "troops". Spells land in "troops" as well, but are dropped
        // below.
        const std::string folder = stats.at("bmv") != ROOTED  ? "troops"
                                   : stats.at("bat") == TOWER ? "towers"
                                                              : "buildings";
        const std::string model = fmt::format("characters_bundle/{}/{}.glb", folder, TextOf(unit, "ch"));
        // Units that share a model are listed once, with the portrait of the first. Looking up a
        // unit without a card yields an empty text, which marks a figure without a portrait.
        if (stats.at("bmv") != SPELL && std::ranges::count(figures, model, &Figure::model) == 0)
            figures.push_back({folder, model, portraits[TextOf(unit, "id")]});
    }
    return figures;
}

// Gives each test a headless context and an asset library. The graphics settings are static, so
// the destructor sets back what the constructor changed; a setting added to one belongs in the
// other too.
struct Cast : testing::Test
{
    // Declared before assets, so that it is built before the library and destroyed after it.
    HeadlessContext context;
    AssetLibrary assets;

    Cast()
    {
        Graphics::skipsFrames = true;
        Quality::samples = 4;
    }
    ~Cast() override
    {
        Graphics::skipsFrames = false;
        Quality::samples = 1;
    }

    // Draws the figure as large as on a phone that has two pixels for each canvas unit. Units lean back in battle but
    // not here, so the eye is lower than the battle's camera instead.
    static std::vector<Picture> InBattle(const Figure& figure, const std::string& clip, float turn, int team,
                                         const std::vector<float>& times)
    {
        // Towers get a wider view. The focus height and the eye's distance both scale with it: 6.8
        // gives about 2.1 and 16, 4.4 gives about 1.4 and 10.3.
        const float tiles = figure.folder == "towers" ? 6.8f : 4.4f;
        const glm::vec3 focus(0, tiles * 0.31f, 0);
        const glm::vec3 eye = focus + FromEuler({-34, turn, 0}) * glm::vec3(0, 0, tiles * 2.35f);
        const Options options{.width = CELL, .team = team, .eye = eye, .focus = focus};
        // One stage serves the whole list of times, and the pictures come back in the same order.
        // Callers pass the times in ascending order.
        Stage stage(figure.model, options, {1, clip, turn});
        std::vector<Picture> pictures;
        for (const float time : times)
            pictures.push_back(stage.PictureAt(time));
        return pictures;
    }

    // Pages that CutOut has already unpacked, by texture id, so that sprites on the same page
    // don't unpack it again.
    std::map<std::string, Picture> unpackedPages;

    Picture CutOut(const Sprite& sprite)
    {
        // The lookup inserts an empty picture for a new id, and having no pixels is the sign that
        // the page is still to be unpacked.
        Picture& page = unpackedPages[sprite.texture->id];
        if (page.pixels.empty())
            page = PixelsOf(*sprite.texture);
        return page.Cut(sprite.area);
    }

    Picture SpriteWithin(const std::string& id, int side)
    {
        const auto sprite = assets.Load<Sprite>(id);
        // Shrinks but never enlarges: with a side of 150, a sprite of 300 by 200 is halved to 150
        // by 100, while one of 100 by 50 keeps its size.
        const float scale =
            std::min(1.0f, static_cast<float>(side) / std::max(sprite->area.width, sprite->area.height));
        const Picture small = CutOut(*sprite).Shrunk(sprite->area.width * scale, sprite->area.height * scale);
        Picture shown(small.width, small.height);
        // Blends the sprite onto the background colour of the sheets and makes it opaque. Alpha 0
        // gives LAWN, alpha 255 the sprite's own colour.
        std::ranges::transform(small.pixels, shown.pixels.begin(), [](Pixel pixel) {
            return Pixel(glm::mix(glm::vec3(LAWN), glm::vec3(pixel), pixel.a / 255.0f), 255);
        });
        return shown;
    }

    static void SaveSheet(const std::string& name, const std::vector<Picture>& cells, int columns)
    {
        const int count = static_cast<int>(cells.size());
        // The division rounds up, so a last row that is only partly filled still gets its space:
        // 13 cells in 12 columns need (13 + 11) / 12 = 2 rows, and cell 12 starts the second.
        Picture sheet(columns * CELL, (count + columns - 1) / columns * CELL, LAWN);
        for (int i = 0; i < count; ++i)
            sheet.Paste(cells[i], i % columns * CELL, i / columns * CELL);
        std::filesystem::create_directories(BuildPath("screens"));
        EXPECT_TRUE(sheet.SavePng(BuildPath("screens/cast_" + name + ".png")));
    }
};

// Counts the pixels whose distance over the four channels is above 60, so slight changes of shade
// don't count: 30 in each channel is exactly 60 and is ignored, 31 is 62 and counts. Both pictures
// must have the same size, as the index runs over the first.
int PixelsThatDiffer(const Picture& a, const Picture& b)
{
    int count = 0;
    for (size_t i = 0; i < a.pixels.size(); ++i)
        count += glm::distance(glm::vec4(a.pixels[i]), glm::vec4(b.pixels[i])) > 60;
    return count;
}

} // namespace

TEST_F(Cast, EveryFigureHasItsNodesClipsAndBudget)
{
    const World world;
    for (const Figure& figure : Figures()) {
        SCOPED_TRACE(figure.model);
        const auto model = assets.Load<Template>(figure.model);
        ASSERT_TRUE(model);
        for (const char* node : {"target", "fx_Root", "HealthBarLocation"})
            EXPECT_TRUE(model->Root().Find(node)) << node;

        std::vector<std::string> clips = {"an_chr_idle_default",
                                          "an_chr_ability0_default",
                                          "an_chr_ability0_special",
                                          "an_chr_intro",
                                          "an_chr_death",
                                          figure.folder == "troops" ? "an_chr_move_default" : "wince"};
        if (figure.folder == "towers")
            clips.insert(clips.end(), {"sleep", "wake"});
        const ClipPlayer& player = *model->Root().Get<ClipPlayer>();
        // Stops the test at a missing clip, since the attack's state is dereferenced right after.
        for (const std::string& clip : clips)
            ASSERT_TRUE(player.State(clip)) << clip;
        const Clip& attack = *player.State("an_chr_ability0_default")->clip;
        const bool isSkimmer = figure.model.ends_with("skimmer.glb"); // throws its stone after the wind-up
        // Apart from the skimmer, the first event must stand in the middle of the clip: at 0.6 if
        // the attack is 1.2 long.
        EXPECT_NEAR(attack.events.at(0).time, isSkimmer ? 0.4f : attack.length / 2, 0.001f)
            << "the simulation strikes halfway";

        const MeshRenderer& renderer = *model->Root().GetBelow<MeshRenderer>();
        // Both meshes hang on one renderer, so the same bones can move either of them only if the
        // bind poses agree.
        EXPECT_EQ(renderer.mesh.Get()->bindPoses, renderer.lowDetailMesh.Get()->bindPoses);
        // Three indices make a triangle, so 6000 triangles are 18,000 indices.
        EXPECT_LE(renderer.mesh.Get()->indices.size() / 3, 6000);
        const bool isKing = figure.model.ends_with("tower_king.glb"); // a battle has no more than two of them
        EXPECT_LE(renderer.lowDetailMesh.Get()->indices.size() / 3, isKing ? 3000 : 1600);
    }
}

// Draws a row for each figure: the portrait, a foe from the front, a friend from behind, both again with fewer
// triangles, and the attack.
TEST_F(Cast, FiguresShowTheirTeamFromBothSidesAndTheirBlow)
{
    // COLUMNS must equal the number of cells pushed for a figure: the portrait, two views, the
    // same two in low detail and four moments of the attack. Otherwise the rows drift apart.
    constexpr int COLUMNS = 9, ROWS_OF_A_SHEET = 8;
    std::vector<Picture> cells;
    for (const Figure& figure : Figures()) {
        SCOPED_TRACE(figure.model);
        const std::string clip = figure.folder == "troops" ? "move_default" : "idle";
        // The empty picture holds the place of a missing portrait and keeps the row at nine cells.
        cells.push_back(figure.portrait.empty() ? Picture()
                                                : SpriteWithin("ui_bundle/art/portraits/" + figure.portrait, CELL));
        cells.push_back(InBattle(figure, clip, 15, 1, {0.15f})[0]);
        // Compares with the same view for the other team, so that only the team's look can make
        // the difference. The view from behind, below, has to differ in fewer pixels.
        EXPECT_GT(PixelsThatDiffer(cells.back(), InBattle(figure, clip, 15, 0, {0.15f})[0]), 200);
        cells.push_back(InBattle(figure, clip, 195, 0, {0.15f})[0]);
        EXPECT_GT(PixelsThatDiffer(cells.back(), InBattle(figure, clip, 195, 1, {0.15f})[0]), 100);
        // Static, so it is set back before the attack is drawn with the full meshes.
        Quality::lowDetailMeshes = true;
        cells.push_back(InBattle(figure, clip, 15, 1, {0.15f})[0]);
        cells.push_back(InBattle(figure, clip, 195, 0, {0.15f})[0]);
        Quality::lowDetailMeshes = false;
        const std::vector<Picture> attack = InBattle(figure, "ability0_default", 55, 0, {0.15f, 0.38f, 0.52f, 0.7f});
        // Compares the moments 0.38 and 0.52; a figure that stands still between them fails.
        EXPECT_GT(PixelsThatDiffer(attack[1], attack[2]), 200);
        cells.insert(cells.end(), attack.begin(), attack.end());
    }
    // Takes 72 cells at a time, so a sheet ends with a whole row. 20 figures give 180 cells and
    // sheets of 72, 72 and 36; the minimum keeps the last range within the list.
    for (size_t first = 0, sheet = 1; first < cells.size(); first += COLUMNS * ROWS_OF_A_SHEET, ++sheet)
        SaveSheet(fmt::format("figures_{}", sheet),
                  {cells.begin() + first, cells.begin() + std::min(first + COLUMNS * ROWS_OF_A_SHEET, cells.size())},
                  COLUMNS);
}

TEST_F(Cast, NoIconIsEmptyOrCutOff)
{
    std::map<std::string, std::vector<Picture>> sheets;
    for (const std::string& id : assets.List("ui_bundle/art/")) {
        if (!id.ends_with(".sprite"))
            continue;
        sheets[id.find("/portraits/") == id.npos ? "icons" : "portraits"].push_back(SpriteWithin(id, CELL));
        const auto sprite = assets.Load<Sprite>(id);
        // The check uses the sprite at full size, because shrinking would mix the pixels at its
        // edge with their neighbours.
        const Picture picture = CutOut(*sprite);
        int covered = 0, onTheEdge = 0;
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x)
                if (picture.At(x, y).a > 128) {
                    ++covered;
                    onTheEdge += x == 0 || y == 0 || x == picture.width - 1 || y == picture.height - 1;
                }
        const int all = picture.width * picture.height;
        // A sprite of 64 by 64 needs more than 512 pixels with an alpha above 128.
        EXPECT_GT(covered, all / 8) << id;
        // A sprite may fill its whole area. If it doesn't, a covered pixel on the border means
        // that the drawing was cut off there.
        EXPECT_TRUE(covered == all || onTheEdge == 0) << id;
    }
    // An entry appears with its first sprite, so two entries prove that both icons and portraits
    // were found and the loop didn't pass over an empty list.
    ASSERT_EQ(sheets.size(), 2u);
    for (const auto& [name, cells] : sheets)
        SaveSheet(name, cells, 12);
}

} // namespace Look
