#pragma once
// Unicode's rules for encodings, characters and line breaks. Main thread only.

#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Broken UTF-8 becomes the replacement character.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);
std::u32string CodePoints(std::u16string_view text);

// The indices at which characters begin as a reader sees them: a letter with its accents is one, and so is a flag.
std::vector<int> CharacterStarts(std::u16string_view text);

// The indices at which a line may begin.
std::vector<int> LineBreaks(std::u16string_view text);

// The longest start of the text that has at most maxUnits UTF-16 units and ends with a whole character.
std::u16string_view WholeCharacters(std::u16string_view text, int maxUnits);

} // namespace Engine
