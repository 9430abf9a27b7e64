/*
 * Opens popups by the path of their template, and passes the player's profile its data if the
 * window could be opened.
 */
#include "ui/common/hub/HubWindows.h"

#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

Engine::SceneObject* OpenPopup(std::string_view path)
{
    return WindowsManager::Open(path, UILayer::POPUP);
}

void OpenPlayerProfile(std::string playerId, bool showGuildManagementControls, bool showClanButton)
{
    if (auto* popup = OpenPopup<IPlayerInfoPopup>())
        popup->Init(std::move(playerId), showGuildManagementControls, showClanButton);
}

} // namespace Krel::UI
