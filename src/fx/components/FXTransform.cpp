/*
 * Places, turns and scales an object in relation to a bone, the parentObject of its settings.
 * Initialize stores the settings; after Follow they are read live from the track instead. Each
 * Refresh advances the time by one frame and calls TransformUpdate, which gets the place from
 * PlaceAtBone and hands it to TurnAndScale. FXParticleTransform replaces that step for particles.
 * TransformUpdate needs a living bone, which its callers check first.
 */
#include "fx/components/FXTransform.h"

#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "fx/effects/FXTrack.h"
#include "graphics/cameras/Camera.h"
#include "particles/ParticleRenderer.h"

using namespace Engine;

namespace {

const ComponentClasses<FXTransform, FXParticleTransform> transformClasses;

glm::vec3 WithAxes(const glm::vec3& vector, const glm::vec3& other, bool x, bool y, bool z)
{
    return {x ? other.x : vector.x, y ? other.y : vector.y, z ? other.z : vector.z};
}

// Unlike std::clamp, this also takes an upper end below 0.
float ClampFromZero(float value, float upperEnd)
{
    return value < 0 ? 0 : std::min(value, upperEnd);
}

} // namespace

// Copies only the fields listed here. Others, such as timeLength, targetEnum, targetTransform and
// the rotation velocities, keep the values they had.
void FXTransformInfo::SetInfo(const FXTransformInfo& source)
{
    position = source.position;
    rotation = source.rotation;
    scale = source.scale;
    use_position_multiplier = source.use_position_multiplier;
    position_offset = source.position_offset;
    camerafacing_offset = source.camerafacing_offset;
    position_multiplier = source.position_multiplier;
    lockXPosition = source.lockXPosition;
    lockYPosition = source.lockYPosition;
    lockZPosition = source.lockZPosition;
    lockXRotation = source.lockXRotation;
    lockYRotation = source.lockYRotation;
    lockZRotation = source.lockZRotation;
    isWorld = source.isWorld;
    parentObject = source.parentObject;
}

void FXTransform::Initialize(const FXTransformInfo& info)
{
    FXTransformInfo copy;
    copy.SetInfo(info);
    copy.timeLength = info.timeLength; // or a moving prop would jump back and forth
    transformInfo = std::move(copy);
    followed = nullptr;
    initialPosition.reset();
    isReady = true;
    Clear();
}

void FXTransform::Follow(FXTrack& track)
{
    followed = &track;
    if (!isReady || !Info().parentObject)
        return;
    TransformUpdate();
    // Drops the place that the update above may have recorded, so that locked axes hold the place
    // of the next update.
    initialPosition.reset();
}

void FXTransform::Detach()
{
    followed = nullptr;
    isReady = false;
}

FXTransformInfo& FXTransform::Info()
{
    // Once the track is gone, the stored copy from Initialize applies again.
    FXTrack* track = followed.Get();
    return track ? track->transformInfo : transformInfo;
}

void FXTransform::Clear()
{
    currentTime = normalizedTime = 0;
}

void FXTransform::CheckLock()
{
    const SceneObject* bone = Info().parentObject.Get();
    // Must be taken before Refresh, which already uses it for the locked angles.
    lockRotation = bone ? bone->WorldRotation() : NO_ROTATION;
    Refresh();
}

void FXTransform::Refresh()
{
    if (!isReady)
        return;
    const float length = Info().timeLength;
    // The time stops at the end: with a length of 2, 1.9 plus a frame of 0.2 gives 2, and a
    // normalized time of 1. A length of 0 is treated separately to avoid dividing by it.
    currentTime = ClampFromZero(currentTime + static_cast<float>(Clock::Instance().FrameTime()), length);
    normalizedTime = length == 0 ? 0 : ClampFromZero(currentTime / length, 1);
    if (Info().parentObject)
        TransformUpdate();
}

void FXTransform::TransformUpdate()
{
    TurnAndScale(PlaceAtBone(), Info().parentObject.Get()->WorldRotation());
}

glm::vec3 FXTransform::PlaceAtBone()
{
    const FXTransformInfo& info = Info();
    glm::vec3 local = info.position;
    if (info.use_position_multiplier)
        local += info.position_offset * info.position_multiplier.Evaluate(normalizedTime);
    glm::vec3 place = info.parentObject.Get()->ToWorld(local);
    if (!initialPosition)
        initialPosition = place;
    // Locked axes keep the first place recorded since the last reset. World axes are applied
    // afterwards and so win: with worldYPosition and a position of (1, 2, 3), y is 2 wherever the
    // bone is.
    place = WithAxes(place, *initialPosition, info.lockXPosition, info.lockYPosition, info.lockZPosition);
    return WithAxes(place, info.position, info.worldXPosition, info.worldYPosition, info.worldZPosition);
}

