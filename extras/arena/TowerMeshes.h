#pragma once
// For the tools that prepare models of towers.

#include "engine/scene/SceneObject.h"

namespace Krel {

// Merges the meshes of a tower's bases and platforms, which share one material, into the last base, and switches the
// other renderers off. The parts of a "_king" are named "*_base*" and "*_platform*", those of other towers
// "towerbase_pirate" and "towerbase_platform". Does nothing without a base.
void MergeTowers(Engine::SceneObject& tower);

} // namespace Krel
