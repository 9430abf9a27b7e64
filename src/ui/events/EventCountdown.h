#pragma once
// Tells whether a tournament or a live event is coming, running or over by the server's clock, and counts down to its
// start or end. Templates use the piece `event_countdown`, and can replace its texts there.

#include "ui/framework/widgets/TimerWidgetController.h"

namespace Krel::UI {

enum class EventState
{
    ACTIVE,
    PREVIEW, // the event is still to come
    COMPLETE,
};

EventState GetEventState(double startTime, double endTime); // seconds since 1970

// Counts down to the start, then to the end, then says that the event is over. It catches up with the clock whenever it
// is enabled.
class EventCountdown : public ::UI::TimerWidgetController
{
public:
    using OnState = std::function<void(EventState)>;

    // The callback gets the current state before Show returns, and again at each change and each time that the object
    // is enabled. The callback is kept until the next call of Show.
    void Show(double newStartTime, double newEndTime, OnState newOnState = {});
    void Refresh();

    template <class F> static void Fields(F& f)
    {
        TimerWidgetController::Fields(f);
        f("startsFormat", &EventCountdown::startsFormat);
        f("endsFormat", &EventCountdown::endsFormat);
        f("overText", &EventCountdown::overText);
    }

private:
    void OnEnable() override;

    std::string startsFormat = "ID_TOURNAMENT_TIMER_STARTS_IN_FORMAT";
    std::string endsFormat = "ID_TOURNAMENT_TIMER_ENDS_IN_FORMAT";
    std::string overText = "ID_14_LIVE_EVENT_OVER";

    bool hasEvent = false;
    double startTime = 0;
    double endTime = 0;
    OnState onState;
};

} // namespace Krel::UI
