#pragma once
// Components that stand beside a clip player of a screen.

#include "engine/scene/Component.h"

#include <functional>

namespace UI {

// Hands the events of clips on to code.
class UIAnimEventController : public Engine::Component
{
public:
    std::string eventString; // the game event that "TriggerEvent" raises; empty for none

    void RegisterCallback(std::function<void(const std::string& id)> callback) { onAnimEvent = std::move(callback); }

    void TriggerEvent();
    void TriggerEventWithId(std::string id); // to the callback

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

// Lets the clip player run only while its rectangle is on the screen, so that ornaments out of view cost nothing.
class UIAnimationController : public Engine::Component
{
public:
    void EnableAnimation(bool on);

private:
    void OnStart() override;
    void OnLateUpdate() override;

    bool wasVisible = false;
};
