#include "chat/kit/text/EmojiParser.h"

#include "canvas/text/Unicode.h"

#include <fmt/format.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include <charconv>

namespace Quib::UI {

namespace {

constexpr char32_t JOINER = 0x200D;
constexpr char32_t AS_TEXT = 0xFE0E;
constexpr char32_t AS_EMOJI = 0xFE0F;
constexpr char32_t KEYCAP = 0x20E3;
constexpr char32_t LIGHTEST_SKIN = 0x1F3FB;
constexpr std::string_view NO_NAME = "1f198"; // the SOS sign; stands for a keycap that lacks AS_EMOJI

bool HasEmojiName(std::u32string_view character)
{
    constexpr int LAST_NAMED_VERSION = 9;
    const auto first = static_cast<UChar32>(character[0]);
    if (first < 0x80)
        return character.back() == KEYCAP && u_hasBinaryProperty(first, UCHAR_EMOJI);
    UVersionInfo age;
    u_charAge(first, age);
    return u_hasBinaryProperty(first, UCHAR_EMOJI) && age[0] <= LAST_NAMED_VERSION && character.back() != AS_TEXT;
}

// An emoji's name is its code points in hexadecimal, joined by hyphens. The second one is left out if it is AS_EMOJI,
// or if it is LIGHTEST_SKIN and the first one has no more than four digits.
std::string EmojiNameOf(std::u32string_view emoji)
{
    std::string name = fmt::format("{:x}", static_cast<uint32_t>(emoji[0]));
    if (emoji.back() == KEYCAP)
        return emoji.size() == 3 ? name + "20e3" /* without a hyphen */ : std::string(NO_NAME);
    emoji.remove_prefix(
        emoji.size() > 1 && (emoji[1] == AS_EMOJI || (emoji[1] == LIGHTEST_SKIN && emoji[0] <= 0xFFFF)) ? 2 : 1);
    for (const char32_t point : emoji)
        name += fmt::format("-{:x}", static_cast<uint32_t>(point));
    return name;
}

// The emoji with this name. Empty if there is none.
std::string EmojiCalled(std::string_view name)
{
    std::u32string points;
    for (const char* next = name.begin(); next < name.end(); ++next) {
        uint32_t point = 0;
        next = std::from_chars(next, name.end(), point, 16).ptr;
        points += point;
    }
    // The name of a keycap has no hyphen, so "3120e3" has been read as one number.
    if (points.size() == 1 && points[0] > UCHAR_MAX_VALUE && (points[0] & 0xFFFF) == KEYCAP)
        points = {points[0] >> 16, KEYCAP};
    if (points.empty())
        return {};
    if (!u_hasBinaryProperty(static_cast<UChar32>(points[0]), UCHAR_EMOJI_PRESENTATION) &&
        (points.size() == 1 || points[1] == JOINER || points[1] == KEYCAP))
        points.insert(1, 1, AS_EMOJI);

    const auto emoji = icu::UnicodeString::fromUTF32(reinterpret_cast<const UChar32*>(points.data()),
                                                     static_cast<int32_t>(points.size()));
    std::string text;
    if (u_stringHasBinaryProperty(emoji.getBuffer(), emoji.length(), UCHAR_RGI_EMOJI) && HasEmojiName(points) &&
        EmojiNameOf(points) == name)
        emoji.toUTF8String(text);
    return text;
}

} // namespace

std::string EmojiParser::ParseEmoji(std::string_view text)
{
    const std::u16string units = Engine::ToUtf16(text);
    std::vector<int> starts = Engine::CharacterStarts(units);
    starts.push_back(static_cast<int>(units.size()));

    std::string parsed;
    for (size_t i = 0; i + 1 < starts.size(); ++i) {
        const auto character = std::u16string_view(units).substr(starts[i], starts[i + 1] - starts[i]);
        const std::u32string points = Engine::CodePoints(character);
        const bool isEmoji = !points.empty() && HasEmojiName(points);
        parsed += isEmoji ? fmt::format("[{}]", EmojiNameOf(points)) : Engine::ToUtf8(character);
    }
    return parsed;
}

std::string EmojiParser::ResolveNames(std::string_view text)
{
    std::string resolved;
    for (size_t open; (open = text.find('[')) != text.npos;) {
        const size_t close = text.find_first_not_of("0123456789abcdef-", open + 1);
        const bool isName = close != text.npos && text[close] == ']';
        const std::string emoji = isName ? EmojiCalled(text.substr(open + 1, close - open - 1)) : "";
        resolved.append(text.substr(0, open)).append(emoji.empty() ? "[" : emoji);
        text.remove_prefix((emoji.empty() ? open : close) + 1);
    }
    return resolved.append(text);
}

} // namespace Quib::UI
