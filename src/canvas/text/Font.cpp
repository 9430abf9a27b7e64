/*
 * Opens a font file with two libraries at once: HarfBuzz turns text into glyph numbers and
 * positions, and FreeType draws the glyph of such a number as a picture. FromBytes and FromFile
 * both build a Libraries object and make a Font only if its HarfBuzz font was created. Shape and
 * Draw then work on state that one call leaves to the next, namely the text buffer and the size
 * and glyph slot of the FreeType face. Two threads must therefore not use one font at the same
 * time.
 */
#include "canvas/text/Font.h"

#include "assets/AssetLoader.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_STROKER_H
#include <hb.h>

#include <atomic>
#include <map>
#include <mutex>

namespace Engine {

static const AssetLoader<Font> fontLoader(".ttf", [](const AssetFile& file) { return Font::FromBytes(file.bytes); });

// HarfBuzz maps the file, and FreeType reads the same bytes.
struct Font::Libraries
{
    // Takes over the blob. The early return leaves `font` null, which is how FromBytes and
    // FromFile recognise a failure.
    Libraries(hb_blob_t* blob, int index) : blob(blob)
    {
        unsigned length = 0;
        const auto* bytes = reinterpret_cast<const FT_Byte*>(hb_blob_get_data(blob, &length));
        if (FT_Init_FreeType(&library) || FT_New_Memory_Face(library, bytes, length, index, &face))
            return;
        hb_face_t* shaped = hb_face_create(blob, index);
        font = hb_font_create(shaped);
        unitsPerEm = static_cast<float>(hb_face_get_upem(shaped));
        // The HarfBuzz font holds its own reference to the face, so this one can be given up.
        hb_face_destroy(shaped);
    }

    ~Libraries()
    {
        // The blob goes last, because the FreeType face reads its bytes until FT_Done_FreeType,
        // which frees the face too. The HarfBuzz calls accept null, as `font` is after a failure.
        hb_buffer_destroy(buffer);
        hb_font_destroy(font);
        FT_Done_FreeType(library);
        hb_blob_destroy(blob);
    }

    hb_blob_t* blob;
    hb_font_t* font = nullptr;
    hb_buffer_t* buffer = hb_buffer_create();
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    float unitsPerEm = 1;
};

Font::Font(std::unique_ptr<Libraries> libraries) : libraries(std::move(libraries))
{
    static std::atomic<int> count = 0;
    serial = ++count;
}

Font::~Font() = default;

std::shared_ptr<Font> Font::FromBytes(std::string_view bytes)
{
    auto libraries = std::make_unique<Libraries>(
        hb_blob_create(bytes.data(), static_cast<unsigned>(bytes.size()), HB_MEMORY_MODE_DUPLICATE, nullptr, nullptr),
        0);
    if (!libraries->font)
        return nullptr;
    const std::shared_ptr<Font> font(new Font(std::move(libraries)));

    // A font that only battles use is loaded again for each battle. It gets the same number each time, by which its
    // glyphs are found in the atlas.
    static std::mutex lock;
    static std::map<size_t, int> serials; // by the hash of the file
    const std::lock_guard guard(lock);
    // try_emplace keeps the number of the first load: if the file got 3 then and this copy was
    // made as 7, the copy becomes 3 as well.
    font->serial = serials.try_emplace(std::hash<std::string_view>()(bytes), font->serial).first->second;
    return font;
}

std::shared_ptr<Font> Font::FromFile(const std::string& path, int index)
{
    auto libraries = std::make_unique<Libraries>(hb_blob_create_from_file(path.c_str()), index);
    return std::shared_ptr<Font>(libraries->font ? new Font(std::move(libraries)) : nullptr);
}

bool Font::Has(char32_t character) const
{
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(libraries->font, character, &glyph);
}

bool Font::IsColored() const
{
    // A font with coloured but scalable glyphs has no fixed sizes, and takes the outline path in
    // Draw.
    return FT_HAS_COLOR(libraries->face) && FT_HAS_FIXED_SIZES(libraries->face);
}

void Font::Shape(std::u16string_view text, int begin, int end, bool rightToLeft, std::vector<ShapedGlyph>& glyphs) const
{
    // Without ligatures the caret can be put between any two letters, and a text can appear letter by letter.
    static constexpr hb_feature_t NO_LIGATURES{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START,
                                               HB_FEATURE_GLOBAL_END};
    hb_buffer_t* buffer = libraries->buffer;
    hb_buffer_clear_contents(buffer);
    // HarfBuzz gets the whole text and a range, so it sees the neighbouring letters, and clusters
    // count from the start of the whole text: with begin 5, the first letter has cluster 5.
    hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(text.data()), static_cast<int>(text.size()), begin,
                        end - begin);
    hb_buffer_set_direction(buffer, rightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    // Fills in only what is still unset, here script and language, so the direction must be set
    // before.
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(libraries->font, buffer, &NO_LIGATURES, 1);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, nullptr);
    glyphs.clear();
    // Glyphs come in visual order, so from right to left the character indices fall. Positions are
    // in font units: an advance of 512 at 1024 units per em becomes 0.5.
    for (unsigned i = 0; i < count; ++i)
        glyphs.push_back({.id = infos[i].codepoint,
                          .character = static_cast<int>(infos[i].cluster),
                          .offset = glm::vec2(positions[i].x_offset, positions[i].y_offset) / libraries->unitsPerEm,
                          .advance = positions[i].x_advance / libraries->unitsPerEm});
}

