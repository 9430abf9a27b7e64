/*
 * Writes spans and ages as localised text. A span is cut to whole seconds, split by Units into
 * days, hours, minutes and seconds, and a range of these is put together by Join. An age is looked
 * up in the table AGES, whose row gives both the text and the unit to count in.
 */
#include "foundation/text/TimeText.h"

#include "engine/time/Clock.h"
#include "foundation/Constants.h"
#include "foundation/text/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <string_view>

namespace Tzor::Trevane {

using namespace Krel::Constants::TimeConstants;

namespace {

constexpr int UNIT_COUNT = 4;
// Months and years are approximate: 30 days and 360 days.
constexpr int64_t MONTH = 30 * SECONDS_IN_DAY;
constexpr int64_t YEAR = 12 * MONTH;

// Days, hours, minutes, seconds.
std::array<int64_t, UNIT_COUNT> Units(int64_t seconds)
{
    // Days have no upper bound, while the others wrap: 93784 seconds give 1, 2, 3 and 4.
    return {seconds / SECONDS_IN_DAY, seconds / SECONDS_IN_HOUR % 24, seconds / 60 % 60, seconds % 60};
}

int64_t WholeSeconds(double seconds)
{
    // Converting NaN or a number beyond the range of int64_t would be undefined behaviour. The
    // conversion drops fractions towards zero.
    constexpr double LIMIT = 1e15;
    return static_cast<int64_t>(std::isnan(seconds) ? 0 : std::clamp(seconds, -LIMIT, LIMIT));
}

std::string Join(const std::array<int64_t, UNIT_COUNT>& units, int first, int end)
{
    std::string text;
    // The index is also part of the text's id, so the order of Units must match the ids. In a
    // negative span, each unit that isn't zero carries its own minus.
    for (int i = first; i < end; ++i)
        text += fmt::format("{}{}{:02}{}", i > first ? ":" : "", units[i] < 0 ? "-" : "", std::abs(units[i]),
                            Localize(fmt::format("ID_TIME_FORMAT_{}", i)));
    return text;
}

struct Age
{
    int64_t below; // the text is for ages below this many seconds
    std::string_view text;
    int64_t unit; // length in seconds of the unit that the text counts
};

// Rows must stay in ascending order, as the first match wins. An age of 150 seconds passes the row
// for 120 and becomes "ID_MINUTES_AGO" with 2.
constexpr Age AGES[] = {
    {1, "ID_NOW", 1},
    {2, "ID_SECOND_AGO", 1},
    {60, "ID_SECONDS_AGO", 1},
    {120, "ID_MINUTE_AGO", 60},
    {SECONDS_IN_HOUR, "ID_MINUTES_AGO", 60},
    {2 * SECONDS_IN_HOUR, "ID_HOUR_AGO", SECONDS_IN_HOUR},
    {SECONDS_IN_DAY, "ID_HOURS_AGO", SECONDS_IN_HOUR},
    {2 * SECONDS_IN_DAY, "ID_DAY_AGO", SECONDS_IN_DAY},
    {MONTH, "ID_DAYS_AGO", SECONDS_IN_DAY},
    {2 * MONTH, "ID_MONTH_AGO", MONTH},
    {YEAR, "ID_MONTHS_AGO", MONTH},
    {2 * YEAR, "ID_YEAR_AGO", YEAR},
    {std::numeric_limits<int64_t>::max(), "ID_YEARS_AGO", YEAR},
};

} // namespace

std::string TimeSpanExtension::GetFormattedTime(double spanSeconds, bool showDays)
{
    const auto units = Units(WholeSeconds(spanSeconds));
    return Join(units, showDays || units[0] >= 1 ? 0 : 1, UNIT_COUNT);
}

std::string TimeSpanExtension::GetFormattedTime(double spanSeconds, int maxUnits)
{
    if (maxUnits < 1)
        return GetFormattedTime(spanSeconds, false);

    const auto units = Units(WholeSeconds(spanSeconds));
    int first = 0;
    // Stops at the seconds at the latest, so a span of zero still shows one unit.
    while (first < UNIT_COUNT - 1 && units[first] <= 0)
        ++first;
    // For 65 seconds and maxUnits 3, first is 2 and only two units are left, so end is 4.
    return Join(units, first, first + std::min(maxUnits, UNIT_COUNT - first));
}

std::string GetTimeStampInDeltaTextFormat(int64_t timestampMs)
{
    return GetTimeStampInDeltaTextFormat(timestampMs, Engine::Clock::Instance().UtcTime());
}

std::string GetTimeStampInDeltaTextFormat(int64_t timestampMs, double now)
{
    const int64_t age = WholeSeconds(now - static_cast<double>(timestampMs) / 1000);
    // A row is always found, since WholeSeconds stays far below the last limit. A timestamp in the
    // future gives a negative age and so "ID_NOW".
    const Age& row = *std::find_if(std::begin(AGES), std::end(AGES), [&](const Age& row) { return age < row.below; });
    return Localize(row.text, {std::to_string(age / row.unit)});
}

} // namespace Tzor::Trevane
