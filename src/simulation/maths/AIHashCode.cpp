/*
 * Decodes the text from UTF-8 one character at a time and feeds its UTF-16 units straight into the
 * hash, with no converted copy of the text.
 */
#include "simulation/maths/AIHashCode.h"

#include <cstddef>
#include <cstdint>

namespace Tzor::Simulation {

int AIHashCode(std::string_view utf8)
{
    // Unsigned, because overflow then wraps; in a signed int it would be undefined.
    uint32_t hash = 7;
    const auto add = [&](uint32_t unit) { hash = hash * 31 + unit; };
    for (size_t i = 0; i < utf8.size();) {
        const auto first = static_cast<unsigned char>(utf8[i]);
        const size_t length = first < 0xC0 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
        // Drops the length bits of the first byte: 0xE2 has length 3, so the mask is 0x0F and 2
        // remains.
        uint32_t code = length == 1 ? first : first & (0xFFu >> (length + 1));
        for (size_t k = 1; k < length && i + k < utf8.size(); ++k)
            code = code << 6 | (static_cast<unsigned char>(utf8[i + k]) & 0x3F);
        i += length;
        if (code < 0x10000)
            add(code);
        else {
            // Above 0xFFFF, a character counts as two units: 0x1F600 adds 0xD83D, then 0xDE00.
            add(0xD800 + ((code - 0x10000) >> 10));
            add(0xDC00 + (code & 0x3FF));
        }
    }
    return static_cast<int>(hash);
}

} // namespace Tzor::Simulation
