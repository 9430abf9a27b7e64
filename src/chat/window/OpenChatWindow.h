#pragma once
// The way into the chat's window, from the hub and from the guild's page.

namespace Krel::UI {

// Opens the window. If the chat is switched off or not connected, it tells the player so instead.
void OpenChatWindow(bool atGuildRoom = false);

} // namespace Krel::UI
