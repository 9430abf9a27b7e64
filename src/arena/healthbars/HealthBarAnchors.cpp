/*
 * Keeps an object at an offset from its target, or from its own parent without one, and records
 * the resulting world position for the health bar.
 */
#include "arena/healthbars/HealthBarAnchors.h"

#include "engine/scene/ComponentClass.h"

namespace Krel {

static const Engine::ComponentClasses<TargetOverride, HealthBarOverridePosition> barAnchorClasses;

void TargetOverride::Refresh()
{
    if (const Engine::SceneObject* followed = target.Get()) {
        // The offset is added along the world's axes; the target's rotation doesn't turn it.
        lastPosition = followed->WorldPosition() + localOffset;
        Object().SetWorldPosition(lastPosition);
        Object().SetWorldRotation(followed->WorldRotation());
    } else {
        Object().SetPosition(localOffset);
        lastPosition = Object().WorldPosition();
    }
}

} // namespace Krel
