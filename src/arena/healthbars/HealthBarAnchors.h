#pragma once
// Components for unit templates whose "HealthBarLocation" isn't the right place for the bar. HealthBarController looks
// for them.

#include "engine/scene/Codecs.h"
#include "engine/scene/Component.h"

namespace Krel {

// After all updates of a frame, moves its object to the target's position plus localOffset. Without a target, the
// object's local position is localOffset.
class TargetOverride : public Engine::Component
{
public:
    Engine::Handle<Engine::SceneObject> target;
    glm::vec3 localOffset{0, 0, 0};

    void Refresh();
    const glm::vec3& LastPosition() const { return lastPosition; }

    template <class F> static void Fields(F& f)
    {
        f("target", &TargetOverride::target);
        f("localOffset", &TargetOverride::localOffset);
    }

private:
    void OnStart() override { Refresh(); }
    void OnLateUpdate() override { Refresh(); }

    glm::vec3 lastPosition{0, 0, 0};
};

// Sets the height of a "HealthBarLocation", with a value for each side.
class HealthBarOverridePosition : public Engine::Component
{
public:
    float playerOffset = 0;
    float enemyOffset = 0;

    template <class F> static void Fields(F& f)
    {
        f("playerOffset", &HealthBarOverridePosition::playerOffset);
        f("enemyOffset", &HealthBarOverridePosition::enemyOffset);
    }
};

} // namespace Krel
