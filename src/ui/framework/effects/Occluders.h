#pragma once
// The objects of a screen that must stay in front of an effect while it plays. Each is lifted by a canvas of its own,
// with sorting orders that begin just above the effect's. Lowering an object removes its canvas and raycaster, even if
// they came with the template.

#include "engine/scene/SceneObject.h"

namespace Krel::UI {

class Occluders
{
public:
    using Objects = std::vector<Engine::Handle<Engine::SceneObject>>;

    // Asks for the objects to be lifted or lowered. The owner applies the last request of a frame in its late update.
    void Schedule(bool lifted) { wish = lifted; }
    void Apply(const Objects& objects, int effectOrder);

private:
    std::optional<bool> wish;
};

} // namespace Krel::UI
