/*
 * Finds the open hub, and tells which pages are locked by mapping each to a feature id that is
 * checked against the game data and the player's statistics.
 */
#include "ui/common/hub/MainHub.h"

#include "data/gamedata/Progression.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/Setup.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

IMainHub* IMainHub::Find()
{
    return WindowsManager::Existing() ? WindowsManager::GetLayerComponent<IMainHub>(UILayer::SCREEN) : nullptr;
}

std::string_view GetFeatureIdForHubScreen(HubScreens screen)
{
    return screen == HubScreens::REWARDS    ? "PRISM_SHOP"
           : screen == HubScreens::CHAT     ? "GUILD"
           : screen == HubScreens::RANKINGS ? "EVENT"
                                            : "";
}

bool IsScreenLocked(HubScreens screen)
{
    // Until there is game data, no page counts as locked.
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    return gamedata && IsLocked(*gamedata, GetFeatureIdForHubScreen(screen), LocalPlayer::Stat(), Setup::FTEEnabled);
}

} // namespace Krel::UI
