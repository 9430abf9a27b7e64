#include "pack/output/Atlas.h"

#include "assets/AssetId.h"
#include "graphics/images/AtlasPage.h"
#include "json/Json.h"

#include <fmt/format.h>
#include <stb_rect_pack.h>

namespace Pack {

namespace {

using Engine::Picture;

// The skin and the portraits must each fit on one page: with two, a list of cards takes twice the draw calls. The side
// isn't 4096, since a software renderer compiles its shaders once more for a width that is a power of two.
constexpr int PAGE_SIDE = 4092;

// Each sprite's edge is repeated around it, and positions are multiples of the grid, so that neither filtering nor the
// first two mipmaps mix neighbours.
constexpr int MARGIN = 2;
constexpr int GRID = 4;

int CellsFor(int pixels)
{
    return (pixels + 2 * MARGIN + GRID - 1) / GRID;
}

void PasteWithMargin(Picture& page, const Picture& sprite, const stbrp_rect& place)
{
    for (int y = 0; y < place.h * GRID; ++y)
        for (int x = 0; x < place.w * GRID; ++x)
            page.At(place.x * GRID + x, place.y * GRID + y) =
                sprite.At(std::clamp(x - MARGIN, 0, sprite.width - 1), std::clamp(y - MARGIN, 0, sprite.height - 1));
}

Baked DescribeSprite(const Baked& sprite, const Picture& picture, const std::string& page, const stbrp_rect& place)
{
    const float scale = sprite.sprite.pixelsPerUnit;
    const auto [left, top, right, bottom] = sprite.sprite.border;
    const Json::Value description = {
        {"texture", page},
        {"area", {place.x * GRID + MARGIN, place.y * GRID + MARGIN, picture.width, picture.height}},
        {"border", {left * scale, bottom * scale, right * scale, top * scale}},
        {"bleed", sprite.sprite.bleed * scale},
        {"pixelsPerUnit", scale},
    };
    return {sprite.id, Json::ToText(description)};
}

// Fills one page. Returns the rectangles of the sprites that fit, and removes these from `waiting`.
std::vector<stbrp_rect> FillPage(std::vector<stbrp_rect>& waiting)
{
    // A sprite that is larger than a page gets a page of the sprite's size.
    const int columns = std::max(PAGE_SIDE / GRID, waiting.front().w);
    const int rows = std::max(PAGE_SIDE / GRID, waiting.front().h);
    std::vector<stbrp_node> skyline(columns);
    stbrp_context context;
    stbrp_init_target(&context, columns, rows, skyline.data(), columns);
    stbrp_pack_rects(&context, waiting.data(), static_cast<int>(waiting.size()));

    std::vector<stbrp_rect> placed;
    std::ranges::copy_if(waiting, std::back_inserter(placed), &stbrp_rect::was_packed);
    std::erase_if(waiting, [](const stbrp_rect& place) { return place.was_packed; });
    return placed;
}

} // namespace

std::string AtlasOf(const Baked& sprite)
{
    const std::string bundle = Engine::BundleOfId(sprite.id);
    return fmt::format("{}{}atlases/{}", bundle, bundle.empty() ? "" : "/",
                       sprite.sprite.atlas.empty() ? "main" : Engine::NormalId(sprite.sprite.atlas));
}

std::vector<Baked> PackAtlas(const std::string& atlas, std::span<const Baked> sprites)
{
    std::vector<Picture> pictures;
    std::vector<stbrp_rect> waiting;
    for (const Baked& sprite : sprites) {
        std::optional<Picture> picture = Picture::Decode(sprite.bytes);
        if (!picture)
            throw Mistake(0, "its picture is damaged or too large", sprite.id);
        waiting.push_back(
            {.id = static_cast<int>(pictures.size()), .w = CellsFor(picture->width), .h = CellsFor(picture->height)});
        pictures.push_back(std::move(*picture));
    }

    std::vector<Baked> assets;
    for (int number = 1; !waiting.empty(); ++number) {
        const std::vector<stbrp_rect> placed = FillPage(waiting);
        glm::ivec2 cells(0);
        for (const stbrp_rect& place : placed)
            cells = glm::max(cells, glm::ivec2(place.x + place.w, place.y + place.h));

        const std::string pageId = fmt::format("{}_{}{}", atlas, number, Engine::AtlasPage::ENDING);
        Picture page(cells.x * GRID, cells.y * GRID);
        for (const stbrp_rect& place : placed) {
            PasteWithMargin(page, pictures[place.id], place);
            assets.push_back(DescribeSprite(sprites[place.id], pictures[place.id], pageId, place));
        }
        assets.push_back({pageId, Engine::AtlasPage::Encode(page)});
    }
    return assets;
}

} // namespace Pack
