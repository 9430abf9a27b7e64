#pragma once
// Where a projectile flies to. These rules work on plain values and look up no objects.

#include "engine/Math.h"
#include "json/Fields.h"

// Where the hit is shown. The place never changes the aim, but nothing is launched if its object is missing.
enum class ProjectileImpactBone
{
    FLIGHT_TARGET, // at the object at which the projectile is aimed
    TARGET,        // at the object "target" below the aimed unit
    FX_ROOT,       // at the object "fx_Root" below the aimed unit
    OBJECT_ROOT,
    TARGET_RADIUS, // on a ring around the object "target", on the launcher's side
};
JSON_ENUM(ProjectileImpactBone, FLIGHT_TARGET, TARGET, FX_ROOT, OBJECT_ROOT, TARGET_RADIUS)

struct ProjectileAim
{
    // What is known at the launch. Matrices lead from an object's space to the world's.
    struct Scene
    {
        glm::vec3 primary{0, 0, 0}; // the position of the primary target
        glm::mat4 aimed{1};         // the unit that this projectile is for: the primary target or a secondary one
        std::optional<glm::mat4> targetBone; // the unit's object "target"
        glm::vec3 targetBoneLocal{0, 0, 0};  // the position of "target" in its parent
        bool hasFxRoot = false;
        std::optional<glm::vec3> launcher; // the track's bone
        bool launchesFromRoot = false;     // whether that bone is "Object_Root"
    };

    enum class Impact
    {
        NONE, // at the projectile's own object
        PRIMARY,
        AIMED,
        TARGET_BONE,
    };

    glm::vec3 point{0, 0, 0};
    Impact impact = Impact::PRIMARY;
    bool useImpactRadius = false;

    // No value if nothing can be launched. The area is "target", "Object_Root", "Target_Radius" or anything else. The
    // offset is subtracted from the point, in the space of the object to which the point belongs.
    static std::optional<ProjectileAim> Find(const Scene& scene, std::string_view area, const glm::vec3& offset,
                                             ProjectileImpactBone impactBone);

    // The point of a ring around `centre` that is nearest to `towards`. `boneLocal` is a bone's position in its parent:
    // its horizontal length is the ring's radius, its y the ring's height above `centre`.
    static glm::vec3 OnRing(const glm::vec3& centre, const glm::vec3& boneLocal, const glm::vec3& towards);
};
