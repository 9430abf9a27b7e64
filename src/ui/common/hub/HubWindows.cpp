#include "ui/common/hub/HubWindows.h"

#include "foundation/text/Text.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

bool HasTemplate(std::string_view path)
{
    return UIPrefabsManager::PrefabExists(fmt::format("ui_bundle/{}", path));
}

Engine::SceneObject* OpenPopup(std::string_view path)
{
    if (HasTemplate(path))
        return WindowsManager::Open(path, UILayer::POPUP);
    GlobalCalloutsController::ShowMessage(Tzor::Trevane::Localize("ID_HUB_NOT_AVAILABLE"));
    return nullptr;
}

void OpenPlayerProfile(std::string playerId, bool showGuildManagementControls, bool showClanButton)
{
    if (auto* popup = OpenPopup<IPlayerInfoPopup>())
        popup->Init(std::move(playerId), showGuildManagementControls, showClanButton);
}

} // namespace Krel::UI
