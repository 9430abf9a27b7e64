#pragma once
// Values that the game data, or a store, writes as a text.

#include <optional>
#include <string_view>

namespace Tzor::Client::Gamedata {

// Reads a number with a point as its decimal sign, or "true" or "false" in any letter case; blanks around it don't
// matter. Nothing for any other text, and for a number that doesn't fit the type.
template <class T> std::optional<T> ParseValue(std::string_view text);
template <> std::optional<bool> ParseValue(std::string_view text);
extern template std::optional<int> ParseValue(std::string_view text);
extern template std::optional<float> ParseValue(std::string_view text);
extern template std::optional<double> ParseValue(std::string_view text);

} // namespace Tzor::Client::Gamedata
