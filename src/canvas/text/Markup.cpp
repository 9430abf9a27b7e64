/*
 * Turns rich text into characters without tags, plus spans that say how each stretch of them
 * looks. MarkupReader copies the text up to each "<" and tries what follows as a tag. A tag
 * changes one of the stacks of colours, sizes, steps and links, and BeginSpan() then records the
 * top of each stack for the characters to come. What isn't accepted as a tag stays in the text.
 * EscapeMarkup() relies on that: it makes sure that no "<" can begin a tag, and Read() takes its
 * mark out again.
 */
#include "canvas/text/Markup.h"

#include "canvas/text/Unicode.h"

#include <charconv>

namespace Engine {

namespace {

// A character that takes no room and shows nothing. Put after a "<", it keeps the "<" from opening a tag.
constexpr std::string_view WORD_JOINER = "\u2060";
// Stands in the text for a sprite, so that the sprite has an index like any other character.
constexpr char16_t SPRITE_CHARACTER = u'\uFFFC';
constexpr float LARGEST_TAG_SIZE = 200;

// The named colours, in shades that can be read on the game's dark panels.
constexpr std::pair<std::string_view, uint32_t> NAMED_COLORS[] = {
    {"white", 0xFFFFFF},  {"black", 0x0A1C26},  {"red", 0xFF5C6C},    {"green", 0xA8DC5C}, {"blue", 0x38C4F4},
    {"yellow", 0xFFD968}, {"orange", 0xF59A2B}, {"purple", 0xC898FF}, {"grey", 0x9CB0B0},
};

std::string_view Unquoted(std::string_view value)
{
    // At least two characters, or a lone quote would count as both the opening and the closing
    // one.
    return value.size() >= 2 && value.front() == '"' && value.back() == '"' ? value.substr(1, value.size() - 2) : value;
}

std::optional<Color> ReadTagColor(std::string_view value)
{
    for (const auto& [name, rgb] : NAMED_COLORS)
        if (value == name)
            return Color::Hex(rgb);
    return Color::Parse(value);
}

// Reads a length such as "8", "150%" or "1.5em" as canvas units.
std::optional<float> ReadTagLength(std::string_view value, float em)
{
    float number = 0;
    const auto [end, error] = std::from_chars(value.begin(), value.end(), number);
    const std::string_view unit(end, value.end());
    // Written as !(number > 0) so that NaN is refused along with zero and negative numbers.
    if (error != std::errc() || !(number > 0) || !(unit.empty() || unit == "%" || unit == "em"))
        return {};
    // With an em of 12, both "150%" and "1.5em" give 18, while "8" stays 8. The limit applies to
    // the result, so "300" gives 200.
    return std::min(unit.empty() ? number : number * em / (unit == "%" ? 100 : 1), LARGEST_TAG_SIZE);
}

class MarkupReader
{
public:
    explicit MarkupReader(float size) : sizes{size} { BeginSpan(); }

    StyledText Read(std::string_view text)
    {
        while (!text.empty()) {
            const size_t open = std::min(text.find('<'), text.size());
            result.characters += ToUtf16(text.substr(0, open));
            text.remove_prefix(open);
            if (text.empty())
                break;

            // If another "<" comes before the ">", the first one is an ordinary character. In "1 <
            // 2<br>" only the second opens a tag.
            const size_t close = text.find_first_of("<>", 1);
            if (close != text.npos && text[close] == '>' && ApplyTag(text.substr(1, close - 1))) {
                text.remove_prefix(close + 1);
                // Needed after a sprite too, whose own span would otherwise go on into the text
                // behind it.
                BeginSpan();
            } else {
                result.characters += u'<';
                // Drops the mark that EscapeMarkup() put there, so an escaped text is shown with
                // just the characters that were typed.
                text.remove_prefix(1 + (text.substr(1).starts_with(WORD_JOINER) ? WORD_JOINER.size() : 0));
            }
        }
        // Empties the reader, which therefore serves for a single text.
        return std::move(result);
    }

private:
    template <class T> static bool Push(std::vector<T>& stack, const auto& value)
    {
        if (value)
            stack.push_back(*value);
        return value.has_value();
    }

