/*
 * Checks the way from emoji to bracketed names and back, and the cleaning of text before it is
 * shown. ParseEmoji() writes an emoji as a name such as [1f600], ResolveNames() turns such names
 * into emoji again, and Tame() limits and cleans what somebody wrote. The functions are called
 * without an object, on UTF-8 strings, so the tests need no scene and no order of calls.
 */
#include "chat/kit/text/EmojiParser.h"
#include "chat/kit/text/TextWithEmoji.h"
#include "foundation/text/Text.h"

#include <gtest/gtest.h>

using Quib::UI::EmojiParser;
using Quib::UI::TextWithEmoji;

namespace {

using TextPairs = std::vector<std::pair<std::string, std::string>>;

std::string Repeated(std::string_view part, int times)
{
    std::string text;
    while (times-- > 0)
        text += part;
    return text;
}

} // namespace

TEST(EmojiText, EmojiAndTheirNamesLeadToEachOther)
{
    for (const auto& [emoji, name] : TextPairs{
             {"\U0001F600", "1f600"},
             {"\u2764\uFE0F", "2764"},
             {"\u00A9\uFE0F", "a9"},
             {"#\uFE0F\u20E3", "2320e3"},
             {"\U0001F44D\U0001F3FD", "1f44d-1f3fd"},
             {"\u261D\U0001F3FC", "261d-1f3fc"},
             {"\U0001F1FA\U0001F1F8", "1f1fa-1f1f8"},
             {"\U0001F468\u200D\U0001F469\u200D\U0001F467", "1f468-200d-1f469-200d-1f467"},
             {"\U0001F469\u200D\u2764\uFE0F\u200D\U0001F468", "1f469-200d-2764-fe0f-200d-1f468"},
             {"\U0001F3F3\uFE0F\u200D\U0001F308", "1f3f3-200d-1f308"},
         }) {
        // The emoji stands twice, so that two neighbors must not melt into one name.
        EXPECT_EQ(EmojiParser::ParseEmoji("a" + emoji + emoji), "a[" + name + "][" + name + "]");
        // Only the inner brackets belong to the name; the outer pair is plain text and stays.
        EXPECT_EQ(EmojiParser::ResolveNames("[[" + name + "]]"), "[" + emoji + "]") << name;
    }
    // These go one way only: the tone 1F3FB is dropped here, so the name wouldn't lead back to the
    // same text. Digits, signs and an unknown emoji stay as they are.
    for (const auto& [text, parsed] : TextPairs{
             {"\u261D\U0001F3FB", "[261d]"},
             {"\u26F9\U0001F3FB\u200D\u2640\uFE0F", "[26f9-200d-2640-fe0f]"},
             {"1\u20E3", "[1f198]"},
             {"12 # \u00A9\uFE0E \U0001F9D0", "12 # \u00A9\uFE0E \U0001F9D0"},
             {"", ""},
         })
        EXPECT_EQ(EmojiParser::ParseEmoji(text), parsed);
}

TEST(EmojiText, WhatOnlyLooksLikeANameStays)
{
    // Among these are the codes of plain characters (41 is "A", 23 is "#"), half of a surrogate
    // pair (d83d), a mark that reverses the writing direction (202e) and numbers beyond Unicode,
    // one of them too large for 32 bits.
    for (const char* text : {"[]", "[", "[1f600", "[1F600]", "[01f600]", "[41]", "[23]", "[-]", "[1f600-]", "[d83d]",
                             "[202e]", "[ffffffffff]", "[ffffffff]", "[1f600-1f600]", "[1f1fa]"})
        EXPECT_EQ(EmojiParser::ResolveNames(text), text);
}

TEST(EmojiText, AHostileTextIsTamedAndAnHonestOneIsLeftAlone)
{
    const std::string family = "\U0001F468\u200D\U0001F469\u200D\U0001F467";
    for (const std::string& honest : {family, std::string("שָׁלוֹם مرحبا नमस्ते Tiếng Việt"), Repeated("a", 400)})
        EXPECT_EQ(TextWithEmoji::Tame(honest), honest);

    // The limit is 400 characters. After 398 letters the family, five code points, would pass it
    // and is dropped whole rather than cut into single people. The text with a zero inside needs
    // its length of 10, or it would end at the zero. Of the 50 pairs of accent and joiner, 4
    // remain.
    for (const auto& [written, shown] : TextPairs{
             {Repeated("a", 10'000), Repeated("a", 400) + "…"},
             {Repeated("a", 398) + family, Repeated("a", 398) + "…"},
             {std::string("a\n\tb\0c\u2028d", 10), "a  b c d"},
             {"a\xFF b\xE2\x82", "a\uFFFD b\uFFFD"},
             {"\xE2\x80\xAE"
              "abc\xE2\x80\xAC",
              "abc"},
             {"e" + Repeated("\u0301\u200D", 50) + "x", "e" + Repeated("\u0301\u200D", 4) + "x"},
         })
        EXPECT_EQ(TextWithEmoji::Tame(written), shown);
}
