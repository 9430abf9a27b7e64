#pragma once
// Chooses the font for each character: a label's own, then its fallback, then those that are installed on the device,
// colour emoji among them. The device is asked only when the first two lack a character. Main thread only.

#include <string_view>

namespace Engine {

class Font;

struct FontChoice
{
    const Font* font = nullptr; // the label's own; may be null, like the fallback
    const Font* fallback = nullptr;

    // The font for a whole text of one size: the fallback if it has a letter that the label's own font lacks, so that
    // no word mixes the two. If both fonts are null, the device's plain font, or null if the device has none.
    const Font* MainFor(std::u16string_view text) const;

    // The font for one character with its accents or modifiers. If no font has the character, `main`.
    const Font& For(std::u16string_view character, const Font& main) const;
};

} // namespace Engine
