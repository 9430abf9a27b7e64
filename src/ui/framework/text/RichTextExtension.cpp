/*
 * Passes text and count-ups on to a label, and does without the label if the handle is empty.
 * Count-ups run in a TextAnimController on the label's own object, which is added at the first one
 * and used again later, so that a new count can stop the one before.
 */
#include "ui/framework/text/RichTextExtension.h"

#include "ui/framework/text/TextAnimController.h"

namespace UI {

void RichTextExtension::Text(const Label& label, std::string text)
{
    if (label)
        label.Get()->SetText(std::move(text));
}

void RichTextExtension::PlainText(const Label& label, std::string_view text)
{
    if (label)
        label.Get()->SetPlainText(text);
}

void RichTextExtension::Animate(const Label& label, std::string target, float seconds, bool delay)
{
    if (label)
        label.Get()->Object().GetOrAdd<TextAnimController>().Animate(std::move(target), seconds, delay);
}

void RichTextExtension::Animate(const Label& label, int start, int target, std::function<void()> callback,
                                float seconds, float startDelay)
{
    if (label)
        label.Get()->Object().GetOrAdd<TextAnimController>().AnimateNumbers(start, target, std::move(callback), seconds,
                                                                            startDelay);
    else if (callback)
        callback();
}

void RichTextExtension::StopAnimation(const Label& label)
{
    // Uses Get, not GetOrAdd: without the component no count is running. The empty text tells the
    // controller to keep what is shown.
    if (auto* controller = label ? label.Get()->Object().Get<TextAnimController>() : nullptr)
        controller->StopAnimation({});
}

} // namespace UI
