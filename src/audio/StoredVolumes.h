#pragma once
// The player's volumes as this device remembers them, since the server sends them only after the title screen's music
// has begun.

#include "model/player/UserSettings.h"

Tzor::Client::Model::Options ReadStoredVolumes(); // full volume until some are stored
void StoreVolumes(const Tzor::Client::Model::Options& options);
