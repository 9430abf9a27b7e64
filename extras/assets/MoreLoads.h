#pragma once
// Two more ways to load. For platforms that keep their music as single files beside the bundles, and for games that use
// a bundle whole. This one asks AssetManager for each asset by its id.

#include "assets/AssetManager.h"

namespace Tzor {

// A file beside the bundles, of any ending that has a loader. The asset is named like the file, and null if it is
// missing or can't be read. The routine is to be started on the manager.
Engine::Routine LoadStreamingFileAsync(std::string name, AssetManager::AssetCallback callback);

// Registers each asset of the bundle under its name, not its id.
void LoadAllAssetsFromBundle(AssetManager& manager, std::string bundle, AssetStorage storage);

} // namespace Tzor
