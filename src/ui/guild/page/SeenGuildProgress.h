#pragma once
// How far the player's guild and its chat were when he last saw its page, remembered on this device for each player.
// Nothing is stored before the login.

#include <cstdint>
#include <optional>
#include <string>

namespace Krel::UI::SeenGuildProgress {

void StoreUserGuildInfo(); // the guild, its level and its experience
void StoreUserPreviousGuildXp();

std::string GetUserPreviousGuildId();
int GetUserPreviousGuildLevel();
int GetUserPreviousGuildXP();

bool GuildLeveledUp(); // false for another guild than the one that he saw

// The timestamp of the newest message that the chat has shown him.
void StoreLastSeenMessage(int64_t timestamp);
std::optional<int64_t> GetLastSeenMessage();

} // namespace Krel::UI::SeenGuildProgress
