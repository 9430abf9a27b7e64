/*
 * Declares the popup and the two pieces it is built from: the list and its cells. Events travel
 * down by Init, from the popup's reply to the list and on to the cells, and a choice travels back
 * up through the OnEvent callback. The popup alone talks to the server and decides whether the
 * list or the event view is visible.
 */
#pragma once
// The popup of live events. It shows either their list, which is fetched once, or the event that the player has chosen.
// The templates set all fields.

#include "ui/events/live/LiveEventViewController.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

// A row for one event. It keeps its own copy of the event, which it hands to the callback on a
// tap.
class LiveEventsListCell : public Tzor::Trevane::UI::ScrollViewCell
{
public:
    using OnEvent = std::function<void(const LiveOpsEvent&)>;

    void Init(const LiveOpsEvent& event, OnEvent onSelected);
    void OnClick();

    template <class F> static void Fields(F& f)
    {
        f("nameText", &LiveEventsListCell::nameText);
        f("rankText", &LiveEventsListCell::rankText);
        f("timer", &LiveEventsListCell::timer);
        f("eventIcon", &LiveEventsListCell::icon);
        f("button", &LiveEventsListCell::button);
        f("topRewards", &LiveEventsListCell::rewardWidgets);
        f.Method("OnClick", &LiveEventsListCell::OnClick);
    }

private:
    void SetState(EventState state);

    Engine::Handle<Engine::Label> nameText;
    Engine::Handle<Engine::Label> rankText;
    Engine::Handle<EventCountdown> timer;
    Engine::Handle<Engine::Image> icon;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> button;
    // Shows the event's top rewards, as many as there are widgets; the rest are left out.
    std::vector<Engine::Handle<LiveEventRewardsDropWidget>> rewardWidgets;

    LiveOpsEvent liveEvent;
    // Replaced as soon as the countdown reports a state. It decides whether OnClick opens the
    // event or shows a message.
    EventState currentState = EventState::COMPLETE;
    OnEvent onEventSelected;
};

class LiveEventsListController : public Engine::Component
{
public:
    void Init(std::vector<LiveOpsEvent> events, LiveEventsListCell::OnEvent onEventSelected);
    // Lets the popup show waiting or failure while there are no events to pass to Init.
    void ShowStatus(ListStatus::State state) { status.Get()->Show(state); }

    template <class F> static void Fields(F& f)
    {
        f("list", &LiveEventsListController::scrollView);
        f("status", &LiveEventsListController::status);
    }

private:
    Engine::Handle<Tzor::Trevane::UI::ListView> scrollView;
    Engine::Handle<ListStatus> status;
    Tzor::Trevane::UI::ListAdapter<LiveOpsEvent> currentEvents;
};

// Starts the fetch in OnStart. FetchEvents is also bound by name, so a template can start it
// again, for example after a failure.
class LiveEventsPopupController : public WindowController
{
public:
    void FetchEvents();

    template <class F> static void Fields(F& f)
    {
        // The base window's fields must be bound as well, since this Fields hides the base's.
        WindowController::Fields(f);
        f("eventList", &LiveEventsPopupController::eventList);
        f("eventView", &LiveEventsPopupController::eventView);
        f.Method("FetchEvents", &LiveEventsPopupController::FetchEvents);
    }

private:
    void OnStart() override;
    void OnEventSelected(const LiveOpsEvent& event);
    void OnBackFromEventView();

    Engine::Handle<LiveEventsListController> eventList;
    Engine::Handle<LiveEventViewController> eventView;
    ServerRequest request{this, ServerRequest::NO_VIEW};
};

} // namespace Krel::UI
