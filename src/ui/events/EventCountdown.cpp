/*
 * Derives an event's state from the server's clock on each refresh instead of storing it, so a
 * refresh after any pause shows the right phase. Show and OnEnable start a refresh, and so does
 * the end of each countdown.
 */
#include "ui/events/EventCountdown.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/common/LocalPlayer.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<EventCountdown> eventCountdownClasses;

EventState GetEventState(double startTime, double endTime)
{
    const double now = LocalPlayer::ServerTime();
    // The start belongs to the event and the end doesn't: from 100 to 200, the time 100 is ACTIVE
    // and 200 is COMPLETE.
    return now < startTime ? EventState::PREVIEW : now < endTime ? EventState::ACTIVE : EventState::COMPLETE;
}

void EventCountdown::Show(double newStartTime, double newEndTime, OnState newOnState)
{
    hasEvent = true;
    startTime = newStartTime;
    endTime = newEndTime;
    onState = std::move(newOnState);
    Refresh();
}

void EventCountdown::OnEnable()
{
    Refresh();
}

void EventCountdown::Refresh()
{
    // OnEnable can come before the first Show, when there are no times to compare.
    if (!hasEvent)
        return;
    const EventState state = GetEventState(startTime, endTime);
    if (const OnState tell = onState) // a copy, since the listener may call Show
        tell(state);
    if (state == EventState::COMPLETE) {
        StopRoutines();
        timeLabel.Get()->SetText(Localize(overText));
    } else {
        const bool isComing = state == EventState::PREVIEW;
        Init(
            isComing ? startTime : endTime, [this] { Refresh(); }, Localize(isComing ? startsFormat : endsFormat));
    }
}

} // namespace Krel::UI
