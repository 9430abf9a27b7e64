#pragma once
// Offers hard currency for allowing push messages. Needs no set-up after it is opened. When it closes, it sends the
// game event ALLOW_NOTIFICATIONS_POPUP_CLOSED.

#include "canvas/text/Label.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class AllowNotificationsPopupController : public WindowController
{
public:
    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("rewardText", &AllowNotificationsPopupController::rewardText);
        f.Method("OnClickEnable", &AllowNotificationsPopupController::OnClickEnable);
        f.Method("OnClose", &AllowNotificationsPopupController::OnClose);
    }

private:
    void OnStart() override;
    void OnWindowIntroComplete() override;
    void OnClickEnable();
    void OnRegistered();
    void OnClose();

    Engine::Handle<Engine::Label> rewardText; // never null: the template sets it
    int rewardAmount = 0;
    ServerRequest registering{this};
};

} // namespace Krel::UI
