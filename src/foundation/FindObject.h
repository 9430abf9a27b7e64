#pragma once
// Finds scene objects by their names, gives them a layer, and names the operating system. Main thread only. Functions
// that the game itself never calls are in extras/foundation/Utils.h.

#include "engine/scene/SceneObject.h"

#include <string>
#include <string_view>

namespace Tzor::Trevane::Utils {

// Finds the first object with this name among the container and all objects below it, in the order of the tree. Without
// a container, finds any active object with this name. With useCache a find within a container is remembered until
// PurgeFindCache.
Engine::SceneObject* FindGameObject(std::string_view name, Engine::SceneObject* container = nullptr,
                                    bool findInactive = false, bool useCache = false);
void PurgeFindCache();

void SetLayer(Engine::SceneObject& object, int layer, bool includeChildren);

std::string GetOperatingSystem(); // without the details that phones add behind " / "

} // namespace Tzor::Trevane::Utils
