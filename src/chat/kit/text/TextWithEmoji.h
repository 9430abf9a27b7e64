#pragma once
// A label for what players write. Like any label it draws emoji from the font; beyond that it shows an emoji's name,
// "[1f600]", as the emoji, and keeps a hostile text from filling the screen.

#include "canvas/text/Label.h"

namespace Quib::UI {

class TextWithEmoji : public Engine::Label
{
public:
    // Shown texts are cut to these lengths, in UTF-16 units. The game's own text fields don't accept longer ones.
    static constexpr int LONGEST_MESSAGE = 400;
    static constexpr int LONGEST_NAME = 32;

    bool showRawText = false; // shows the names of emoji as text

    void SetPlayerText(std::string_view written, int limit = LONGEST_MESSAGE);

    // Makes a player's text safe to show: one paragraph of valid UTF-8, cut off with an ellipsis at the limit, without
    // stacks of accents and without marks that change the direction of writing. Within a rich text it still needs
    // EscapeMarkup.
    static std::string Tame(std::string_view written, int limit = LONGEST_MESSAGE);

    template <class F> static void Fields(F& f)
    {
        Label::Fields(f);
        f("showRawText", &TextWithEmoji::showRawText);
    }
};

} // namespace Quib::UI
