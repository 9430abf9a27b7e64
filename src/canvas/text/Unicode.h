#pragma once
// What texts need of Unicode's rules. Main thread only.

#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Broken UTF-8 becomes the replacement character.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);
std::u32string CodePoints(std::u16string_view text);

// The indices at which something begins that a reader takes for one character: a letter with its accents, a flag.
std::vector<int> CharacterStarts(std::u16string_view text);

// The indices at which a line may begin.
std::vector<int> LineBreaks(std::u16string_view text);

// The longest start of the text that has at most so many units and ends with a whole character.
std::u16string_view WholeCharacters(std::u16string_view text, int maxUnits);

} // namespace Engine
