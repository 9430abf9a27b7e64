#pragma once
// The player's volumes as this device remembers them, since the server sends them only after the title screen's music
// has begun.

#include "model/player/UserSettings.h"

Tzor::Client::Model::Options ReadStoredVolumes(); // full ones until some have been stored
void StoreVolumes(const Tzor::Client::Model::Options& options);
