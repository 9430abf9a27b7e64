/*
 * Computes an aim from matrices and positions alone. Find first lets AimAtArea choose the point
 * and the object for the hit, then drops the aim if the unit lacks what impactBone asks for. Only
 * TARGET_RADIUS changes the aim after that, and it leaves the point alone.
 */
#include "fx/projectiles/ProjectileAim.h"

namespace {

// Points below the ground stay there.
glm::vec3 DroppedToGround(const glm::vec3& point)
{
    // A height of 3 becomes 0, and -2 stays -2.
    return {point.x, std::min(point.y, 0.f), point.z};
}

glm::vec3 Opposite(const glm::mat4& frame, const glm::vec3& offset)
{
    return frame * glm::vec4(-offset, 1);
}

ProjectileAim AimAtArea(const ProjectileAim::Scene& scene, std::string_view area, const glm::vec3& offset)
{
    using enum ProjectileAim::Impact;
    if (area == "target")
        return {Opposite(scene.targetBone.value_or(scene.aimed), offset), scene.targetBone ? TARGET_BONE : AIMED};

    glm::mat4 place = scene.aimed;
    if (scene.launchesFromRoot)
        place[3] = glm::vec4(DroppedToGround(place[3]), 1);
    if (area == "Object_Root")
        return {DroppedToGround(Opposite(place, offset))};
    if (area != "Target_Radius")
        return {Opposite(place, offset)};

    if (!scene.targetBone || !scene.launcher)
        return {place[3], scene.targetBone ? TARGET_BONE : NONE};
    glm::vec3 point = ProjectileAim::OnRing(scene.aimed[3], scene.targetBoneLocal, *scene.launcher);
    // Replaces the height from OnRing with the bone's height in the world.
    point.y = (*scene.targetBone)[3].y;
    return {point, TARGET_BONE};
}

} // namespace

std::optional<ProjectileAim> ProjectileAim::Find(const Scene& scene, std::string_view area, const glm::vec3& offset,
                                                 ProjectileImpactBone impactBone)
{
    using enum ProjectileImpactBone;
    ProjectileAim aim = AimAtArea(scene, area, offset);
    // NONE comes only from "Target_Radius" without a target bone, so FLIGHT_TARGET refuses just
    // that case.
    const bool hasWhatItNeeds = impactBone == TARGET || impactBone == TARGET_RADIUS ? scene.targetBone.has_value()
                                : impactBone == FX_ROOT                             ? scene.hasFxRoot
                                                        : impactBone == OBJECT_ROOT || aim.impact != Impact::NONE;
    if (!hasWhatItNeeds)
        return std::nullopt;
    if (impactBone == TARGET_RADIUS && scene.launcher) {
        aim.impact = Impact::TARGET_BONE;
        aim.useImpactRadius = true;
    }
    return aim;
}

glm::vec3 ProjectileAim::OnRing(const glm::vec3& centre, const glm::vec3& boneLocal, const glm::vec3& towards)
{
    const glm::vec3 flat(1, 0, 1);
    // With centre (0, 0, 0), boneLocal (3, 1, 4) and towards (10, 7, 0), the radius is 5, the
    // height of towards is dropped, and the point is (5, 1, 0).
    return centre + Engine::Normalized((towards - centre) * flat) * glm::length(boneLocal * flat) +
           glm::vec3(0, boneLocal.y, 0);
}
