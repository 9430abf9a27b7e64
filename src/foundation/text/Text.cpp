/*
 * Measures, cuts and fills in UTF-8 texts. Length and truncation both step through a text with
 * CharacterSize, so they count alike. Localize gets a text from the localisation provider, and
 * FormatText then copies it piece by piece, replacing its placeholders. For a placeholder with
 * plural forms it asks FormFor, which itself calls the plain Localize to learn the language.
 */
#include "foundation/text/Text.h"

#include "foundation/ServiceLocator.h"
#include "simulation/data/ParseNumber.h"

#include <unicode/locid.h>
#include <unicode/plurrule.h>
#include <unicode/unistr.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <charconv>
#include <memory>

namespace Tzor::Trevane {

namespace {

// Bytes after the first of a character have the bits 10xxxxxx.
bool IsContinuation(char byte)
{
    return (static_cast<unsigned char>(byte) & 0xC0) == 0x80;
}

// The size of the first character in bytes; 1 for a byte that begins no character.
size_t CharacterSize(std::string_view text)
{
    // The text must not be empty; the callers check this before each step.
    const auto lead = static_cast<unsigned char>(text[0]);
    const size_t size = lead >= 0xF0 && lead < 0xF5   ? 4
                        : lead >= 0xE0 && lead < 0xF0 ? 3
                        : lead >= 0xC2 && lead < 0xE0 ? 2
                                                      : 1;
    // A character cut off by the end of the text counts byte by byte.
    if (text.size() < size)
        return 1;
    for (size_t i = 1; i < size; ++i)
        if (!IsContinuation(text[i]))
            return 1;
    return size;
}

// Chooses from forms such as "day|days" the one that the player's language uses with this amount: the first for one, a
// middle form (as in Russian) for a few, the last for all other amounts.
std::string_view FormFor(std::string_view amount, std::string_view forms)
{
    // If ICU finds no rules, kind stays empty and the last form is chosen. An amount that isn't a
    // whole number is treated as 0.
    UErrorCode status = U_ZERO_ERROR;
    const icu::Locale language = icu::Locale::forLanguageTag(Localize("ID_TIME_CULTURE_INFO"), status);
    const std::unique_ptr<icu::PluralRules> rules(icu::PluralRules::forLocale(language, status));
    const icu::UnicodeString kind =
        rules ? rules->select(Simulation::ParseNumber<int32_t>(amount).value_or(0)) : icu::UnicodeString();

    const size_t first = forms.find('|'), last = forms.rfind('|');
    if (kind == u"one")
        return forms.substr(0, first);
    // With only two forms, first equals last and there is no middle one, so "few" falls through to
    // the last form.
    if (kind == u"few" && first != last)
        return forms.substr(first + 1, last - first - 1);
    return forms.substr(last + 1);
}

} // namespace

std::string_view TruncateToUtf16(std::string_view text, size_t maxUnits)
{
    size_t end = 0;
    size_t units = 0;
    while (end < text.size()) {
        const size_t size = CharacterSize(text.substr(end));
        // Four bytes in UTF-8 are exactly the characters that need a surrogate pair in UTF-16.
        units += size == 4 ? 2 : 1;
        // Checked before end moves on, so a character that would pass the limit is left out whole:
        // with one unit left, an emoji is dropped.
        if (units > maxUnits)
            break;
        end += size;
    }
    return text.substr(0, end);
}

bool IsValidUtf8(std::string_view text)
{
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    const auto size = static_cast<int64_t>(text.size());
    UChar32 character = 0;
    // U8_NEXT moves i forward and sets character to a negative value at malformed bytes, which
    // ends the loop. An empty text is valid.
    for (int64_t i = 0; i < size && character >= 0;)
        U8_NEXT(bytes, i, size, character);
    return character >= 0;
}

size_t Utf16Length(std::string_view text)
{
    size_t units = 0;
    while (!text.empty()) {
        const size_t size = CharacterSize(text);
        units += size == 4 ? 2 : 1;
        text.remove_prefix(size);
    }
    return units;
}

std::optional<std::string> FormatText(std::string_view format, std::initializer_list<std::string_view> arguments)
{
    return FormatText(format, std::span(arguments.begin(), arguments.size()));
}

std::optional<std::string> FormatText(std::string_view format, std::span<const std::string_view> arguments)
{
    std::string result;
    while (!format.empty()) {
        const size_t brace = std::min(format.find_first_of("{}"), format.size());
        result += format.substr(0, brace);
        format.remove_prefix(brace);
        if (format.empty())
            break;
        // Must come before the placeholder is read, or "{{" would be refused as one without a
        // number.
        if (format.size() > 1 && format[1] == format[0]) {
            result += format[0];
            format.remove_prefix(2);
            continue;
        }

        size_t index = 0;
        const char* const end = format.data() + format.size();
        // On failure, after stays at the character behind the brace, so rest is valid even then.
        const auto [after, error] = std::from_chars(format.data() + 1, end, index);
        const std::string_view rest(after, end);
        const size_t close = rest.find('}');
        // Also refuses a single "}", which can only be a leftover here.
        if (format[0] != '{' || error != std::errc() || close == std::string_view::npos || index >= arguments.size())
            return std::nullopt;
        // For "{0:day|days}" this is ":day|days". Forms can't contain a "}", since the first one
        // closes the placeholder.
        const std::string_view forms = rest.substr(0, close);
        if (!forms.empty() && (forms[0] != ':' || forms.find('|') == std::string_view::npos))
            return std::nullopt;
        result += forms.empty() ? arguments[index] : FormFor(arguments[index], forms.substr(1));
        format = rest.substr(close + 1);
    }
    return result;
}

std::string ToUpper(std::string_view text)
{
    std::string upper;
    // The root locale keeps the result independent of the device's language; Turkish rules would
    // turn "i" into a dotted capital.
    return icu::UnicodeString::fromUTF8(text).toUpper(icu::Locale::getRoot()).toUTF8String(upper);
}

std::string Localize(std::string_view id)
{
    const auto* provider = Services::ServiceLocator::Get<Services::ILocalizationProvider>();
    return provider ? provider->Localize(id) : std::string(id);
}

std::string Localize(std::string_view id, std::initializer_list<std::string_view> arguments)
{
    const std::string format = Localize(id);
    return FormatText(format, arguments).value_or(format);
}

} // namespace Tzor::Trevane