GlyphBitmap Font::Draw(uint32_t index, float pixelsPerEm, float outline) const
{
    if (IsColored())
        return DrawColored(index, pixelsPerEm);

    FT_Face face = libraries->face;
    FT_Glyph glyph = nullptr;
    // FreeType counts in 1/64 pixel, and at 72 dpi a point is a pixel: 20.5 pixels become 1312.
    // Embedded bitmaps are skipped because the stroker needs an outline. FT_Get_Glyph copies the
    // glyph out of the face, so it can be changed and must be freed.
    if (FT_Set_Char_Size(face, 0, std::lround(pixelsPerEm * 64), 72, 72) ||
        FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) || FT_Get_Glyph(face->glyph, &glyph))
        return {};

    FT_Stroker stroker = nullptr;
    if (outline > 0 && !FT_Stroker_New(libraries->library, &stroker)) {
        FT_Stroker_Set(stroker, std::lround(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // Replaces the glyph by its outer border, which is filled when drawn, so the body of the
        // letter is included.
        FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
        FT_Stroker_Done(stroker);
    }

    GlyphBitmap result;
    if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        result = {Picture(drawn->bitmap.width, drawn->bitmap.rows), {drawn->left, drawn->top}, pixelsPerEm};
        // Rows lie `pitch` bytes apart, which may be more than the width. The coverage becomes the
        // alpha of a white pixel.
        for (int y = 0; y < result.picture.height; ++y)
            for (int x = 0; x < result.picture.width; ++x)
                result.picture.At(x, y) = {255, 255, 255, drawn->bitmap.buffer[y * drawn->bitmap.pitch + x]};
    }
    FT_Done_Glyph(glyph);
    return result;
}

// A coloured font contains its pictures in one size. They are shrunk if need be, but not enlarged.
GlyphBitmap Font::DrawColored(uint32_t index, float pixelsPerEm) const
{
    FT_Face face = libraries->face;
    if (FT_Select_Size(face, 0) || FT_Load_Glyph(face, index, FT_LOAD_COLOR) ||
        face->glyph->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA)
        return {};

    const FT_Bitmap& source = face->glyph->bitmap;
    Picture picture(source.width, source.rows);
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            // FreeType delivers colours multiplied by alpha, so they are divided again: red 128 at
            // alpha 128 becomes full red. The minimum of 1 avoids dividing by zero where a pixel
            // is empty.
            const uint8_t* bgra = source.buffer + y * source.pitch + 4 * x;
            const glm::vec3 color = glm::vec3(bgra[2], bgra[1], bgra[0]) / std::max<float>(bgra[3], 1);
            picture.At(x, y) = ToPixel(glm::vec4(color, bgra[3] / 255.f));
        }

    // With pictures of 109 pixels per em and 48 wanted, the scale is 0.44 and a width of 136
    // becomes 60. With 200 wanted it stays 1, and the result reports 109, so that the caller can
    // still convert to ems correctly.
    const float scale = std::min(pixelsPerEm / face->size->metrics.y_ppem, 1.f);
    return {picture.Shrunk(std::ceil(picture.width * scale), std::ceil(picture.height * scale)),
            glm::vec2(face->glyph->bitmap_left, face->glyph->bitmap_top) * scale, scale * face->size->metrics.y_ppem};
}

} // namespace Engine
