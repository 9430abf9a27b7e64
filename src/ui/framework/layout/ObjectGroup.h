#pragma once

#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

// Objects of a template that are shown and hidden together. Missing ones are skipped.
using ObjectGroup = std::vector<Engine::Handle<Engine::SceneObject>>;

inline void ToggleObjects(const ObjectGroup& group, bool active)
{
    for (const auto& object : group)
        SafeSetActive(object, active);
}

} // namespace Krel::UI
