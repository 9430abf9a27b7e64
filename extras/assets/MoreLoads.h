#pragma once
// Two more ways to load, for platforms that keep their music as single files next to the bundles, and for games that
// load whole bundles. This game asks AssetManager for each asset by its id.

#include "assets/AssetManager.h"

namespace Tzor {

// Loads a file next to the bundles, with any ending that has a loader. The callback gets an asset with the file's name,
// or null if the file is missing or can't be read. Start the routine on the manager.
Engine::Routine LoadStreamingFileAsync(std::string name, AssetManager::AssetCallback callback);

// Registers each asset of the bundle under its name, not its id.
void LoadAllAssetsFromBundle(AssetManager& manager, std::string bundle, AssetStorage storage);

} // namespace Tzor
