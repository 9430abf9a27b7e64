#pragma once
// The game data's settings for rewarded ads, read at each call. Main thread only.

#include "model/player/Inventory.h"

namespace UI::FyberUtils {

bool IsFyberEnabled();
bool IsFyberPrecachingEnabled(); // whether ads are loaded in advance
bool IsOfferWallEnabled();       // whether the store has a wall of offers in place of video ads

// The timers until the next ad of each kind. Null if the player has none; valid until the next reply. This game has ads
// only for chests; the other two timers are for games whose ads refresh a shop or give emeralds.
const Tzor::Client::Model::InventoryToken* GetFyberPVPChestTimerToken();
const Tzor::Client::Model::InventoryToken* GetFyberPrismShopResetToken();
const Tzor::Client::Model::InventoryToken* GetFyberEmeraldProductToken();
bool IsOnCooldown(const Tzor::Client::Model::InventoryToken* token);

int GetFyberPVPChestTimerDecreaseTime(); // hours that one ad takes off a chest's timer
int MaxServerAttempts();                 // how many more times the server is asked for the reward after the first
int WaitSeconds();                       // between two such attempts

void ShowFyberTransactionError();

} // namespace UI::FyberUtils
