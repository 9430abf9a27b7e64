#pragma once
// One font file: which characters it has, how they join into glyphs, and what the glyphs look like. Made on any thread,
// used on the main thread.

#include "engine/Asset.h"
#include "graphics/images/Picture.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Lengths are in ems, y up.
struct ShapedGlyph
{
    uint32_t id = 0;   // 0: the font has no glyph for the character
    int character = 0; // index of the first character that the glyph stands for
    glm::vec2 offset{0};
    float advance = 0;
};

struct GlyphBitmap
{
    Picture picture;     // white unless the font is coloured
    glm::vec2 corner{0}; // top left, from the pen on the baseline, in pixels, y up
    float pixelsPerEm = 1;
};

class Font : public Asset
{
public:
    static constexpr std::string_view KIND = "font";

    // Null if the bytes are no font.
    static std::shared_ptr<Font> FromBytes(std::string_view bytes);
    static std::shared_ptr<Font> FromFile(const std::string& path, int index = 0);
    ~Font() override;

    int Serial() const { return serial; } // identifies the font's file within one run of the program
    bool Has(char32_t character) const;
    bool IsColored() const;

    // The glyphs of text[begin, end) from left to right. The rest of the text only affects how the letters join.
    void Shape(std::u16string_view text, int begin, int end, bool rightToLeft, std::vector<ShapedGlyph>& glyphs) const;

    // Draws one glyph. With an outline above 0, it is grown by that many pixels on every side.
    GlyphBitmap Draw(uint32_t glyph, float pixelsPerEm, float outline) const;

private:
    struct Libraries;

    explicit Font(std::unique_ptr<Libraries> libraries);
    GlyphBitmap DrawColored(uint32_t glyph, float pixelsPerEm) const;

    std::unique_ptr<Libraries> libraries;
    int serial;
};

} // namespace Engine
