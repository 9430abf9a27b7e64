/*
 * Turns message timestamps into the short labels that the chat shows, and loads templates with a
 * custom one taking precedence. Timestamps are clamped to a range that a calendar can hold before
 * they are converted or formatted. The choice of label compares local times, so that "today" and
 * "yesterday" change at the device's midnight and not at that of UTC.
 */
#include "chat/kit/MessageTimes.h"

#include "assets/AssetLibrary.h"
#include "chat/kit/LocalizationService.h"
#include "engine/time/Clock.h"
#include "foundation/text/Culture.h"
#include "foundation/text/Text.h"

#include <ctime>

namespace Quib::UI {

namespace {

// Servers can send numbers that no calendar can hold.
int64_t WithinCalendar(int64_t unixTimeStamp)
{
    // This is the start of the year 9999 in milliseconds. The year left before 10000 means that no
    // time zone offset can push a clamped time into a five-digit year.
    constexpr int64_t END_OF_YEAR_9998 = 253'370'764'800'000;
    return std::clamp<int64_t>(unixTimeStamp, 0, END_OF_YEAR_9998);
}

// The result begins with a capital, even in languages that write weekdays in lower case, since no word precedes it.
std::string FormatMessageTime(int64_t unixTimeStamp, const std::string& pattern)
{
    using namespace Tzor::Trevane;
    const std::string text = Culture::Current().FormatDate(WithinCalendar(unixTimeStamp) / 1000, pattern);
    const std::string_view initial = TruncateToUtf16(text, 1);
    // The initial can take more than one byte in UTF-8, so the rest begins after its size and not
    // after one byte.
    return ToUpper(initial) + text.substr(initial.size());
}

} // namespace

int64_t Utils::Now()
{
    return static_cast<int64_t>(Engine::Clock::Instance().UtcTime() * 1000);
}

Utils::LocalTime Utils::GetDateTimeToUnixTime(int64_t unixTimeStamp)
{
    const std::chrono::milliseconds utc(WithinCalendar(unixTimeStamp));
    const std::time_t seconds = utc.count() / 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    // The offset is the one in force at that moment, summer time included. At UTC+2 it is 7200
    // seconds, so 23:00 UTC becomes 01:00 of the next day.
    return LocalTime(utc + std::chrono::seconds(local.tm_gmtoff));
}

std::string Utils::GetTimeOfDay(int64_t unixTimeStamp)
{
    return FormatMessageTime(unixTimeStamp, Engine::Port<IServiceLocalization>::Get()["DateFormat_Time"]);
}

std::string Utils::GetFormattedTimeForUnixTimeStamp(int64_t unixTimeStamp, bool todaysTime, bool fullDate)
{
    using namespace std::chrono;
    constexpr const char* THIS_YEAR = "EEE, dd MMM";
    const LocalTime then = GetDateTimeToUnixTime(unixTimeStamp);
    const LocalTime now = GetDateTimeToUnixTime(Now());
    // Whole calendar days are compared, not spans of 24 hours: a message from 23:50 that is read
    // at 00:10 is only 20 minutes old, but already counts as yesterday's.
    const auto date = floor<days>(then), today = floor<days>(now);

    if (now - then >= weeks(1)) {
        const bool isThisYear = year_month_day(date).year() == year_month_day(today).year();
        return FormatMessageTime(unixTimeStamp, fullDate ? "d/MM/yyyy" : isThisYear ? THIS_YEAR : "dd MMM yyyy");
    }
    const auto daysBack = (today - date).count();
    if (daysBack == 0)
        return todaysTime ? GetTimeOfDay(unixTimeStamp) : Engine::Port<IServiceLocalization>::Get()["DateFormat_Today"];
    if (daysBack == 1)
        return Engine::Port<IServiceLocalization>::Get()["DateFormat_Yesterday"];
    // Seven days back is possible even within a week: from Monday 18:00 to the next Monday 09:00
    // it is 6 days and 15 hours. The weekday alone would then read like today's, so the date is
    // written.
    return FormatMessageTime(unixTimeStamp, daysBack <= 6 ? "cccc" : THIS_YEAR);
}

std::shared_ptr<Engine::Template> Utils::LoadPrefabs(const std::string& prefabName)
{
    const auto custom = Engine::Resources::Load<Engine::Template>("QuibCustomPrefabs/" + prefabName);
    return custom ? custom : Engine::Resources::Load<Engine::Template>("QuibPrefabs/" + prefabName);
}

} // namespace Quib::UI
