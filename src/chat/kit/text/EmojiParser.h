#pragma once
// Emoji and their names. A name is made of code points in hexadecimal, "1f44d-1f3fd", and is written in brackets in a
// text. Only emoji up to Unicode 9 have names; newer ones stay as they are. Main thread only.

#include <string>
#include <string_view>

namespace Quib::UI {

struct EmojiParser
{
    // Replaces each emoji by its name in brackets, for clients that draw emoji from an atlas.
    static std::string ParseEmoji(std::string_view text);

    static std::string ResolveNames(std::string_view text); // replaces each name in brackets by its emoji
};

} // namespace Quib::UI
