/*
 * Registers itself with the ServiceLocator as IOpenChat in OnCreate and withdraws in OnDestroy.
 * Both ways in lead to Open, which gives false, without a window, while the chat is disabled or
 * its service isn't open.
 */
#include "chat/window/ChatWindowOpener.h"

#include "chat/QuibManager.h"
#include "chat/window/QuibChatViewController.h"
#include "foundation/ServiceLocator.h"
#include "ui/common/hub/HubWindows.h"

namespace Krel::UI {

void ChatWindowOpener::OnCreate()
{
    Tzor::Trevane::Services::ServiceLocator::Register<IOpenChat>(*this);
}

void ChatWindowOpener::OnDestroy()
{
    Tzor::Trevane::Services::ServiceLocator::Unregister<IOpenChat>(*this);
}

bool ChatWindowOpener::Open(bool atGuild)
{
    if (!QuibManager::IsChatEnabled() || !QuibManager::Service().IsOpen())
        return false;
    if (auto* window = OpenPopup<QuibChatViewController>())
        window->Init(atGuild);
    return true;
}

} // namespace Krel::UI
