/*
 * Puts ICU behind plain strings and UTF-16 indices. Characters and line breaks share Boundaries,
 * each with an iterator that is made at the first call and kept. Each search sets a new text on
 * its iterator, so two must not overlap.
 */
#include "canvas/text/Unicode.h"

#include <unicode/brkiter.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <memory>

namespace Engine {

namespace {

using BreakRules = std::unique_ptr<icu::BreakIterator>;

// The root locale keeps breaks independent of the device's language.
BreakRules MakeBreakRules(icu::BreakIterator* (*make)(const icu::Locale&, UErrorCode&))
{
    UErrorCode status = U_ZERO_ERROR;
    return BreakRules(make(icu::Locale::getRoot(), status));
}

std::vector<int> Boundaries(icu::BreakIterator& rules, std::u16string_view text)
{
    // Refers to the caller's units without copying them.
    const icu::UnicodeString alias(false, text.data(), static_cast<int32_t>(text.size()));
    rules.setText(alias);
    std::vector<int> found;
    found.reserve(text.size());
    // The text's length is left out: "ab" gives 0 and 1, an empty text nothing.
    for (int index = 0; index < alias.length(); index = rules.next())
        found.push_back(index);
    return found;
}

} // namespace

std::u16string ToUtf16(std::string_view text)
{
    const auto converted = icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())});
    return {converted.getBuffer(), static_cast<size_t>(converted.length())};
}

std::string ToUtf8(std::u16string_view text)
{
    std::string converted;
    return icu::UnicodeString(text.data(), static_cast<int32_t>(text.size())).toUTF8String(converted);
}

std::u32string CodePoints(std::u16string_view text)
{
    std::u32string points;
    for (size_t index = 0; index < text.size();) {
        UChar32 point = 0;
        // Moves the index by one or two units.
        U16_NEXT(text, index, text.size(), point);
        points += static_cast<char32_t>(point);
    }
    return points;
}

std::vector<int> CharacterStarts(std::u16string_view text)
{
    static const BreakRules rules = MakeBreakRules(&icu::BreakIterator::createCharacterInstance);
    return Boundaries(*rules, text);
}

std::vector<int> LineBreaks(std::u16string_view text)
{
    static const BreakRules rules = MakeBreakRules(&icu::BreakIterator::createLineInstance);
    return Boundaries(*rules, text);
}

std::u16string_view WholeCharacters(std::u16string_view text, int maxUnits)
{
    if (std::ssize(text) <= maxUnits)
        return text;
    const std::vector<int> starts = CharacterStarts(text);
    // With starts 0, 1, 3 and a limit of 2, the cut is at 1. A first character over the limit
    // leaves nothing.
    return maxUnits <= 0 ? u"" : text.substr(0, *std::prev(std::ranges::upper_bound(starts, maxUnits)));
}

} // namespace Engine
