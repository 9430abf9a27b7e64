#pragma once
// Times of messages, and the chat's built-in templates. Times are milliseconds since 1970. Main thread only.

#include "engine/scene/Template.h"

#include <chrono>

namespace Quib::UI {

struct Utils
{
    using LocalTime = std::chrono::local_time<std::chrono::milliseconds>;

    static int64_t Now();                                          // the present time by the device's clock
    static LocalTime GetDateTimeToUnixTime(int64_t unixTimeStamp); // in the device's time zone
    static std::string GetTimeOfDay(int64_t unixTimeStamp);        // such as "4:05 PM"

    // Today's messages get the time of day with todaysTime, else "Today". Older ones get "Yesterday", then the weekday,
    // and after a week the date, which fullDate writes in numbers.
    static std::string GetFormattedTimeForUnixTimeStamp(int64_t unixTimeStamp, bool todaysTime, bool fullDate);

    // Writes pairs of texts as "type: a, id: 7, ", in their order.
    template <class Pairs> static std::string GetDictionaryToString(const Pairs& data, std::string_view skipKey)
    {
        std::string text;
        for (const auto& [key, value] : data)
            if (key != skipKey)
                text.append(key).append(": ").append(value).append(", ");
        return text;
    }

    // Loads the resource of this name from "QuibCustomPrefabs/", or else from "QuibPrefabs/". Null if both lack it.
    static std::shared_ptr<Engine::Template> LoadPrefabs(const std::string& prefabName);
};

} // namespace Quib::UI
