#pragma once
// Counts down to a moment on the server's clock, once a second. It stops when its object is deactivated, and then needs
// another Init.

#include "canvas/text/Label.h"

namespace UI {

class TimerWidgetController : public Engine::Component
{
public:
    Engine::Handle<Engine::Label> timeLabel;
    int maxTimeUnits = 2;

    // The expiry is in seconds since 1970; if it has passed, the callback is called before Init returns, and the label
    // stays as it is. In the format, "{0}" stands for the time. On an inactive object, Init only sets TimeLeft.
    void Init(double expiryTime, std::function<void()> onExpire = {}, std::string format = {});

    double TimeLeft() const { return timeLeft; } // seconds, as last shown

    template <class F> static void Fields(F& f)
    {
        f("timeLabel", &TimerWidgetController::timeLabel);
        f("maxTimeUnits", &TimerWidgetController::maxTimeUnits);
    }

private:
    Engine::Routine CountDown(double expiryTime, std::function<void()> onExpire, std::string format);

    double timeLeft = 0;
};

} // namespace UI
