#pragma once
// The tags of rich text. Any other tag is shown as it was written.
//
//     <color=#FFD968>, <color=#FFD96880>, <color=green>   until </color>
//     <size=8>, <size=150%>                               until </size>
//     <mspace=0.6em>                                      equally wide characters until </mspace>
//     <link="https://example.org">                        until </link>
//     <sprite="currency" index=0>                         a picture in the line (see TextSprites)
//     <br>
//
// Any thread.

#include "engine/Math.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Changes a text so that a rich label shows its tags as they were typed. For text that a player wrote, before it is put
// into a rich text. Applying it twice does no harm.
std::string EscapeMarkup(std::string_view text);

// Returns a rich text without its tags and sprites.
std::string StripMarkup(std::string_view text);

struct TextSpan
{
    int begin = 0; // index into StyledText::characters; the span ends where the next one begins
    std::optional<Color> color;
    float size = 0;      // canvas units
    float monospace = 0; // the width of every character in canvas units; 0: their own widths
    int link = -1;       // index into StyledText::links

    // If spriteSheet is set, the span is a single character, in whose place this sprite is drawn.
    std::string spriteSheet;
    int spriteIndex = 0;
};

struct StyledText
{
    std::u16string characters;
    std::vector<TextSpan> spans; // never empty
    std::vector<std::string> links;

    // Both take UTF-8, and replace invalid bytes by the replacement character. `size` is for letters outside of size
    // tags.
    static StyledText Rich(std::string_view text, float size);
    static StyledText Plain(std::string_view text, float size);
};

} // namespace Engine
