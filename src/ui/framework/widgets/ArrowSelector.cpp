/*
 * Steps through a list or a range of numbers and keeps value and label apart while a slide clip
 * plays. An arrow click starts the clip, then the derived class updates its value and passes the
 * text to SetOption. That stores the text, and UpdateLabel shows it at once or when the clip asks
 * for it. Setting a value from code skips the wait.
 */
#include "ui/framework/widgets/ArrowSelector.h"

#include "engine/scene/ComponentClass.h"

namespace Krel::UI {

static const Engine::ComponentClasses<ArrowListSelectorController, ArrowNumberSelectorController> arrowSelectorClasses;

void ArrowSelectorController::Slide(std::string_view clip)
{
    // Replay starts the clip over if it is still playing, so that a second tap also leads to the event "ChangeValue".
    if (animateOut && animator && animator.Get()->Replay(clip))
        animator.Get()->Queue(CLIP_IDLE);
}

void ArrowSelectorController::SetOption(std::string text, bool atOnce)
{
    currentOption = std::move(text);
    if (atOnce || !animateOut || !animator)
        UpdateLabel();
}

void ArrowSelectorController::UpdateLabel()
{
    // Until an option has been set, the label keeps the text of its template.
    if (optionText && currentOption)
        optionText.Get()->SetText(*currentOption);
}

void ArrowListSelectorController::Init(std::vector<std::string> texts, std::string_view selected)
{
    const auto found = selected.empty() ? texts.end() : std::ranges::find(texts, selected);
    // The index must be taken before the list is moved away. Among equal texts the first is
    // selected.
    const int index = found == texts.end() ? 0 : static_cast<int>(found - texts.begin());
    options = std::move(texts);
    Select(index, true);
}

void ArrowListSelectorController::IncreaseSelection()
{
    if (options.empty())
        return;
    ArrowSelectorController::IncreaseSelection();
    Select(currentIndex + 1, false);
}

void ArrowListSelectorController::DecreaseSelection()
{
    if (options.empty())
        return;
    ArrowSelectorController::DecreaseSelection();
    Select(currentIndex - 1, false);
}

void ArrowListSelectorController::Select(int index, bool atOnce)
{
    const int count = static_cast<int>(options.size());
    // Adding count keeps the left side of % from being negative: of 3 options, -1 gives 2 and 3
    // gives 0.
    currentIndex = count > 0 ? (index + count) % count : 0;
    SetOption(count > 0 ? options[currentIndex] : "", atOnce);
}

void ArrowNumberSelectorController::OnStart()
{
    // Keeps a value that Init or SetSelection has set before the start. With the default minimum
    // of 0, the -1 is raised to 0.
    if (!initialized)
        Init(minAmount, maxAmount, -1);
}

void ArrowNumberSelectorController::Init(int min, int max, int start, std::function<void()> onStep)
{
    minAmount = min;
    maxAmount = max;
    // Replaces the former callback, even by an empty one. Init itself doesn't call it.
    onChange = std::move(onStep);
    SetSelection(start < min ? min : std::min(start, max));
}

void ArrowNumberSelectorController::SetSelection(int amount)
{
    initialized = true;
    currentAmount = amount;
    SetOption(std::to_string(amount), true);
}

void ArrowNumberSelectorController::IncreaseSelection()
{
    ArrowSelectorController::IncreaseSelection();
    // From 0 to 100 in steps of 25, 75 leads to 100, but 80 leads to 0, since a step would pass
    // the end.
    StepTo(currentAmount > maxAmount - incrementAmount ? minAmount : currentAmount + incrementAmount);
}

void ArrowNumberSelectorController::DecreaseSelection()
{
    ArrowSelectorController::DecreaseSelection();
    // In the same range, 25 leads to 0 and 10 leads to 100.
    StepTo(currentAmount < minAmount + incrementAmount ? maxAmount : currentAmount - incrementAmount);
}

void ArrowNumberSelectorController::StepTo(int amount)
{
    currentAmount = amount;
    SetOption(std::to_string(amount), false);
    // The new amount is already set when the callback reads it. The copy lets the callback call
    // Init, which replaces onChange.
    if (const auto callback = onChange)
        callback();
}

} // namespace Krel::UI
