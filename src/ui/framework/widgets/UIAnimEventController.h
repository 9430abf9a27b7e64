#pragma once
// Lets an animation clip raise a game event, or call a function that code has registered.

#include "engine/scene/Component.h"

#include <functional>

namespace UI {

class UIAnimEventController : public Engine::Component
{
public:
    std::string eventString; // the game event that "TriggerEvent" raises; empty for none

    void RegisterCallback(std::function<void(const std::string& id)> callback) { onAnimEvent = std::move(callback); }

    void TriggerEvent();
    void TriggerEventWithId(std::string id); // passes the id to the callback

    template <class F> static void Fields(F& f)
    {
        f("eventString", &UIAnimEventController::eventString);
        f.Method("TriggerEvent", &UIAnimEventController::TriggerEvent);
        f.Method("TriggerEventWithId", &UIAnimEventController::TriggerEventWithId);
    }

private:
    std::function<void(const std::string&)> onAnimEvent;
};

} // namespace UI
