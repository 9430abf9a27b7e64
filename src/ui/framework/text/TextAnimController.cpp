/*
 * Runs a label's text from one number, or pair of numbers, to another in a routine. Both ways to
 * start a count first stop the running one, then either start Run with a Count that holds all it
 * needs, or show the target at once. Run writes through Show, whose result tells whether the text
 * changed; ticks and the timing of the callback depend on that.
 */
#include "ui/framework/text/TextAnimController.h"

#include "audio/AudioManager.h"
#include "canvas/text/Label.h"
#include "engine/scene/ComponentClass.h"
#include "simulation/data/ParseNumber.h"

namespace UI {

static const Engine::ComponentClasses<TextAnimController> textAnimClasses;

namespace {

// The whole numbers between the slashes of the text. Empty if any part is no whole number.
std::vector<int> CountedNumbers(std::string_view text)
{
    std::vector<int> numbers;
    // For "3/10" the parts are [0,1) and [2,4); then begin is 5 and the loop ends. The <= also
    // lets an empty part after a final slash reach the parser.
    for (size_t begin = 0; begin <= text.size();) {
        const size_t end = std::min(text.find('/', begin), text.size());
        const auto number = Tzor::Simulation::ParseNumber<int>(text.substr(begin, end - begin));
        if (!number)
            return {};
        numbers.push_back(*number);
        begin = end + 1;
    }
    return numbers;
}

} // namespace

std::string TextAnimController::Count::TextAt(const CountUp& clock) const
{
    std::string text;
    // Half-way from "3/10" to "8/10", 5.5 is cut to 5 and the text is "5/10".
    for (size_t i = 0; i < from.size(); ++i)
        text += (i ? "/" : "") + std::to_string(clock.Between(from[i], to[i]));
    return text;
}

void TextAnimController::Animate(std::string target, float seconds, bool delay)
{
    StopRoutines();
    const auto* label = Object().Get<Engine::Label>();
    if (!label || !Object().IsActive()) {
        Show(std::move(target));
        return;
    }

    // The values follow the order of Count's fields. The target is copied, as the code below still
    // needs it.
    Count count{CountedNumbers(label->Text()), CountedNumbers(target), target, seconds, delay ? 1.f : 0.f, true, {}};
    // Two unreadable texts both give size 0, so equal sizes alone are not enough.
    if (count.from.size() == count.to.size() && (count.to.size() == 1 || count.to.size() == 2)) {
        StartRoutine(Run(std::move(count)));
        return;
    }
    const bool arePairs = std::ranges::count(label->Text(), '/') == 1 && std::ranges::count(target, '/') == 1;
    // No error if the label shows a single number or both texts have one slash. "Ready" to "5" is
    // logged, "100" to "3/10" is not; both targets are still shown.
    if (count.from.size() != 1 && !arePairs)
        Engine::LogError("Unhandled text formats for TextAnimController: {} (Label), {}", Object().name, target);
    Show(std::move(target));
}

void TextAnimController::AnimateNumbers(int start, int target, std::function<void()> callback, float seconds,
                                        float startDelay)
{
    StopRoutines();
    if (start != target && Object().IsActive()) {
        StartRoutine(Run({{start}, {target}, std::to_string(target), seconds, startDelay, false, std::move(callback)}));
        return;
    }
    Show(std::to_string(target));
    if (callback)
        callback();
}

void TextAnimController::StopAnimation(std::string text)
{
    StopRoutines();
    if (!text.empty())
        Show(std::move(text));
}

// Takes the count by value, so that it lives in the routine after the caller has returned.
Engine::Routine TextAnimController::Run(Count count)
{
    if (count.delay > 0)
        co_await Engine::Seconds(count.delay);
    // Without the test of seconds, a count of zero length would still take one pass and wait a
    // frame.
    for (CountUp clock(count.seconds); count.seconds > 0 && clock.Advance();) {
        if (Show(count.TextAt(clock)) && count.ticks)
            AudioManager::PlayTick();
        co_await Engine::NextFrame();
    }
    // If the loop has already shown this text, it has also waited a frame since, so no second wait
    // is needed.
    if (Show(count.lastText) && count.callback) // the callback comes one frame after the last text
        co_await Engine::NextFrame();
    if (count.callback)
        count.callback();
}

bool TextAnimController::Show(std::string text)
{
    auto* label = Object().Get<Engine::Label>();
    if (!label || label->Text() == text)
        return false;
    label->SetText(std::move(text));
    return true;
}

} // namespace UI
