#pragma once
// A text as glyphs in lines. Shaping is done once for a text; breaking it into the lines of a box is cheap and can be
// repeated. Lengths are in canvas units, from the top left corner of the box, y down. Main thread only.

#include "canvas/text/FontChoice.h"
#include "canvas/text/Markup.h"
#include "json/Fields.h"

#include <glm/vec2.hpp>

#include <span>

namespace Engine {

enum class TextAlign
{
    LEFT,
    CENTER,
    RIGHT,
};
JSON_ENUM(TextAlign, LEFT, CENTER, RIGHT)

enum class TextVerticalAlign
{
    TOP,
    MIDDLE,
    BOTTOM,
};
JSON_ENUM(TextVerticalAlign, TOP, MIDDLE, BOTTOM)

struct TextBox
{
    glm::vec2 size{0};
    TextAlign align = TextAlign::LEFT;
    TextVerticalAlign verticalAlign = TextVerticalAlign::TOP;
    bool wrap = false;
    bool even = true; // makes a paragraph's lines about equally long, so that the last isn't a single word
    bool ellipsis = false;
    float shrinkTo = 1;       // how far the text may be shrunk to fit; 1: not at all
    float lineHeight = 1.25f; // ems

    bool operator==(const TextBox&) const = default;
};

class TextLayout
{
public:
    struct Glyph
    {
        const Font* font;
        uint32_t id;
        glm::vec2 offset; // from the character's pen, before Scale() is applied
    };

    // What a reader takes for one character: a letter with its accents, a flag, a sprite.
    struct Character
    {
        int begin = 0; // index into StyledText::characters
        int span = 0;
        int firstGlyph = 0;
        int glyphCount = 0;
        float advance = 0; // before Scale() is applied
        uint8_t level = 0; // odd for characters that are written from right to left
        bool mayBreakBefore = false;
        bool isSpace = false;
        bool endsLine = false;

        // Set by Arrange.
        bool isPlaced = false; // false if the text was cut off before this character
        glm::vec2 pen{0};      // the character's left end on the baseline
    };

    static constexpr float CAP_HEIGHT = 0.7f;   // ems; text is centred by the height of its capitals
    static constexpr float SPRITE_SIZE = 1.25f; // ems

    void Shape(StyledText styled, const FontChoice& fonts); // the fonts must live until the next call

    // The size of the unshrunk text. If the box wraps, lines are broken at its width.
    glm::vec2 Measure(const TextBox& box);

    // Shrinks the text until it fits, but not below `shrinkTo`, and positions each character.
    void Arrange(const TextBox& box);

    const StyledText& Text() const { return text; }
    std::span<const Character> Characters() const { return characters; }
    const Character& Ellipsis() const { return ellipsis; } // positioned only if the text is cut short
    std::span<const Glyph> GlyphsOf(const Character& c) const
    {
        return {glyphs.data() + c.firstGlyph, size_t(c.glyphCount)};
    }
    const std::u32string& MissingCharacters() const { return missing; }

    // The functions below describe the last Arrange.
    float Scale() const { return scale; }
    bool Fits() const { return fits; }
    int LineCount() const { return static_cast<int>(lines.size()); }
    const Character* CharacterAt(glm::vec2 point) const; // null if the point is outside the text
    glm::vec2 CaretPosition(int index) const;            // on the baseline, before the character with this index
    int CaretIndex(glm::vec2 point) const;               // of the nearest caret position

private:
    struct Line
    {
        int begin = 0;
        int end = 0;
        float width = 0; // without the blanks at its end
        float em = 0;    // the size of its largest character
        float left = 0;
        float baseline = 0;
    };

    void FindCharacters();
    void FindDirections();
    void ShapeRun(int first, int last, const Font& font);
    void ShapeEllipsis(const Font& font);
    int EndOf(int character) const;
    int EndOfSize(int span) const; // of the text that has the size of this span

    bool Break(const TextBox& box, float atScale, bool even = false);
    int EndOfLine(int begin, float room, bool& wordsAreWhole) const;
    int CountLines(int begin, float room) const;
    float EvenRoom(int begin, float room) const;
    Line MakeLine(int begin, int end, float atScale) const;
    glm::vec2 Extent(float lineHeight) const;
    bool IsWithin(const TextBox& box) const;
    void CutShort(const TextBox& box);
    void Place(Line& line, const TextBox& box);

    StyledText text;
    std::vector<Character> characters;
    std::vector<Glyph> glyphs;
    std::vector<Line> lines;
    std::vector<Line> measured;
    Character ellipsis;
    std::u32string missing;
    float scale = 1;
    bool fits = true;
};

} // namespace Engine
