/*
 * Asks whether the chat is enabled before it asks whether the service is open, and shows an alert
 * if either fails. Otherwise the window opens and Init receives the choice of room.
 */
#include "chat/window/OpenChatWindow.h"

#include "chat/QuibManager.h"
#include "chat/window/QuibChatViewController.h"
#include "foundation/text/Text.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/popups/Alert.h"

namespace Krel::UI {

void OpenChatWindow(bool atGuildRoom)
{
    using Tzor::Trevane::Localize;
    if (!QuibManager::IsChatEnabled() || !QuibManager::Service().IsOpen())
        Alert::Show({.title = Localize("ID_CHAT_DISABLE_TITLE"),
                     .message = Localize("ID_CHAT_DISABLE_MESSAGE"),
                     .uiLayer = UILayer::POPUP});
    else if (auto* window = OpenPopup<QuibChatViewController>())
        window->Init(atGuildRoom);
}

} // namespace Krel::UI
