/*
 * Cuts the texts into UTF-8 characters and keeps the first occurrence of each.
 */
#include "extras/data/FontCharacters.h"

#include <set>

namespace Tzor::Client::Gamedata {

std::string GetUniqueCharacters(const LocalizationWrapper& texts)
{
    std::string result;
    // The views point into the texts rather than into result, whose buffer may move as it grows.
    std::set<std::string_view> known;
    for (const auto& row : texts.items)
        for (std::string_view rest = row.text; !rest.empty();) {
            size_t size = 1;
            while (size < rest.size() && (rest[size] & 0xC0) == 0x80) // the further bytes of a character
                ++size;
            if (known.insert(rest.substr(0, size)).second)
                result += rest.substr(0, size);
            rest.remove_prefix(size);
        }
    return result;
}

} // namespace Tzor::Client::Gamedata
