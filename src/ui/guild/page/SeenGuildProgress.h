#pragma once
// How far the player's guild was when he last saw its page, remembered on this device for each player. Nothing is
// stored before the login.

#include <string>

namespace Krel::UI::SeenGuildProgress {

void StoreUserGuildInfo(); // the guild, its level and its experience
void StoreUserPreviousGuildXp();

std::string GetUserPreviousGuildId();
int GetUserPreviousGuildLevel();
int GetUserPreviousGuildXP();

bool GuildLeveledUp(); // false for another guild than the one that he saw

} // namespace Krel::UI::SeenGuildProgress
