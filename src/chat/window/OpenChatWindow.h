#pragma once
// The way into the chat's window, from the hub and from the guild's page.

namespace Krel::UI {

// While the chat is switched off or not connected, the player is told so instead.
void OpenChatWindow(bool atGuildRoom = false);

} // namespace Krel::UI
