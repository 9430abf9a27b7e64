#pragma once
// A label for what players write. Like any label it draws emoji from the font; beyond that it shows an emoji's name,
// "[1f600]", as the emoji, and keeps a hostile text from taking the screen.

#include "canvas/text/Label.h"

namespace Quib::UI {

class TextWithEmoji : public Engine::Label
{
public:
    // In UTF-16 units; longer than anything that can be typed.
    static constexpr int LONGEST_MESSAGE = 400;
    static constexpr int LONGEST_NAME = 32;

    bool showRawText = false; // leaves the names of emoji as they are

    void SetPlayerText(std::string_view written, int limit = LONGEST_MESSAGE);

    // What may be shown of a player's text: one paragraph of valid UTF-8 that ends in "…" beyond the limit, without
    // towers of accents or marks that turn the writing around. Within a rich text it still needs EscapeMarkup.
    static std::string Tame(std::string_view written, int limit = LONGEST_MESSAGE);

    template <class F> static void Fields(F& f)
    {
        Label::Fields(f);
        f("showRawText", &TextWithEmoji::showRawText);
    }
};

} // namespace Quib::UI
