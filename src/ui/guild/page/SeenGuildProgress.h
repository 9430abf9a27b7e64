#pragma once
// How far the player's guild and its chat were when they last saw its page, remembered on this device for each player.
// This is the one place that knows it: whoever presents a gain stores it here at once. Nothing is stored before the
// login.

#include <cstdint>
#include <optional>
#include <string>

namespace Krel::UI::SeenGuildProgress {

void StoreUserGuildInfo();       // stores the guild's present level and experience
void StoreUserPreviousGuildXp(); // the experience alone

std::string GetUserPreviousGuildId(); // the guild at the last visit; empty if they had none
int GetUserPreviousGuildLevel();
int GetUserPreviousGuildXP();

// The timestamp of the newest message that the player has seen in the chat.
void StoreLastSeenMessage(int64_t timestamp);
std::optional<int64_t> GetLastSeenMessage();

} // namespace Krel::UI::SeenGuildProgress
