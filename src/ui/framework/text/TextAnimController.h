#pragma once
// Runs the count-ups of the label on its object. RichTextExtension adds this component, and explains the count-ups.

#include "engine/scene/Component.h"
#include "ui/framework/widgets/CountUp.h"

#include <functional>
#include <vector>

namespace UI {

class TextAnimController : public Engine::Component
{
public:
    void Animate(std::string target, float seconds, bool delay);
    void AnimateNumbers(int start, int target, std::function<void()> callback, float seconds, float startDelay);
    void StopAnimation(std::string text); // and shows the given text, unless it is empty

private:
    struct Count
    {
        std::vector<int> from; // one number, or the two of "3/10"
        std::vector<int> to;
        std::string lastText;
        float seconds = 0;
        float delay = 0;
        bool ticks = false;
        std::function<void()> callback;

        std::string TextAt(const CountUp& clock) const;
    };

    Engine::Routine Run(Count count);
    bool Show(std::string text); // false if the label already shows it
};

} // namespace UI
