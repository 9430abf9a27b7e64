/*
 * Packs glyph pictures into square texture pages and finds them again by font, glyph, size and
 * outline. Get rounds the size and outline and looks the glyph up; on a miss, Store draws it and
 * has Reserve find room on the current page. Glyphs that show nothing are remembered as well, with
 * a null page.
 */
#include "canvas/text/GlyphAtlas.h"

#include "canvas/text/Font.h"
#include "graphics/images/Texture.h"

namespace Engine {

namespace {

constexpr int GLYPH_PAGE_SIDE = 1024;
constexpr int MAX_GLYPH_PAGES = 4;
constexpr int GLYPH_MARGIN = 1; // empty pixels around a glyph, so that its edge fades out when it is scaled

// In pixels per em. Glyphs aren't aligned to whole pixels, so small ones are stored at up to twice their size, but no
// larger than LARGEST_OVERSAMPLED.
constexpr float LARGEST_OVERSAMPLED = 48;
// Must stay below 256, as the key in Get has eight bits for the size.
constexpr float LARGEST_GLYPH_PIXELS = 250;

} // namespace

const GlyphAtlas::Entry& GlyphAtlas::Get(const Font& font, uint32_t glyph, float screenPixelsPerEm, float outline)
{
    // 20 pixels are stored at 40, 30 at 48, and 60 at 60. Rounding to even sizes then lets similar
    // ones share an entry.
    const float wanted = std::max(screenPixelsPerEm, std::min(screenPixelsPerEm * 2, LARGEST_OVERSAMPLED));
    const float pixelsPerEm = std::clamp(std::round(wanted / 2) * 2, 4.f, LARGEST_GLYPH_PIXELS);
    const float outlineQuarters = std::clamp(std::round(outline * pixelsPerEm * 4), 0.f, 255.f);
    const uint64_t key =
        uint64_t(font.Serial()) << 40 | uint64_t(glyph) << 16 | uint64_t(pixelsPerEm) << 8 | uint64_t(outlineQuarters);

    if (const auto found = entries.find(key); found != entries.end())
        return found->second;
    // Store can clear all entries by way of Reserve, so the new one is added only afterwards.
    Entry entry = Store(font, glyph, pixelsPerEm, outlineQuarters / 4);
    return entries[key] = std::move(entry);
}

GlyphAtlas::Entry GlyphAtlas::Store(const Font& font, uint32_t glyph, float pixelsPerEm, float outlinePixels)
{
    const GlyphBitmap bitmap = font.Draw(glyph, pixelsPerEm, outlinePixels);
    const glm::ivec2 size = glm::ivec2(bitmap.picture.width, bitmap.picture.height) + 2 * GLYPH_MARGIN;
    if (bitmap.picture.pixels.empty() || std::max(size.x, size.y) > GLYPH_PAGE_SIDE)
        return {};

    // Reserve may start a new page, so `page` must not be used before it.
    const glm::ivec2 place = Reserve(size);
    page->Write(bitmap.picture, place.x + GLYPH_MARGIN, place.y + GLYPH_MARGIN);
    // A picture of 20 by 30 with its corner at (2, 28) takes up 22 by 32, with its bottom left at
    // (1, -3).
    const glm::vec2 bottomLeft = bitmap.corner + glm::vec2(-GLYPH_MARGIN, GLYPH_MARGIN - size.y);
    return {page, page->UvOf({place.x, place.y, size.x, size.y}),
            Rect::Between(bottomLeft / bitmap.pixelsPerEm, (bottomLeft + glm::vec2(size)) / bitmap.pixelsPerEm)};
}

glm::ivec2 GlyphAtlas::Reserve(glm::ivec2 size)
{
    // The shelf is full: the next one starts above its tallest glyph.
    if (cursor.x + size.x > GLYPH_PAGE_SIDE)
        cursor = {0, cursor.y + std::exchange(shelfHeight, 0)};
    if (!page || cursor.y + size.y > GLYPH_PAGE_SIDE) {
        // True for the first page, the fifth and so on. Clearing drops the atlas's hold on the
        // earlier pages.
        if (pageCount++ % MAX_GLYPH_PAGES == 0)
            entries.clear();
        page = std::make_shared<Texture>(Picture(GLYPH_PAGE_SIDE, GLYPH_PAGE_SIDE), "glyphs");
        cursor = {0, 0};
        shelfHeight = 0;
    }
    shelfHeight = std::max(shelfHeight, size.y);
    return std::exchange(cursor, cursor + glm::ivec2(size.x, 0));
}

} // namespace Engine
