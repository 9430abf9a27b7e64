#pragma once
// Times of messages, and the chat's built-in templates. Times are milliseconds since 1970. Main thread only.

#include "engine/scene/Template.h"

#include <chrono>

namespace Quib::UI {

struct Utils
{
    using LocalTime = std::chrono::local_time<std::chrono::milliseconds>;

    static int64_t Now();                                          // by the device's clock
    static LocalTime GetDateTimeToUnixTime(int64_t unixTimeStamp); // as the device's clock and calendar show it
    static std::string GetTimeOfDay(int64_t unixTimeStamp);        // "4:05 PM"

    // "Today" or, with todaysTime, the time of day; "Yesterday"; the weekday; from a week on the date.
    static std::string GetFormattedTimeForUnixTimeStamp(int64_t unixTimeStamp, bool todaysTime, bool fullDate);

    // "type: a, id: 7, " of any list of pairs of texts, in its order.
    template <class Pairs> static std::string GetDictionaryToString(const Pairs& data, std::string_view skipKey)
    {
        std::string text;
        for (const auto& [key, value] : data)
            if (key != skipKey)
                text.append(key).append(": ").append(value).append(", ");
        return text;
    }

    // The resource of this name in "QuibCustomPrefabs/", or else in "QuibPrefabs/". Null if there is neither.
    static std::shared_ptr<Engine::Template> LoadPrefabs(const std::string& prefabName);
};

} // namespace Quib::UI
