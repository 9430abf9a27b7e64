#pragma once
// The player's own name and guild on the battle page. A tap on them opens the player's profile.

#include "ui/framework/widgets/InfoWidgets.h"

namespace Krel::UI {

class HubPlayerInfoController : public Engine::Component
{
public:
    void UpdateView();
    void OpenUserProfilePopup();

    template <class F> static void Fields(F& f)
    {
        f("userInfoView", &HubPlayerInfoController::userInfoView);
        f.Method("OpenUserProfilePopup", &HubPlayerInfoController::OpenUserProfilePopup);
    }

private:
    void OnStart() override;

    Engine::Handle<UserInfoController> userInfoView;
};

} // namespace Krel::UI