    // The lowest entry of each stack applies outside of all tags, so it is never removed.
    template <class T> static bool Pop(std::vector<T>& stack)
    {
        if (stack.size() > 1)
            stack.pop_back();
        // A closing tag without an opening one is still a tag: it has no effect, but it isn't
        // shown.
        return true;
    }

    // False if the text between the brackets is no tag.
    bool ApplyTag(std::string_view tag)
    {
        const size_t equals = tag.find('=');
        const std::string_view name = tag.substr(0, equals);
        const std::string_view value = equals == tag.npos ? "" : Unquoted(tag.substr(equals + 1));

        if (name == "color")
            return Push(colors, ReadTagColor(value));
        // Relative to the size outside of all tags, so nested tags don't multiply: at size 12, a
        // 150% within a 150% is still 18.
        if (name == "size")
            return Push(sizes, ReadTagLength(value, sizes.front()));
        // Relative to the size that applies here: 0.6em within <size=20> is 12. A size tag that
        // follows doesn't change it.
        if (name == "mspace")
            return Push(steps, ReadTagLength(value, sizes.back()));
        if (name == "sprite")
            return AddSprite(value);
        if (name == "link" && !value.empty()) {
            links.push_back(static_cast<int>(result.links.size()));
            result.links.emplace_back(value);
            return true;
        }
        if (tag == "br") {
            result.characters += u'\n';
            return true;
        }
        return (tag == "/color" && Pop(colors)) || (tag == "/size" && Pop(sizes)) || (tag == "/mspace" && Pop(steps)) ||
               (tag == "/link" && Pop(links));
    }

    bool AddSprite(std::string_view value)
    {
        constexpr std::string_view SEPARATOR = " index=";
        const size_t separator = value.find(SEPARATOR);
        if (separator == value.npos)
            return false;
        const std::string_view sheet = Unquoted(value.substr(0, separator));
        const std::string_view digits = value.substr(separator + SEPARATOR.size());
        // Stays at -1 if there are no digits or the number is too large for an int, so both are
        // refused below.
        int index = -1;
        if (std::from_chars(digits.begin(), digits.end(), index).ptr != digits.end() || index < 0 || sheet.empty())
            return false;

        // Nothing is changed before all checks have passed, as a refused tag must leave no trace
        // but its own text.
        TextSpan& span = BeginSpan();
        span.spriteSheet = sheet;
        span.spriteIndex = index;
        result.characters += SPRITE_CHARACTER;
        return true;
    }

    TextSpan& BeginSpan()
    {
        const int begin = static_cast<int>(result.characters.size());
        // Tags in a row share one span: "<color=red><size=8>a" has a single span at 0, the one
        // that the constructor began. A tag at the very end leaves a last span without characters.
        if (result.spans.empty() || result.spans.back().begin != begin)
            result.spans.emplace_back();
        return result.spans.back() = {begin, colors.back(), sizes.back(), steps.back(), links.back(), {}, 0};
    }

    StyledText result;
    std::vector<std::optional<Color>> colors{std::nullopt};
    std::vector<float> sizes;
    std::vector<float> steps{0};
    std::vector<int> links{-1};
};

} // namespace

std::string EscapeMarkup(std::string_view text)
{
    std::string escaped;
    for (size_t i = 0; i < text.size(); ++i) {
        escaped += text[i];
        // A "<" at the end gets the mark as well, so that text appended later can't complete a
        // tag. One that already has it is left alone, which makes a second call harmless.
        if (text[i] == '<' && !text.substr(i + 1).starts_with(WORD_JOINER))
            escaped += WORD_JOINER;
    }
    return escaped;
}

std::string StripMarkup(std::string_view text)
{
    // The size affects only the spans, which are discarded here, so any value would do. A <br>
    // remains as a line break.
    std::u16string characters = StyledText::Rich(text, 1).characters;
    std::erase(characters, SPRITE_CHARACTER);
    return ToUtf8(characters);
}

StyledText StyledText::Rich(std::string_view text, float size)
{
    return MarkupReader(size).Read(text);
}

StyledText StyledText::Plain(std::string_view text, float size)
{
    StyledText plain{ToUtf16(text), {TextSpan{}}, {}};
    plain.spans[0].size = size;
    return plain;
}

} // namespace Engine
