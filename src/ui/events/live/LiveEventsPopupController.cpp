/*
 * Fetches the current events, lists them, and swaps the list for the view of a chosen event. The
 * popup gives the list a callback, which goes on to the cells; a tap on a started event comes back
 * through it to OnEventSelected. In a cell, the countdown reports the event's state, which decides
 * the button's look and what a tap does.
 */
#include "ui/events/live/LiveEventsPopupController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/events/EventHelpers.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<LiveEventsListCell, LiveEventsListController, LiveEventsPopupController>
    liveEventsPopupClasses;

void LiveEventsListCell::Init(const LiveOpsEvent& event, OnEvent onSelected)
{
    liveEvent = event;
    onEventSelected = std::move(onSelected);

    const LiveOpsEventData data = LiveOpsEventsManager::GetEventData(event);
    nameText.Get()->SetText(Localize(data.nameLocId));
    // Ranks start at 1, so 0 or less means no rank and shows "--".
    rankText.Get()->SetText(event.userRank < 1 ? "--" : std::to_string(event.userRank));
    icon.Get()->SetSprite(FindEventIcon(data));
    ShowRewardDrops(rewardWidgets, data.topRewardList);
    timer.Get()->Show(event.startTime, event.endTime, [this](EventState state) { SetState(state); });
}

void LiveEventsListCell::SetState(EventState state)
{
    using Tzor::Trevane::UI::ButtonState;
    // Indexed by the value of EventState: 0 gives ACTIVE, 1 DISABLED, 2 SELECTED. A change to the
    // enum's order or size must be made here too.
    constexpr ButtonState LOOKS[] = {ButtonState::ACTIVE, ButtonState::DISABLED, ButtonState::SELECTED};
    currentState = state;
    button.Get()->SetState(LOOKS[static_cast<int>(state)]);
    button.Get()->interactable = true; // for a coming event, OnClick shows a message
}

void LiveEventsListCell::OnClick()
{
    if (currentState == EventState::PREVIEW)
        GlobalCalloutsController::ShowMessage(Localize("ID_14_EVENT_NOT_STARTED"));
    else
        onEventSelected(liveEvent);
}

void LiveEventsListController::Init(std::vector<LiveOpsEvent> events, LiveEventsListCell::OnEvent onEventSelected)
{
    // Must come before SetItems, which moves the events away.
    ShowListStatus(status, !events.empty(), ListStatus::State::EMPTY);
    currentEvents.Attach<LiveEventsListCell>(
        scrollView, "Krel/14.0_Events/EventCell",
        [onEventSelected](auto& cell, const LiveOpsEvent& event, int) { cell.Init(event, onEventSelected); });
    currentEvents.SetItems(std::move(events));
}

void LiveEventsPopupController::OnStart()
{
    WindowController::OnStart();
    FetchEvents();
}

void LiveEventsPopupController::FetchEvents()
{
    eventList.Get()->ShowStatus(ListStatus::State::WAITING);
    LiveOpsEventsManager::GetCurrentLiveOpsEvents(request.Expect(
        [this](const std::vector<LiveOpsEvent>& events) {
            eventList.Get()->Init(events, [this](const LiveOpsEvent& event) { OnEventSelected(event); });
        },
        [this](const auto&) { eventList.Get()->ShowStatus(ListStatus::State::FAILED); }));
}

void LiveEventsPopupController::OnEventSelected(const LiveOpsEvent& event)
{
    SafeSetActive(eventList, false);
    // The view must be active before its Init is called.
    SafeSetActive(eventView, true);
    eventView.Get()->Init(event, [this] { OnBackFromEventView(); });
}

// Needn't refresh the list: the countdown of each cell updates the cell when it is shown again.
void LiveEventsPopupController::OnBackFromEventView()
{
    SafeSetActive(eventView, false);
    SafeSetActive(eventList, true);
}

} // namespace Krel::UI
