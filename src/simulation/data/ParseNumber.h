#pragma once
// Numbers in the texts of game data and in action ids.

#include <charconv>
#include <optional>
#include <string_view>

namespace Tzor::Simulation {

// A number that fits the type, with an optional sign and blanks around it; nothing if the text is anything else.
template <class Number> std::optional<Number> ParseNumber(std::string_view text)
{
    constexpr std::string_view BLANKS = " \t\n\v\f\r";
    const size_t first = text.find_first_not_of(BLANKS);
    if (first == std::string_view::npos)
        return {};
    text = text.substr(first, text.find_last_not_of(BLANKS) + 1 - first);
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    Number value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc{} || end != text.data() + text.size())
        return {};
    return value;
}

} // namespace Tzor::Simulation
