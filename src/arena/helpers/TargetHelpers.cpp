/*
 * Holds scene objects at places derived from others: one component copies a followed object's
 * position and rotation on each refresh, while the other writes a stored position to an object
 * named "target" in each late update.
 */
#include "arena/helpers/TargetHelpers.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/Utils.h"

namespace Krel {

static const Engine::ComponentClasses<TargetOverride, TargetPlacement, HealthBarOverridePosition> targetHelperClasses;

void TargetOverride::Refresh()
{
    if (const Engine::SceneObject* followed = target.Get()) {
        // The offset is added along the world's axes, so it doesn't turn with the followed object.
        lastPosition = followed->WorldPosition() + localOffset;
        Object().SetWorldPosition(lastPosition);
        Object().SetWorldRotation(followed->WorldRotation());
    } else {
        Object().SetPosition(localOffset);
        lastPosition = Object().WorldPosition();
    }
}

void TargetPlacement::OnCreate()
{
    target = Tzor::Trevane::Utils::FindGameObject("target", &Object());
}

void TargetPlacement::OnLateUpdate()
{
    if (target)
        target.Get()->SetPosition(storedPosition);
}

} // namespace Krel
