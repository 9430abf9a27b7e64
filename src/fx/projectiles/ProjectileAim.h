#pragma once
// Where a projectile flies to. These rules work on plain values and look nothing up.

#include "engine/Math.h"
#include "json/Fields.h"

// Where the hit is shown. It never changes the aim, but a launch is given up if the object isn't there.
enum class ProjectileImpactBone
{
    FLIGHT_TARGET, // what the projectile is aimed at
    TARGET,        // needs a "target" below the aimed unit
    FX_ROOT,       // needs an "fx_Root" below it
    OBJECT_ROOT,
    TARGET_RADIUS, // on the ring of that "target", on the side of the launcher
};
JSON_ENUM(ProjectileImpactBone, FLIGHT_TARGET, TARGET, FX_ROOT, OBJECT_ROOT, TARGET_RADIUS)

struct ProjectileAim
{
    // What is known at the launch. Matrices lead from an object's space to the world's.
    struct Scene
    {
        glm::vec3 primary{0, 0, 0}; // the primary target
        glm::mat4 aimed{1};         // the unit that this projectile is for: the primary target or a secondary one
        std::optional<glm::mat4> targetBone; // its "target"
        glm::vec3 targetBoneLocal{0, 0, 0};  // that one's position in its parent
        bool hasFxRoot = false;
        std::optional<glm::vec3> launcher; // the track's bone
        bool launchesFromRoot = false;     // that bone is "Object_Root"
    };

    enum class Impact
    {
        NONE, // the projectile's own holder stands in
        PRIMARY,
        AIMED,
        TARGET_BONE,
    };

    glm::vec3 point{0, 0, 0};
    Impact impact = Impact::PRIMARY;
    bool useImpactRadius = false;

    // None if the launch is to be given up. The area is "target", "Object_Root", "Target_Radius" or anything else; the
    // offset is taken away from the point, in the frame of the object that it is measured on.
    static std::optional<ProjectileAim> Find(const Scene& scene, std::string_view area, const glm::vec3& offset,
                                             ProjectileImpactBone impactBone);

    // As far from the centre over the ground as the bone is from its parent, on the side towards a place.
    static glm::vec3 OnRing(const glm::vec3& centre, const glm::vec3& boneLocal, const glm::vec3& towards);
};
