/*
 * Turns match data into texts and compares it, so that developers can match it against other
 * listings.
 */
#include "extras/simulation/DebugTexts.h"

#include "foundation/storage/Digest.h"

#include <algorithm>

namespace Tzor::Simulation {

std::string GetMD5Hash(std::string_view text)
{
    std::string ascii;
    for (const char byte : text) {
        // A plain char may be signed, which would make bytes from 0x80 on negative and break the
        // comparisons.
        const auto code = static_cast<unsigned char>(byte);
        if (code < 0x80)
            ascii += byte;
        else if (code >= 0xC0) // a character's first byte; from 0xF0 on, the character is two UTF-16 units
            ascii += code >= 0xF0 ? "??" : "?";
    }
    std::string digits = Trevane::Md5(ascii);
    // The letters move up by 32 in ASCII; the decimal digits stay.
    std::ranges::transform(digits, digits.begin(), [](char c) { return c >= 'a' ? static_cast<char>(c - 32) : c; });
    return digits;
}

std::vector<std::string> LayoutToKeyList(const std::vector<IntVector2>& layout)
{
    std::vector<std::string> keys;
    for (const IntVector2& point : layout)
        keys.push_back(point.ToString());
    return keys;
}

bool Compare(const Instruction& a, const Instruction& b)
{
    return a.ToString() == b.ToString();
}

bool Compare(const std::vector<std::string>& a, const std::vector<std::string>& b)
{
    return a == b;
}

} // namespace Tzor::Simulation
