#pragma once
// Plays the intros of the lines of stats that a screen has made.

#include "ui/cards/stats/StatWidgetController.h"
#include "ui/framework/controls/SkipAnimation.h"

namespace Krel::UI {

class StatsAnimationController : public Engine::Component, public ISkippable
{
public:
    using Callback = std::function<void()>;
    using Widgets = std::vector<Engine::Handle<StatWidgetBaseController>>;

    // Plays the lines one after the other, then calls back. Without `sequence`, plays them all at the same time and
    // calls back immediately. The callback may be empty.
    void AnimateStatList(Widgets widgets, bool sequence, Callback onComplete = {});

    bool IsPlaying() const override { return playing.IsRunning(); }
    void Skip() override; // goes on to the next line, and speeds up all that follow

private:
    Engine::Routine PlayInSequence(Widgets widgets, Callback onComplete);

    Widgets statList;
    Engine::RoutineHandle playing;
    bool skip = false;
};

} // namespace Krel::UI