glm::quat FXTransform::WithLockedAngles(const glm::quat& boneRotation)
{
    const FXTransformInfo& info = Info();
    // Without locks the rotation is returned untouched, which spares it the way through Euler
    // angles and back.
    if (!info.lockXRotation && !info.lockYRotation && !info.lockZRotation)
        return boneRotation;
    // For bone angles (10, 20, 30), locked angles (0, 90, 0) and only Y locked, the result is (10,
    // 90, 30).
    return FromEuler(WithAxes(ToEuler(boneRotation), ToEuler(lockRotation), info.lockXRotation, info.lockYRotation,
                              info.lockZRotation));
}

void FXTransform::TurnAndScale(const glm::vec3& place, const glm::quat& boneRotation)
{
    const FXTransformInfo& info = Info();
    const SceneObject& bone = *info.parentObject.Get();
    glm::vec3 moved = place;

    glm::quat look = NO_ROTATION;
    if (info.targetEnum == TransformTarget::TARGET && info.targetTransform) {
        look = LookRotation(info.targetTransform.Get()->WorldPosition() - place);
    } else if (const Camera* camera = info.targetEnum == TransformTarget::CAMERAFACING ? Camera::Main() : nullptr) {
        const glm::vec3 toCamera = camera->Object().WorldPosition() - place;
        look = LookRotation(toCamera);
        moved += Normalized(toCamera) * info.camerafacing_offset;
    }

    // Must run before the position is set, because it may also shift `moved`.
    const glm::quat own =
        ProcessRotationVelocity(info.rotation == glm::vec3(0) ? NO_ROTATION : FromEuler(info.rotation), moved);
    const bool ignoresBone = info.isWorld || info.targetEnum == TransformTarget::TARGET;
    Object().SetWorldPosition(moved);
    // The rightmost rotation acts first: the object's own, then the bone's, then the turn towards
    // the target or camera.
    Object().SetWorldRotation(ignoresBone ? look * own : look * WithLockedAngles(boneRotation) * own);
    Object().SetScale(info.inheritWorldScale ? info.scale * bone.WorldScale()
                      : info.inheritScale    ? info.scale * bone.Scale()
                                             : info.scale);
}

glm::quat FXTransform::ProcessRotationVelocity(const glm::quat& rotation, glm::vec3& place)
{
    const FXTransformInfo& info = Info();
    if (!info.useRotationVelocity)
        return rotation;
    // The curve weights the whole angle reached so far, not the speed. A velocity of 90 after 2
    // seconds gives 180 at weight 1, but if the weight falls to 0 the object is back at its start.
    const auto spun = [this](const glm::vec3& velocity, const Curve& weight) {
        return FromEuler(velocity * weight.Evaluate(normalizedTime) * currentTime);
    };
    // Turns the offset around the place, so the object circles it at the offset's length times the
    // multiplier.
    place += spun(info.rotation_velocity, info.rotation_velocity_multiplier) *
             (info.rotation_offset * info.rotation_offset_multiplier.Evaluate(normalizedTime));
    return rotation * spun(info.local_rotation_velocity, info.local_rotation_multiplier);
}

void FXParticleTransform::TransformUpdate()
{
    const FXTransformInfo& info = Info();
    const SceneObject* target = info.targetTransform.Get();
    // With no target to look at, only the position follows the bone; rotation and scale stay as
    // they are.
    if (info.targetEnum == TransformTarget::TARGET && !target) {
        Object().SetWorldPosition(PlaceAtBone());
        return;
    }
    const bool facesCamera = info.targetEnum == TransformTarget::CAMERAFACING;
    TurnAndScale(PlaceAtBone(), facesCamera ? NO_ROTATION : info.parentObject.Get()->WorldRotation());

    if (!info.autoScale || !target)
        return;
    if (!pr)
        pr = Object().Get<ParticleRenderer>();
    // Measured after TurnAndScale, so the distance is from the new position. With scaleOffset 0,
    // scaleMultiplier 0.5 and a distance of 4, lengthScale is -4.
    if (ParticleRenderer* renderer = pr.Get())
        renderer->lengthScale = info.scaleOffset - 2 * info.scaleMultiplier *
                                                       glm::distance(target->WorldPosition(), Object().WorldPosition());
}
