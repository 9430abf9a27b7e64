/*
 * Checks how pictures become sprites in shared atlases and how little is done again on a later
 * run. The tests write SVG squares, pack them and look at the corner pixels of the loaded sprites,
 * or at the counts in the outcome.
 */
#include "PackTest.h"
#include "graphics/images/AtlasPage.h"
#include "graphics/images/Sprite.h"

namespace Pack {

using Engine::Pixel;
using Engine::Sprite;
using Packer = PackTest;

namespace {

// `beyond` moves diagonally out of the sprite's area, so 1 reads the atlas pixel just outside its
// corner.
Pixel CornerOf(const Sprite& sprite, int beyond = 0)
{
    return PixelsOf(*sprite.texture).At(sprite.area.x - beyond, sprite.area.y - beyond);
}

} // namespace

TEST_F(Packer, SpritesShareAnAtlasWithTheirBordersAndColours)
{
    // `data-each` makes one sprite per word and puts the word in place of `$each`, so the fills
    // are `amber_top` and `moss_top` from the theme.
    WriteSquare("ui_bundle/button.svg", R"(data-each="amber moss" data-border="1 2 3 4")", "$each_top");
    WriteSquare("ui_bundle/rare.svg", R"(data-atlas="events" data-scale="1")");
    ASSERT_THAT(Pack().mistakes, testing::IsEmpty());

    const auto amber = assets->Load<Sprite>("ui_bundle/button_amber.sprite");
    const auto moss = assets->Load<Sprite>("ui_bundle/button_moss.sprite");
    const auto rare = assets->Load<Sprite>("ui_bundle/rare.sprite");
    ASSERT_TRUE(amber && moss && rare);
    EXPECT_EQ(amber->texture, moss->texture);
    EXPECT_NE(amber->texture, rare->texture);
    EXPECT_EQ(CornerOf(*amber), Pixel(0xff, 0xd9, 0x68, 0xff));
    EXPECT_EQ(CornerOf(*moss, 1), Pixel(0, 0xff, 0, 0xff)) << "the edge is repeated";
    // Three pixels are made per unit, and the second and fourth number change places: 1, 2, 3, 4
    // becomes 3, 4 * 3 = 12, 9, 2 * 3 = 6. The size is still given in units.
    EXPECT_EQ(amber->border, glm::vec4(3, 12, 9, 6));
    EXPECT_EQ(amber->Size(), glm::vec2(10));
    EXPECT_EQ(rare->area.width, 10);
}

TEST_F(Packer, OnlyWhatChangedIsBakedAndWritten)
{
    WriteSquare("ui_bundle/themed.svg", "", "$amber");
    WriteSquare("fx_bundle/plain.svg");
    EXPECT_EQ(Pack().baked, 4);

    Outcome outcome = Pack();
    EXPECT_EQ(std::pair(outcome.baked, outcome.bundlesWritten), std::pair(0, 0));

    // Only `themed.svg` names a theme colour, so two of the four steps are due again.
    Write("theme.yaml", "colors: {amber: '#0000ff'}");
    outcome = Pack();
    EXPECT_EQ(std::pair(outcome.baked, outcome.bundlesWritten), std::pair(2, 2));
    EXPECT_EQ(CornerOf(*assets->Load<Sprite>("ui_bundle/themed.sprite")), Pixel(0, 0, 0xff, 0xff));

    std::filesystem::remove_all(folder.path / "content/fx_bundle");
    Pack();
    EXPECT_FALSE(assets->OpenBundle("fx_bundle"));
}

TEST_F(Packer, ADamagedCacheIsBakedAnew)
{
    WriteSquare("ui_bundle/plain.svg");
    Pack();
    // Cuts a quarter off each cache file, so that an entry is still there but incomplete. Packing
    // has to notice this and bake again without reporting a mistake.
    for (const auto& entry : std::filesystem::directory_iterator(folder.path / "cache"))
        std::filesystem::resize_file(entry.path(), entry.file_size() * 3 / 4);
    EXPECT_THAT(Pack().mistakes, testing::IsEmpty());
    EXPECT_EQ(CornerOf(*assets->Load<Sprite>("ui_bundle/plain.sprite")), Pixel(0xff, 0, 0, 0xff));
}

} // namespace Pack
