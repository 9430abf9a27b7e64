#pragma once
// For the tools that prepare models of towers.

#include "engine/scene/SceneObject.h"

namespace Krel {

// Merges the meshes of a tower's bases and platforms, which share one material, into the last base, and switches the
// other renderers off. The parts of a king tower have "_base" or "_platform" in their names, those of other towers
// "towerbase_pirate" or "towerbase_platform". Does nothing without a base.
void MergeTowers(Engine::SceneObject& tower);

} // namespace Krel
