/*
 * Formats numbers, prices and dates and compares texts by the rules of a language, using ICU. A
 * culture is little more than a language tag: each method turns the name into an ICU locale when
 * it needs one. Find admits only tags whose language ICU knows, and Current falls back to American
 * English, so callers always have a culture to format with. Formatted text passes through ToUtf8
 * on its way out.
 */
#include "foundation/text/Culture.h"

#include "foundation/text/Text.h"

#include <unicode/coll.h>
#include <unicode/dtptngen.h>
#include <unicode/numberformatter.h>
#include <unicode/smpdtfmt.h>

#include <map>
#include <memory>

namespace Tzor::Trevane {

namespace {

icu::Locale LocaleOf(const std::string& name)
{
    UErrorCode status = U_ZERO_ERROR;
    return icu::Locale::forLanguageTag(name, status);
}

std::string ToUtf8(icu::UnicodeString text)
{
    text.findAndReplace(u"\u202F", u"\u00A0"); // the game's fonts have no narrow no-break space
    std::string result;
    return text.toUTF8String(result);
}

std::string FormatWith(const icu::DateFormat& format, int64_t time)
{
    icu::UnicodeString text;
    // Times are in seconds, while ICU counts milliseconds. The cast comes first, so the product is
    // computed as a floating-point number and can't overflow an integer.
    return ToUtf8(format.format(static_cast<UDate>(time) * 1000, text));
}

// Formatters are kept, since making one takes far longer than using it, and counting labels need one in every frame.
const icu::number::LocalizedNumberFormatter& NumberFormatter(const std::string& name, int decimals)
{
    // Shared and unlocked, so calls mustn't overlap on several threads. Returned references stay
    // valid, as a std::map doesn't move its entries.
    static std::map<std::pair<std::string, int>, icu::number::LocalizedNumberFormatter> formatters;
    const auto [place, isNew] = formatters.try_emplace({name, decimals});
    // A new entry is still a blank formatter and gets its settings here. For en-US with two
    // decimals, 1234.5 becomes 1234.50; with none, 2.5 becomes 3.
    if (isNew)
        place->second = icu::number::NumberFormatter::withLocale(LocaleOf(name))
                            .precision(icu::number::Precision::fixedFraction(decimals))
                            .grouping(UNUM_GROUPING_OFF)
                            .roundingMode(UNUM_ROUND_HALFUP);
    return place->second;
}

std::string TextOf(const icu::number::FormattedNumber& number)
{
    UErrorCode status = U_ZERO_ERROR;
    return ToUtf8(number.toString(status));
}

} // namespace

std::optional<Culture> Culture::Find(const std::string& name)
{
    static std::map<std::string, bool> isKnown;
    // Failed names are remembered too, so each name is examined once.
    const auto [known, isNew] = isKnown.try_emplace(name);
    if (isNew) {
        const icu::Locale locale = LocaleOf(name);
        // A malformed tag gives a bogus locale; a well-formed one with an unknown language has an
        // empty ISO code.
        known->second = !locale.isBogus() && *locale.getISO3Language() != '\0';
    }
    return known->second ? std::optional(Culture(name)) : std::nullopt;
}

std::optional<Culture> Culture::GetCultureInfo()
{
    return Find(Localize("ID_TIME_CULTURE_INFO"));
}

bool Culture::SortsBefore(std::string_view first, std::string_view second) const
{
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::Collator> collator(icu::Collator::createInstance(LocaleOf(name), status));
    // Equal texts give false in both directions, as sorting algorithms require. Without a
    // collator, the order of the bytes decides.
    return collator ? collator->compareUTF8(first, second, status) == UCOL_LESS : first < second;
}

Culture Culture::Current()
{
    return GetCultureInfo().value_or(Culture("en-US"));
}

std::string Culture::FormatNumber(double number, int decimals) const
{
    UErrorCode status = U_ZERO_ERROR;
    return TextOf(NumberFormatter(name, decimals).formatDouble(number, status));
}

std::string Culture::FormatPrice(double amount, const std::string& currency) const
{
    UErrorCode status = U_ZERO_ERROR;
    // Expects a three-letter ISO code. The currency sets the number of decimals, such as two for
    // USD and none for JPY.
    const icu::CurrencyUnit unit(icu::UnicodeString::fromUTF8(currency).getTerminatedBuffer(), status);
    return TextOf(icu::number::NumberFormatter::withLocale(LocaleOf(name)).unit(unit).formatDouble(amount, status));
}

std::string Culture::FormatDate(int64_t time, const std::string& pattern, Zone zone) const
{
    UErrorCode status = U_ZERO_ERROR;
    icu::SimpleDateFormat format(icu::UnicodeString::fromUTF8(pattern), LocaleOf(name), status);
    if (U_FAILURE(status))
        return {};
    // Otherwise the format keeps ICU's default time zone.
    if (zone == Zone::UTC)
        format.setTimeZone(*icu::TimeZone::getGMT());
    return FormatWith(format, time);
}

// Languages differ in the order of month and day, and some put a word or a point between them.
std::string Culture::FormatMonthAndDay(int64_t time, Zone zone) const
{
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::DateTimePatternGenerator> patterns(
        icu::DateTimePatternGenerator::createInstance(LocaleOf(name), status));
    // The skeleton MMMMd asks for the full month and the day, and ICU answers with the language's
    // own pattern: MMMM d in American English, d. MMMM in German. The result is empty if there is
    // no generator.
    return patterns ? FormatDate(time, ToUtf8(patterns->getBestPattern(u"MMMMd", status)), zone) : std::string();
}

std::string Culture::FormatFullDateAndTime(int64_t time) const
{
    const std::unique_ptr<icu::DateFormat> format(
        icu::DateFormat::createDateTimeInstance(icu::DateFormat::FULL, icu::DateFormat::SHORT, LocaleOf(name)));
    // ICU returns null if it can't make the format, which yields an empty text. The time is shown
    // in the default zone.
    return format ? FormatWith(*format, time) : std::string();
}

} // namespace Tzor::Trevane
