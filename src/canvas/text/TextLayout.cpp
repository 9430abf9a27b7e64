/*
 * Turns a styled text into positioned glyphs in two stages. Shape splits the text into characters,
 * chooses fonts and directions, and collects glyphs and advances at full size. Measure and Arrange
 * then work on those advances alone, so that breaking lines at another width or scale needs no new
 * shaping. Arrange leaves the scale, the lines and each pen behind, and the hit and caret
 * functions read them, so it must run again after each Shape. Even an empty text needs one span,
 * because its line takes its height from there.
 */
#include "canvas/text/TextLayout.h"

#include "canvas/text/Font.h"
#include "canvas/text/Unicode.h"

#include <unicode/ubidi.h>
#include <unicode/uchar.h>

#include <limits>

namespace Engine {

namespace {

// A box that was made to fit a text must hold it despite rounding errors.
constexpr float FIT_TOLERANCE = 0.05f;
constexpr float SPRITE_GAP = 0.12f; // space after a sprite, in ems
constexpr float SHRINK_STEP = 0.04f;

// Relies on the order of the enumerators, 0 to 2, in both alignment types. CENTER gives 0.5, so a
// line of 60 in a box of 100 starts at 20.
float ShareBefore(auto alignment)
{
    return static_cast<int>(alignment) * 0.5f;
}

} // namespace

void TextLayout::Shape(StyledText styled, const FontChoice& fonts)
{
    text = std::move(styled);
    glyphs.clear();
    missing.clear();
    lines.clear();
    // The characters must exist before FindDirections, which writes a level into each of them.
    FindCharacters();
    FindDirections();

    // Shapes the text in runs of characters that share font, direction and span.
    const std::u16string_view all = text.characters;
    const Font* main = nullptr;
    int mainEnd = -1;
    const Font* runFont = nullptr;
    int runStart = 0;
    // Goes one step past the last character: there `font` is null and the comparison below is
    // skipped, so the last run is shaped too.
    for (int i = 0; i <= std::ssize(characters); ++i) {
        const Font* font = nullptr;
        if (i < std::ssize(characters)) {
            Character& character = characters[i];
            const TextSpan& span = text.spans[character.span];
            // A small rank after a name must not change the name's letters.
            if (character.begin >= mainEnd) {
                // The main font is chosen once for a whole stretch of equal size. With sizes 20,
                // 20 and 12, the first two spans share one choice and the third gets its own.
                mainEnd = EndOfSize(character.span);
                main = fonts.MainFor(all.substr(character.begin, mainEnd - character.begin));
            }
            // A sprite gets no font and thus no glyphs, only room: 1.25 + 0.12 ems, or 27.4 units
            // at size 20.
            if (!span.spriteSheet.empty())
                character.advance = span.size * (SPRITE_SIZE + SPRITE_GAP);
            else if (main && !u_iscntrl(all[character.begin]))
                font = &fonts.For(all.substr(character.begin, EndOf(i) - character.begin), *main);
            else if (all[character.begin] == u'\t')
                character.advance = span.size;

            if (font == runFont && character.span == characters[runStart].span &&
                character.level == characters[runStart].level)
                continue;
        }
        // Stretches without a font, such as sprites and line feeds, end the run before them but
        // aren't shaped themselves.
        if (runFont)
            ShapeRun(runStart, i, *runFont);
        runFont = font;
        runStart = i;
    }

    // Clears the glyph count and advance of the earlier text's ellipsis, since ShapeEllipsis adds
    // to them.
    ellipsis = {};
    if (main)
        ShapeEllipsis(*main);
}

// Walks through characters and spans together, which needs spans sorted by `begin`. A character
// belongs to the last span that begins at or before its first unit, even if another begins inside
// it.
void TextLayout::FindCharacters()
{
    const std::u16string_view all = text.characters;
    const std::vector<int> breaks = LineBreaks(all);
    characters.clear();
    int span = 0;
    for (const int begin : CharacterStarts(all)) {
        while (span + 1 < std::ssize(text.spans) && text.spans[span + 1].begin <= begin)
            ++span;
        const char16_t first = all[begin];
        // No line may begin right after a sprite, so that an amount stays with its coin.
        const bool followsSprite = !characters.empty() && !text.spans[characters.back().span].spriteSheet.empty();
        // A carriage return with its line feed is one character here, so the pair ends just one
        // line. No-break spaces don't count as `isSpace`, and so add to a line's width.
        characters.push_back(
            {.begin = begin,
             .span = span,
             .mayBreakBefore = std::ranges::binary_search(breaks, begin) && !followsSprite,
             .isSpace = u_isWhitespace(first) != 0,
             .endsLine = first == u'\n' || first == u'\r' || first == u'\u2028' || first == u'\u2029'});
    }
}

// Levels stay 0 if each unit is below the limit, which spares most Western texts the bidi pass.
// Surrogates lie above it, so an emoji leads to the full pass.
void TextLayout::FindDirections()
{
    constexpr char16_t FIRST_RIGHT_TO_LEFT = 0x590;
    if (std::ranges::all_of(text.characters, [](char16_t unit) { return unit < FIRST_RIGHT_TO_LEFT; }))
        return;
    UErrorCode status = U_ZERO_ERROR;
    const icu::LocalUBiDiPointer bidi(ubidi_open());
    // The paragraph level 0 makes left to right the base direction, even for a text that begins
    // with a right-to-left letter.
    ubidi_setPara(bidi.getAlias(), text.characters.data(), static_cast<int32_t>(text.characters.size()), 0, nullptr,
                  &status);
    for (Character& character : characters)
        character.level = ubidi_getLevelAt(bidi.getAlias(), character.begin);
}

int TextLayout::EndOf(int character) const
{
    return character + 1 < std::ssize(characters) ? characters[character + 1].begin
                                                  : static_cast<int>(text.characters.size());
}

// Compares sizes only, so a change of anything else doesn't end the stretch. If spans of size 20,
// 20 and 12 begin at 0, 4 and 9, span 0 gives 9 and span 2 gives the length of the text.
int TextLayout::EndOfSize(int span) const
{
    const auto next = std::ranges::find_if(text.spans.begin() + span, text.spans.end(),
                                           [&](const TextSpan& other) { return other.size != text.spans[span].size; });
    return next == text.spans.end() ? static_cast<int>(text.characters.size()) : next->begin;
}

// Shapes the characters from `first` up to but not including `last`, which must share span and
// level. Font measures are in ems and are multiplied by the span's size here.
void TextLayout::ShapeRun(int first, int last, const Font& font)
{
    static std::vector<ShapedGlyph> shaped;
    font.Shape(text.characters, characters[first].begin, EndOf(last - 1), characters[first].level % 2, shaped);

    const TextSpan& span = text.spans[characters[first].span];
    const auto run = std::span(characters).subspan(first, last - first);
    for (const ShapedGlyph& glyph : shaped) {
        // Finds the character that contains the glyph's unit: if characters begin at 0, 1 and 3, a
        // glyph for unit 2 belongs to the one at 1. A character that gets no glyph keeps the
        // advance 0.
        Character& owner = *std::prev(std::ranges::upper_bound(run, glyph.character, {}, &Character::begin));
        // Only the first index and a count are kept, so the glyphs of a character must lie side by
        // side in the list.
        if (owner.glyphCount++ == 0)
            owner.firstGlyph = static_cast<int>(glyphs.size());
        // The advance so far puts a second glyph after the first. The y offset changes its sign
        // because y points down in the layout.
        glyphs.push_back({&font, glyph.id, {owner.advance + glyph.offset.x * span.size, -glyph.offset.y * span.size}});
        owner.advance += glyph.advance * span.size;
        // Glyph 0 is the font's sign for a missing character. Two units are enough to hold a
        // surrogate pair, of which the first code point is taken.
        if (glyph.id == 0)
            missing += CodePoints(std::u16string_view(text.characters).substr(glyph.character, 2))[0];
    }

    // Centres each character in a cell of fixed width: one of 8 units in a cell of 12 moves by 2.
    // The shift needs the natural advance, so that is replaced last.
    if (span.monospace > 0)
        for (Character& character : run) {
            for (Glyph& glyph : std::span(glyphs).subspan(character.firstGlyph, character.glyphCount))
                glyph.offset.x += (span.monospace - character.advance) / 2;
            character.advance = span.monospace;
        }
}

void TextLayout::ShapeEllipsis(const Font& font)
{
    static std::vector<ShapedGlyph> shaped;
    font.Shape(u"…", 0, 1, false, shaped);
    ellipsis.firstGlyph = static_cast<int>(glyphs.size());
    for (const ShapedGlyph& glyph : shaped) {
        glyphs.push_back({&font, glyph.id, {ellipsis.advance, 0}});
        ellipsis.advance += glyph.advance * text.spans[0].size;
        ++ellipsis.glyphCount;
    }
}

// Blanks move the pen but not the width, so those at the end don't count: advances of 10, 10 and a
// blank of 5 give 20. An empty line takes the size of the last span, or it would have no height.
TextLayout::Line TextLayout::MakeLine(int begin, int end, float atScale) const
{
    Line line{.begin = begin, .end = end, .em = begin == end ? text.spans.back().size * atScale : 0};
    float pen = 0;
    for (const Character& character : std::span(characters).subspan(begin, end - begin)) {
        pen += character.advance * atScale;
        if (!character.isSpace)
            line.width = pen;
        line.em = std::max(line.em, text.spans[character.span].size * atScale);
    }
    return line;
}

// The end of the line that starts at `begin`. A word that is longer than a whole line is broken.
int TextLayout::EndOfLine(int begin, float room, bool& wordsAreWhole) const
{
    // `room` is compared with unscaled advances. As long as `lastBreak` equals `begin`, no break
    // has been found within the line.
    int lastBreak = begin;
    float pen = 0;
    for (int i = begin; i < std::ssize(characters); ++i) {
        const Character& character = characters[i];
        if (character.mayBreakBefore)
            lastBreak = i;
        pen += character.advance;
        // Blanks may stick out, and the first character is accepted at any width, so that each
        // call moves forward. With advances of 10 and a room of 35, "ab cd" overflows at "c" and
        // ends before it, while "abcd" is broken before "d".
        if (pen > room && !character.isSpace && i > begin) {
            // The flag is only ever cleared, so a caller can pass the same one for many lines.
            wordsAreWhole &= lastBreak > begin;
            return lastBreak > begin ? lastBreak : i;
        }
        if (character.endsLine)
            return i + 1;
    }
    return static_cast<int>(characters.size());
}

// The number of lines of the paragraph that starts at `begin`. The largest int if a word would be broken.
int TextLayout::CountLines(int begin, float room) const
{
    bool wordsAreWhole = true;
    int count = 0;
    int end = begin;
    do {
        end = EndOfLine(end, room, wordsAreWhole);
        ++count;
    } while (end < std::ssize(characters) && !characters[end - 1].endsLine);
    // The largest int exceeds any real count, so EvenRoom's search takes a width that breaks a
    // word as too narrow.
    return wordsAreWhole ? count : std::numeric_limits<int>::max();
}

// About the smallest width at which the paragraph that starts at `begin` takes no more lines than at `room`. A little
// is added: otherwise a word that just doesn't fit could leave the first line much shorter than the others.
float TextLayout::EvenRoom(int begin, float room) const
{
    constexpr int STEPS = 8; // the result is exact to a 256th of the room
    constexpr float SPARE = 1.06f;
    const float allRoom = room;
    const int lineCount = CountLines(begin, room);
    // A box that doesn't wrap has infinite room and one line per paragraph. It leaves here, before
    // the halving below, which needs a finite width.
    if (lineCount == 1 || lineCount == std::numeric_limits<int>::max())
        return room;
    float tooLittle = 0;
    // At `room` the paragraph keeps its line count, at `tooLittle` it doesn't. From a room of 200,
    // the first try is 100; if that takes more lines, the next is 150.
    for (int i = 0; i < STEPS; ++i) {
        const float middle = (tooLittle + room) / 2;
        (CountLines(begin, middle) > lineCount ? tooLittle : room) = middle;
    }
    return std::min(room * SPARE, allRoom);
}

// Breaks the text into lines. False if a word had to be broken.
bool TextLayout::Break(const TextBox& box, float atScale, bool even)
{
    // Advances are unscaled, so the box is divided by the scale instead: a width of 100 at scale
    // 0.5 gives room for 200.1.
    const float allRoom = box.wrap ? (box.size.x + FIT_TOLERANCE) / atScale : std::numeric_limits<float>::infinity();
    float room = allRoom;
    bool wordsAreWhole = true;
    bool beginsParagraph = true;
    lines.clear();
    for (int begin = 0; begin < std::ssize(characters); begin = lines.back().end) {
        // The width is found once per paragraph and holds for all its lines.
        if (even && beginsParagraph)
            room = EvenRoom(begin, allRoom);
        const int end = EndOfLine(begin, room, wordsAreWhole);
        lines.push_back(MakeLine(begin, end, atScale));
        beginsParagraph = characters[end - 1].endsLine;
    }
    if (beginsParagraph) // the text is empty, or nothing follows its last line feed
        lines.push_back(MakeLine(static_cast<int>(characters.size()), static_cast<int>(characters.size()), atScale));
    return wordsAreWhole;
}

glm::vec2 TextLayout::Extent(float lineHeight) const
{
    glm::vec2 extent(0);
    for (const Line& line : lines)
        extent = {std::max(extent.x, line.width), extent.y + line.em * lineHeight};
    return extent;
}

// Whether the lines fit into the box. The blank space above the first line and below the last may stick out.
bool TextLayout::IsWithin(const TextBox& box) const
{
    const glm::vec2 extent = Extent(box.lineHeight);
    // Half of the spacing of the first line and half of the last. One line of size 20 at height
    // 1.25 extends over 25 units, but fits into a box 20 high. There must be at least one line.
    const float air = (lines.front().em + lines.back().em) / 2 * (box.lineHeight - 1);
    return extent.x <= box.size.x + FIT_TOLERANCE && extent.y - air <= box.size.y + FIT_TOLERANCE;
}

// Breaks the lines in a spare vector, so that the lines of the last Arrange survive for the caret
// functions. Nothing may return between the two swaps.
glm::vec2 TextLayout::Measure(const TextBox& box)
{
    if (characters.empty())
        return {0, 0};
    lines.swap(measured);
    Break(box, 1, box.even);
    const glm::vec2 extent = Extent(box.lineHeight);
    lines.swap(measured);
    return extent;
}

void TextLayout::Arrange(const TextBox& box)
{
    const float smallest = std::clamp(box.shrinkTo, 0.1f, 1.f);
    // Tries 1, 0.96, 0.92 and so on. The maximum makes the last try exactly `smallest`, which the
    // comparison that ends the loop depends on. A broken word also leads to a smaller scale, and
    // is accepted only at the smallest.
    for (scale = 1;; scale = std::max(scale - SHRINK_STEP, smallest)) {
        const bool wordsAreWhole = Break(box, scale);
        fits = characters.empty() || IsWithin(box);
        if ((fits && wordsAreWhole) || scale == smallest)
            break;
    }
    // Evens out the lines only once the scale is settled, as each paragraph takes several trial
    // breaks.
    if (fits && box.even && lines.size() > 1)
        Break(box, scale, true);

    // Place only sets these flags, so they are cleared first; characters that are cut off keep
    // false. CutShort sets the ellipsis's flag and must come later.
    ellipsis.isPlaced = false;
    for (Character& character : characters)
        character.isPlaced = false;
    if (!fits && box.ellipsis)
        CutShort(box);

    float top = (box.size.y - Extent(box.lineHeight).y) * ShareBefore(box.verticalAlign);
    for (Line& line : lines) {
        // Centres the capitals in the line. At size 20 and height 1.25, the baseline is 19.5 below
        // the top of a 25 high line, and capitals of 14 leave 5.5 on either side.
        line.baseline = top + line.em * (box.lineHeight + CAP_HEIGHT) / 2;
        top += line.em * box.lineHeight;
        Place(line, box);
    }
    // CutShort has added the ellipsis to the line's width, so its pen is one ellipsis before the
    // line's right end.
    ellipsis.pen = {lines.back().left + lines.back().width - ellipsis.advance * scale, lines.back().baseline};
}

// Keeps the lines that fit, and ends the last of them with the ellipsis.
void TextLayout::CutShort(const TextBox& box)
{
    const auto tooWide =
        std::ranges::find_if(lines, [&](const Line& l) { return l.width > box.size.x + FIT_TOLERANCE; });
    // The first line that is too wide stays, to be trimmed below; those after it go.
    if (tooWide != lines.end())
        lines.erase(tooWide + 1, lines.end());
    // The width is left out here, or a line still to be trimmed would make all lines before it go
    // too.
    TextBox heightOnly = box;
    heightOnly.size.x = std::numeric_limits<float>::infinity();
    while (lines.size() > 1 && !IsWithin(heightOnly))
        lines.pop_back();

    Line& last = lines.back();
    // Reserves the ellipsis first. In a box of 100, an ellipsis of 12 leaves room for eight
    // characters of 10, as a ninth would reach 102.
    float pen = ellipsis.advance * scale;
    int end = last.begin;
    while (end < last.end && (pen += characters[end].advance * scale) <= box.size.x)
        ++end;
    if (end > last.begin)
        ellipsis.span = characters[end - 1].span; // it has the colour of the letter before it
    last = MakeLine(last.begin, end, scale);
    last.width += ellipsis.advance * scale;
    ellipsis.isPlaced = true;
    // From here on, Fits() speaks of the shortened text. It can still be false, for instance if
    // the box is narrower than the ellipsis.
    fits = IsWithin(box);
}

void TextLayout::Place(Line& line, const TextBox& box)
{
    const auto own = std::span(characters).subspan(line.begin, line.end - line.begin);
    static std::vector<UBiDiLevel> levels;
    static std::vector<int32_t> order;
    levels.clear();
    for (const Character& character : own)
        levels.push_back(character.level);
    order.resize(own.size());
    // Gives the characters' indices from left to right: levels 0, 1, 1 become the order 0, 2, 1.
    // The pen can then move right for both directions.
    ubidi_reorderVisual(levels.data(), static_cast<int32_t>(own.size()), order.data());

    line.left = (box.size.x - line.width) * ShareBefore(box.align);
    float pen = line.left;
    for (const int32_t index : order) {
        own[index].isPlaced = true;
        own[index].pen = {pen, line.baseline};
        pen += own[index].advance * scale;
    }
}

const TextLayout::Character* TextLayout::CharacterAt(glm::vec2 point) const
{
    for (const Character& character : characters) {
        const float em = text.spans[character.span].size * scale;
        const glm::vec2 offset = point - character.pen;
        // Accepts twice the height of the capitals around their middle: at size 20, from 21 above
        // the baseline to 7 below.
        if (character.isPlaced && offset.x >= 0 && offset.x <= character.advance * scale &&
            std::abs(offset.y + em * CAP_HEIGHT / 2) <= em * CAP_HEIGHT)
            return &character;
    }
    return nullptr;
}

glm::vec2 TextLayout::CaretPosition(int index) const
{
    // An index inside a character leads to the next one: with characters at 0, 1 and 3, index 2
    // gives the pen of the one at 3.
    const auto next = std::ranges::lower_bound(characters, index, {}, &Character::begin);
    if (next != characters.end())
        return next->pen;
    if (lines.empty())
        return {0, 0};
    // After a final line feed, the caret belongs on the empty last line, not behind the line feed.
    if (lines.back().begin == lines.back().end)
        return {lines.back().left, lines.back().baseline};
    return characters.back().pen + glm::vec2(characters.back().advance * scale, 0);
}

int TextLayout::CaretIndex(glm::vec2 point) const
{
    // Chooses the nearest line, then the nearest position in it.
    const auto distance = [&](int index) {
        const glm::vec2 caret = CaretPosition(index);
        const float middle = caret.y - text.spans[0].size * scale * CAP_HEIGHT / 2;
        // Pairs compare the vertical distance first. Characters of one line share a baseline, so
        // the horizontal distance decides among them.
        return std::pair(std::abs(middle - point.y), std::abs(caret.x - point.x));
    };
    int nearest = static_cast<int>(text.characters.size());
    for (const Character& character : characters)
        if (distance(character.begin) < distance(nearest))
            nearest = character.begin;
    return nearest;
}

} // namespace Engine
