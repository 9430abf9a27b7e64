#pragma once
// Keeps a track's instance at a bone of the effect's target: the instance isn't the bone's child, but is moved to it
// after all updates of each frame. The track adds this component, which stays on a pooled instance. While the component
// is disabled, the instance doesn't move.

#include "animation/Curve.h"
#include "engine/scene/Codecs.h"
#include "engine/scene/Component.h"

class FXTrack;

namespace Engine {
class ParticleRenderer;
}

enum class FXTransformTarget
{
    NONE,
    CAMERAFACING, // the instance turns to the main camera
    TARGET,       // the instance turns to targetTransform
};
JSON_ENUM(FXTransformTarget, NONE, CAMERAFACING, TARGET)

// Where a track puts its instance. Curves run over the effect's length, from 0 to 1.
struct FXTransformInfo
{
    // The bone that holds the instance. "FX_Root", "Object_Root" and "Object_Center" mean the target itself.
    std::string attachmentBone;

    glm::vec3 position{0, 0, 0}; // in the bone's space
    glm::vec3 position_offset{0, 0, 0};
    Engine::Curve position_multiplier = Engine::Curve::Constant(1);
    bool use_position_multiplier = false;
    float camerafacing_offset = 0;
    glm::vec3 rotation{0, 0, 0};
    glm::vec3 scale{1, 1, 1};
    bool isWorld = false;           // the instance ignores the bone's rotation
    bool inheritScale = false;      // the bone's own scale enlarges the instance
    bool inheritWorldScale = false; // the bone's world scale enlarges it; on a canvas, lengths are then canvas units

    bool lockXPosition = false, lockYPosition = false, lockZPosition = false;    // keeps the first world coordinate
    bool worldXPosition = false, worldYPosition = false, worldZPosition = false; // `position` is a world coordinate
    bool lockXRotation = false, lockYRotation = false, lockZRotation = false;    // keeps the angle set by CheckLock()

    bool useRotationVelocity = false;           // whether the velocities and the offset below apply
    glm::vec3 local_rotation_velocity{0, 0, 0}; // degrees a second by which the instance turns about itself
    Engine::Curve local_rotation_multiplier = Engine::Curve::Constant(1);
    glm::vec3 rotation_velocity{0, 0, 0}; // degrees a second by which rotation_offset turns
    Engine::Curve rotation_velocity_multiplier = Engine::Curve::Constant(1);
    glm::vec3 rotation_offset{0, 0, 0}; // is added to the instance's position
    Engine::Curve rotation_offset_multiplier = Engine::Curve::Constant(1);

    // These are set when the effect plays.
    Engine::Handle<Engine::SceneObject> parentObject; // the bone
    FXTransformTarget targetEnum = FXTransformTarget::NONE;
    Engine::Handle<Engine::SceneObject> targetTransform;
    bool autoScale = false; // stretches particles so that they reach the target
    float scaleOffset = 0;
    float scaleMultiplier = 1;
    float timeLength = -1;

    // Copies only the settings that apply to a spawned prop: the bone, position and rotation with their locks, and
    // scale. World coordinates, spins, inherited scale, the target and the length are left out.
    void SetInfo(const FXTransformInfo& source);

    template <class F> static void Fields(F& f)
    {
        using I = FXTransformInfo;
        f("bone", &I::attachmentBone);
        f("pos", &I::position);
        f("pos_offset", &I::position_offset);
        f("pos_multiplier", &I::position_multiplier);
        f("use_pos_multiplier", &I::use_position_multiplier);
        f("camerafacing_offset", &I::camerafacing_offset);
        f("rot", &I::rotation);
        f("scale", &I::scale);
        f("world", &I::isWorld);
        f("inheritScale", &I::inheritScale);
        f("inheritWorldScale", &I::inheritWorldScale);
        f("lxp", &I::lockXPosition);
        f("lyp", &I::lockYPosition);
        f("lzp", &I::lockZPosition);
        f("gxp", &I::worldXPosition);
        f("gyp", &I::worldYPosition);
        f("gzp", &I::worldZPosition);
        f("lxr", &I::lockXRotation);
        f("lyr", &I::lockYRotation);
        f("lyz", &I::lockZRotation); // "lyz" is how the authoring tools spell it
        f("allow_rot_vel", &I::useRotationVelocity);
        f("localrvel", &I::local_rotation_velocity);
        f("localrvel_multiplier", &I::local_rotation_multiplier);
        f("rvel", &I::rotation_velocity);
        f("rvel_mult", &I::rotation_velocity_multiplier);
        f("roffset", &I::rotation_offset);
        f("roffset_multiplier", &I::rotation_offset_multiplier);
    }
};

class FXTransform : public Engine::Component
{
public:
    using TransformTarget = FXTransformTarget;
    using FXTransformInfo = ::FXTransformInfo;

    // Starts again with the settings that SetInfo copies.
    void Initialize(const FXTransformInfo& info);

    // Uses the track's own settings from now on, with all later changes. The instance is placed at once, so that it is
    // right even if the bone is gone by the end of the frame.
    void Follow(FXTrack& track);

    void Detach(); // the instance stays where it is until the next Initialize
    FXTransformInfo& Info();

    void Clear();     // sets the time back to 0
    void CheckLock(); // sets the locked angles to the bone's current ones
    void Refresh();   // places the instance, as in each frame
    float NormalizedTime() const { return normalizedTime; }

protected:
    virtual void TransformUpdate();

    // The steps of TransformUpdate.
    glm::vec3 PlaceAtBone();
    void TurnAndScale(const glm::vec3& place, const glm::quat& boneRotation);

private:
    void OnLateUpdate() override { Refresh(); }
    glm::quat WithLockedAngles(const glm::quat& boneRotation);
    glm::quat ProcessRotationVelocity(const glm::quat& rotation, glm::vec3& place);

    FXTransformInfo transformInfo;
    Engine::Handle<FXTrack> followed;
    bool isReady = false;
    std::optional<glm::vec3> initialPosition;
    glm::quat lockRotation = Engine::NO_ROTATION;
    float currentTime = 0;
    float normalizedTime = 0;
};

// An FXTransform for particle tracks. It can also stretch particles to a target.
class FXParticleTransform final : public FXTransform
{
private:
    void TransformUpdate() override;

    Engine::Handle<Engine::ParticleRenderer> pr;
};
