#include "fx/projectiles/ProjectileAim.h"

namespace {

// Moves the point down to the ground. A point below the ground stays there.
glm::vec3 DroppedToGround(const glm::vec3& point)
{
    return {point.x, std::min(point.y, 0.f), point.z};
}

glm::vec3 Mirrored(const glm::vec3& point, const glm::mat4& frame, const glm::vec3& offset)
{
    return point + (point - glm::vec3(frame * glm::vec4(offset, 1)));
}

ProjectileAim AimAtArea(const ProjectileAim::Scene& scene, std::string_view area, const glm::vec3& offset)
{
    using enum ProjectileAim::Impact;
    const glm::vec3 start = scene.launchesFromRoot ? DroppedToGround(scene.primary) : scene.primary;
    if (area == "target") {
        const glm::mat4& frame = scene.targetBone ? *scene.targetBone : scene.aimed;
        return {Mirrored(frame[3], frame, offset), scene.targetBone ? TARGET_BONE : AIMED};
    }
    if (area == "Object_Root")
        return {DroppedToGround(Mirrored(start, scene.aimed, offset))};
    if (area != "Target_Radius")
        return {Mirrored(start, scene.aimed, offset)};

    if (!scene.targetBone || !scene.launcher)
        return {start, scene.targetBone ? TARGET_BONE : NONE};
    const glm::vec3 centre = scene.aimed[3];
    glm::vec3 point = ProjectileAim::OnRing(centre, scene.targetBoneLocal, *scene.launcher);
    point.y = centre.y + (*scene.targetBone)[3].y;
    return {point, TARGET_BONE};
}

} // namespace

std::optional<ProjectileAim> ProjectileAim::Find(const Scene& scene, std::string_view area, const glm::vec3& offset,
                                                 ProjectileImpactBone impactBone)
{
    using enum ProjectileImpactBone;
    ProjectileAim aim = AimAtArea(scene, area, offset);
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
    return centre + Engine::Normalized((towards - centre) * flat) * glm::length(boneLocal * flat) +
           glm::vec3(0, boneLocal.y, 0);
}
