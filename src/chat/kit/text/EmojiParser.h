#pragma once
// Emoji and their names. A name is made of code points in hexadecimal, "1f44d-1f3fd", and stands in brackets in a text.
// Unicode's own data says what an emoji is; those of versions up to 9 have a name. Main thread only.

#include <string>
#include <string_view>

namespace Quib::UI {

struct EmojiParser
{
    // Each emoji becomes its bracketed name, for a client that draws them from an atlas.
    static std::string ParseEmoji(std::string_view text);

    static std::string ResolveNames(std::string_view text); // each bracketed name becomes its emoji
};

} // namespace Quib::UI
