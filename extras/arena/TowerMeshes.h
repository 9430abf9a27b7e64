#pragma once
// For the tools that prepare models of towers.

#include "engine/scene/SceneObject.h"

namespace Krel {

// For a tower whose base and platform are meshes of their own with one material: the last base shows them all, and the
// other parts' renderers are switched off. The parts of a "_king" are named "*_base*" and "*_platform*", those of other
// towers "towerbase_pirate" and "towerbase_platform". Nothing happens without a base.
void MergeTowers(Engine::SceneObject& tower);

} // namespace Krel
