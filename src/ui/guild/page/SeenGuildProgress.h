#pragma once
// The guild's level and experience and the newest chat message, as the player last saw them. They are kept on this
// device for each player. Code that presents a gain must store it here immediately. Nothing is stored before the login.

#include <cstdint>
#include <optional>
#include <string>

namespace Krel::UI::SeenGuildProgress {

void StoreUserGuildInfo();       // stores the guild's current level and experience
void StoreUserPreviousGuildXp(); // the experience alone

std::string GetUserPreviousGuildId(); // the player's guild at the last visit; empty if there was none
int GetUserPreviousGuildLevel();
int GetUserPreviousGuildXP();

// The timestamp of the newest message that the player has seen in the chat.
void StoreLastSeenMessage(int64_t timestamp);
std::optional<int64_t> GetLastSeenMessage();

} // namespace Krel::UI::SeenGuildProgress
