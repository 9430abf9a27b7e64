#pragma once
// Where a projectile flies to. These rules work on plain values and look up no objects.

#include "engine/Math.h"
#include "json/Fields.h"

// Which object a unit must have so that a projectile is launched at it. Doesn't change where the projectile flies.
enum class ProjectileImpactBone
{
    FLIGHT_TARGET, // the object at which the projectile is aimed
    TARGET,        // the object "target" below the unit
    FX_ROOT,       // the object "fx_Root" below the unit
    OBJECT_ROOT,   // the unit itself, so nothing can be missing
    TARGET_RADIUS, // like TARGET; also shows the hit on the side of the unit that faces the launcher (OnRing)
};
JSON_ENUM(ProjectileImpactBone, FLIGHT_TARGET, TARGET, FX_ROOT, OBJECT_ROOT, TARGET_RADIUS)

struct ProjectileAim
{
    // What is known at the launch. Matrices lead from an object's space to the world's.
    struct Scene
    {
        glm::mat4 aimed{1}; // the unit that this projectile is for: the primary target or a secondary one
        std::optional<glm::mat4> targetBone; // the unit's object "target"
        glm::vec3 targetBoneLocal{0, 0, 0};  // the position of "target" in its parent
        bool hasFxRoot = false;
        std::optional<glm::vec3> launcher; // the position of the bone that launches the projectile
        bool launchesFromRoot = false;     // whether this bone is "Object_Root"
    };

    // The object at which the hit is shown.
    enum class Impact
    {
        NONE, // it is shown where the flight ends
        AIMED,
        TARGET_BONE,
    };

    glm::vec3 point{0, 0, 0};
    Impact impact = Impact::AIMED;
    bool useImpactRadius = false;

    // Empty if nothing can be launched. `area` is the part of the unit to aim at: "target", "Object_Root" (the ground
    // under it) or "Target_Radius" (the side that faces the launcher). Any other text means the unit's own position.
    // `offset` is in the unit's space and moves the point the opposite way; "Target_Radius" ignores it.
    static std::optional<ProjectileAim> Find(const Scene& scene, std::string_view area, const glm::vec3& offset,
                                             ProjectileImpactBone impactBone);

    // The point of a ring around `centre` that is nearest to `towards`. `boneLocal` is a bone's position in its parent:
    // its horizontal length is the ring's radius, its y the ring's height above `centre`.
    static glm::vec3 OnRing(const glm::vec3& centre, const glm::vec3& boneLocal, const glm::vec3& towards);
};
