#pragma once
// The back key clicks the button that was enabled last among those that have a BackButtonEventController. With none, it
// asks whether to quit the game. During the tutorial it does nothing.

#include "engine/scene/Singleton.h"

#include <vector>

namespace Tzor::Events {

// Sits beside the ButtonBaseController of a window's close or back button.
class BackButtonEventController : public Engine::Component
{
public:
    void OnBackButtonEvent(); // clicks the button, if it is enabled

    // With false, the back key still clicks the button while its screen is hidden.
    void SetUnregisterOnDisable(bool unregister);

    template <class F> static void Fields(F& f)
    {
        f("unregisterOnDisable", &BackButtonEventController::unregisterOnDisable);
    }

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

    bool unregisterOnDisable = true;
};

// The component on the UI root that answers the back key.
class BackButtonEventManager : public Engine::Singleton<BackButtonEventManager>
{
public:
    // Both do nothing while there is no manager.
    static void RegisterBackButton(BackButtonEventController& controller);
    static void UnregisterBackButton(BackButtonEventController& controller);

    void OnBackButtonPressed();
    static void OnConfirmQuit();

private:
    void OnEnable() override;
    void OnDisable() override;

    std::vector<Engine::Handle<BackButtonEventController>> backButtons; // the back key clicks the last one
};

} // namespace Tzor::Events
