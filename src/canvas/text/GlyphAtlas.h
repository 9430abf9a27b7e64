#pragma once
// The glyphs that labels have needed so far, drawn into a few textures at the size at which they are shown. A world has
// one. When its pages are full it starts again with empty ones. An old page is kept for as long as a label uses it.

#include "engine/Math.h"

#include <memory>
#include <unordered_map>

namespace Engine {

class Font;
class Texture;

class GlyphAtlas
{
public:
    struct Entry
    {
        std::shared_ptr<Texture> page; // null for a glyph that shows nothing
        Rect uv;
        Rect bounds; // in ems from the pen on the baseline, y up
    };

    // The outline is in ems. The entry is valid until the next call.
    const Entry& Get(const Font& font, uint32_t glyph, float screenPixelsPerEm, float outline);

private:
    Entry Store(const Font& font, uint32_t glyph, float pixelsPerEm, float outlinePixels);
    glm::ivec2 Reserve(glm::ivec2 size);

    std::unordered_map<uint64_t, Entry> entries;
    std::shared_ptr<Texture> page; // the page that is being filled, shelf by shelf
    int pageCount = 0;
    glm::ivec2 cursor{0};
    int shelfHeight = 0;
};

} // namespace Engine
