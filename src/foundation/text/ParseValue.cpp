/*
 * Reads numbers through Simulation::ParseNumber, and booleans by comparing words. Text that can't
 * be read gives an empty optional.
 */
#include "foundation/text/ParseValue.h"

#include "simulation/data/ParseNumber.h"

#include <boost/algorithm/string/predicate.hpp>
#include <boost/algorithm/string/trim.hpp>

#include <cmath>

namespace Tzor::Client::Gamedata {

template <class T> std::optional<T> ParseValue(std::string_view text)
{
    const std::optional<T> value = Simulation::ParseNumber<T>(text);
    if constexpr (std::is_floating_point_v<T>)
        if (value && !std::isfinite(*value)) // "nan" and "inf" would pass for numbers
            return std::nullopt;
    return value;
}

template <> std::optional<bool> ParseValue(std::string_view text)
{
    // Blanks go from the ends only, so "tr ue" is still refused.
    const std::string word = boost::trim_copy(std::string(text));
    if (boost::iequals(word, "true"))
        return true;
    return boost::iequals(word, "false") ? std::optional(false) : std::nullopt;
}

// The template's body is visible only here, so another number type needs a line here and an extern
// one in the header.
template std::optional<int> ParseValue(std::string_view text);
template std::optional<float> ParseValue(std::string_view text);
template std::optional<double> ParseValue(std::string_view text);

} // namespace Tzor::Client::Gamedata
