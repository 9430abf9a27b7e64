#include "ui/framework/widgets/TimerWidgetController.h"

#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "foundation/Providers.h"
#include "foundation/ServiceLocator.h"
#include "foundation/text/Text.h"
#include "foundation/text/TimeText.h"

namespace UI {

static const Engine::ComponentClasses<TimerWidgetController> timerWidgetClasses;

static double SecondsUntil(double utcTime)
{
    const auto* server = Tzor::Trevane::Services::ServiceLocator::Get<Tzor::Trevane::Services::ITimeProvider>();
    return utcTime - (server ? server->GetUTCTime() : Engine::Clock::Instance().UtcTime());
}

void TimerWidgetController::Init(double expiryTime, std::function<void()> onExpire, std::string format)
{
    timeLeft = SecondsUntil(expiryTime);
    StopRoutines();
    if (Object().IsActive())
        StartRoutine(CountDown(expiryTime, std::move(onExpire), std::move(format)));
}

Engine::Routine TimerWidgetController::CountDown(double expiryTime, std::function<void()> onExpire, std::string format)
{
    while (timeLeft > 0) {
        if (Engine::Label* label = timeLabel.Get()) {
            const std::string time = Tzor::Trevane::TimeSpanExtension::GetFormattedTime(timeLeft, maxTimeUnits);
            label->SetText(format.empty() ? time : Tzor::Trevane::FormatText(format, {time}).value_or(time));
        }
        co_await Engine::Seconds(1);
        timeLeft = SecondsUntil(expiryTime);
    }
    if (onExpire)
        onExpire();
}

} // namespace UI
