#pragma once
// The game data's settings for rewarded ads, read at each call. Main thread only.

#include "model/player/Inventory.h"

namespace UI::FyberUtils {

bool IsFyberEnabled();
bool IsFyberPrecachingEnabled(); // this and the next for networks that load ads ahead, and that have a wall of offers
bool IsOfferWallEnabled();

// The timers until the next ad of each kind. Null if the player has none; valid until the next reply. This game has ads
// only for chests; the others are for games whose ads refresh a shop or give emeralds.
const Tzor::Client::Model::InventoryToken* GetFyberPVPChestTimerToken();
const Tzor::Client::Model::InventoryToken* GetFyberPrismShopResetToken();
const Tzor::Client::Model::InventoryToken* GetFyberEmeraldProductToken();
bool IsOnCooldown(const Tzor::Client::Model::InventoryToken* token);

int GetFyberPVPChestTimerDecreaseTime(); // hours that one ad takes off a chest's timer
int MaxServerAttempts();                 // how often the server is asked again for the reward, after the first time
int WaitSeconds();                       // between two such attempts

void ShowFyberTransactionError();

} // namespace UI::FyberUtils
