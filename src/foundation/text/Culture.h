#pragma once
// Dates and numbers as the player's language writes them. A small value; main thread only.
//
//     FormatNumber(2480)                                  // "2,480", or "2.480" in German
//     Culture::Current().FormatMonthAndDay(timestamp)     // "March 4", or "4. März"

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

    std::string FormatNumber(int64_t number) const;                            // with separators of thousands
    std::string FormatNumber(double number, int decimals) const;               // rounded, with separators of thousands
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

// How all screens write an amount: with the separators of thousands of the player's language.
std::string FormatNumber(int64_t number);
std::string FormatProgress(int64_t amount, int64_t goal); // "860/1,000"

// Reads a number as FormatNumber writes it. The separators may be missing, and a plus may come first. Nothing for any
// other text.
std::optional<int64_t> ReadNumber(std::string_view text);

} // namespace Tzor::Trevane
