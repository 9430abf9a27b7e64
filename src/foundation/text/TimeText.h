#pragma once
// Spans and moments of time as the player reads them, in their language. Main thread only.

#include <cstdint>
#include <string>

namespace Tzor::Trevane {

struct TimeSpanExtension
{
    // Hours, minutes and seconds, with the days before them if there are any or if showDays asks for them.
    static std::string GetFormattedTime(double spanSeconds, bool showDays);

    // At most maxUnits units from the largest that isn't zero, "01d:02h". If maxUnits is below 1, the result is that of
    // GetFormattedTime(spanSeconds, false).
    static std::string GetFormattedTime(double spanSeconds, int maxUnits);
};

// "5 minutes ago". The timestamp is in milliseconds since 1970; `now` is in seconds, by default the device's time.
std::string GetTimeStampInDeltaTextFormat(int64_t timestampMs);
std::string GetTimeStampInDeltaTextFormat(int64_t timestampMs, double now);

} // namespace Tzor::Trevane
