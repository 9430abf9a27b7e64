#pragma once
// The parts of a text between separators, empty ones included. They point into the text.

#include <string_view>
#include <vector>

namespace Tzor::Simulation {

inline std::vector<std::string_view> SplitText(std::string_view text, std::string_view separator)
{
    std::vector<std::string_view> parts;
    while (true) {
        const size_t end = text.find(separator);
        parts.push_back(text.substr(0, end));
        if (end == std::string_view::npos)
            return parts;
        text.remove_prefix(end + separator.size());
    }
}

} // namespace Tzor::Simulation
