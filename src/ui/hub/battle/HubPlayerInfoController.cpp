/*
 * Keeps the player's own name and guild up to date, and opens the player's profile on request. The
 * view is filled once at the start and again after each event that it listens to.
 */
#include "ui/hub/battle/HubPlayerInfoController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/HubWindows.h"

namespace Krel::UI {

static const Engine::ComponentClasses<HubPlayerInfoController> hubPlayerInfoClass;

void HubPlayerInfoController::OnStart()
{
    using Events = Tzor::Trevane::GameEventsConstants;
    // These events have no handler of their own. Each one makes the view read the local player's
    // data anew, so another event only has to be added to this list.
    for (const char* event : {Events::ON_CURRENT_GUILD_UPDATED, Events::ON_GUILD_PLAYER_GUILD_CHANGE,
                              Events::ON_SEASON_RESET, Tzor::Trevane::TutorialTriggers::FTE_PVP_USERNAME_CONFIRMED})
        Tzor::Trevane::GameEventsManager::Instance().RegisterListener(event,
                                                                      {this, &HubPlayerInfoController::UpdateView});
    // The events only tell of later changes, so the first content has to be set here.
    UpdateView();
}

void HubPlayerInfoController::UpdateView()
{
    if (userInfoView)
        userInfoView.Get()->SetInfoForLocalUser();
}

void HubPlayerInfoController::OpenUserProfilePopup()
{
    OpenPlayerProfile(LocalPlayer::User().nickname.value_or(""));
}

} // namespace Krel::UI
