/*
 * Reads the texts of table cells as numbers or booleans. Blanks around a text are cut off first,
 * and then all that remains must form one value, so a text is either read completely or gives
 * none. GetValue sends the amounts of key-value pairs through the same parser.
 */
#include "data/gamedata/Tables.h"

#include <charconv>
#include <cmath>

namespace Tzor::Client::Gamedata {

namespace {

std::string_view Trim(std::string_view text)
{
    constexpr std::string_view blanks = " \t\r\n\f\v";
    // In a text of nothing but blanks both searches give npos. The whole text is removed here, and
    // below npos + 1 wraps to 0, so the result is empty.
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

} // namespace

template <class T> std::optional<T> ParseValue(std::string_view text)
{
    text = Trim(text);
    // from_chars takes a minus but no plus. "+5" becomes "5", while "+-5" keeps its plus and so
    // fails.
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);

    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The second condition refuses "12abc", where parsing stops after "12".
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    if constexpr (std::is_floating_point_v<T>)
        if (!std::isfinite(value)) // "nan" and "inf" would pass for numbers
            return std::nullopt;
    return value;
}

template <> std::optional<bool> ParseValue(std::string_view text)
{
    std::string lower(Trim(text));
    for (char& c : lower)
        c = c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
    return lower == "true" ? std::optional(true) : lower == "false" ? std::optional(false) : std::nullopt;
}

template std::optional<int> ParseValue(std::string_view text);
template std::optional<float> ParseValue(std::string_view text);
template std::optional<double> ParseValue(std::string_view text);

int GetValue(const GamedataKeyValueStringInteger& pair)
{
    return ParseValue<int>(pair.value).value_or(0);
}

float GetValue(const GamedataKeyValueStringFloat& pair)
{
    return ParseValue<float>(pair.value).value_or(0);
}

} // namespace Tzor::Client::Gamedata
