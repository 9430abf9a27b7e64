#pragma once
// Sets or counts up the text of a label. The template may lack the label: then nothing is shown. A label runs one
// count-up at a time; it stops where it is when the label's object is deactivated, and doesn't call back then.

#include "canvas/text/Label.h"

namespace UI {

struct RichTextExtension
{
    using Label = Engine::Handle<Engine::Label>;

    static void Text(const Label& label, std::string text);
    static void PlainText(const Label& label, std::string_view text); // for what a player wrote

    // Counts, with a ticking sound, from the "100" or "3/10" that the label shows to a text of the same form. Any other
    // text is shown at once. With `delay` it waits a second first.
    static void Animate(const Label& label, std::string target, float seconds, bool delay = false);

    // Counts from one number to the other, without a sound. The callback may be empty; without a label it is called at
    // once.
    static void Animate(const Label& label, int start, int target, std::function<void()> callback, float seconds,
                        float startDelay = 0);

    // Both leave the label with the text that it shows now.
    static void StopAnimation(const Label& label);
    static void SkipAnimation(const Label& label) { StopAnimation(label); }
};

} // namespace UI
