#pragma once
// Dates and numbers as the player's language writes them. A small value; main thread only.
//
//     Culture::Current().FormatNumber(4.25, 1)            // "4.3", or "4,3" in German
//     Culture::Current().FormatMonthAndDay(timestamp)     // "March 4", or "4. März"
//
// Amounts need none of this: they are plain integers in all languages.

#include <cstdint>
#include <optional>
#include <string>

namespace Tzor::Trevane {

class Culture
{
public:
    enum class Zone
    {
        LOCAL, // the device's time zone
        UTC,
    };

    // The culture with a name such as "de-DE". Nothing if no culture is called so.
    static std::optional<Culture> Find(const std::string& name);

    // The culture that the text "ID_TIME_CULTURE_INFO" of the player's language names; nothing if it names none.
    static std::optional<Culture> GetCultureInfo();
    static Culture Current(); // GetCultureInfo's, or else American English

    const std::string& Name() const { return name; }

    std::string FormatNumber(double number, int decimals) const; // rounded, without separators of thousands
    std::string FormatPrice(double amount, const std::string& currency) const; // for "USD": "$1.99"; German: "1,99 $"

    bool SortsBefore(std::string_view first, std::string_view second) const; // as in a dictionary

    // Times are UTC seconds. The pattern's letters are those of Unicode's date patterns.
    std::string FormatDate(int64_t time, const std::string& pattern, Zone zone = Zone::LOCAL) const;
    std::string FormatMonthAndDay(int64_t time, Zone zone = Zone::LOCAL) const; // "March 4", "4. März"
    std::string FormatFullDateAndTime(int64_t time) const;                      // weekday, date and time of day

private:
    explicit Culture(std::string name) : name(std::move(name)) {}

    std::string name;
};

} // namespace Tzor::Trevane
