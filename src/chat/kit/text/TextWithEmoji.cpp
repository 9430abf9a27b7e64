/*
 * Cuts and cleans a player's text, then turns the names of emoji into emoji. Taming comes first,
 * so a name counts towards the limit with all its typed characters, and a name that the limit cuts
 * stays text, as it has lost its closing bracket.
 */
#include "chat/kit/text/TextWithEmoji.h"

#include "canvas/text/Unicode.h"
#include "chat/kit/text/EmojiParser.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace Quib::UI {

static const Engine::ComponentClasses<TextWithEmoji> emojiTextClasses;

void TextWithEmoji::SetPlayerText(std::string_view written, int limit)
{
    const std::string tame = Tame(written, limit);
    SetPlainText(showRawText ? tame : EmojiParser::ResolveNames(tame));
}

std::string TextWithEmoji::Tame(std::string_view written, int limit)
{
    constexpr int MOST_MARKS = 4; // on one letter; no script stacks more

    // Two units beyond the limit are kept at first, to see whether the last character ends at the limit.
    const std::u16string start = Engine::ToUtf16(Tzor::Trevane::TruncateToUtf16(written, limit + 2));
    const std::u16string_view kept = Engine::WholeCharacters(start, limit);

    icu::UnicodeString tame;
    int marks = 0;
    for (const char32_t point : Engine::CodePoints(kept)) {
        const auto character = static_cast<UChar32>(point);
        const uint32_t category = U_GET_GC_MASK(character);
        // Format characters such as the joiner leave the count as it is, so they can't split a
        // stack: of a letter, four accents, a joiner and a fifth accent, only the fifth is
        // dropped.
        if (category & (U_GC_MN_MASK | U_GC_ME_MASK))
            ++marks;
        else if (!(category & U_GC_CF_MASK))
            marks = 0;

        // Line breaks and tabs become spaces, which keeps words apart.
        if (category & (U_GC_CC_MASK | U_GC_ZL_MASK | U_GC_ZP_MASK))
            tame.append(u' ');
        else if (marks <= MOST_MARKS && !u_hasBinaryProperty(character, UCHAR_BIDI_CONTROL))
            tame.append(character);
    }
    // With a limit of 32, a text of 33 units gets the ellipsis, on top of the limit; one of 32
    // doesn't.
    if (kept.size() < start.size())
        tame.append(u'…');
    std::string text;
    return tame.toUTF8String(text);
}

} // namespace Quib::UI
