#pragma once
// The rig of the battle camera, on the object "SuperCam". It moves the camera as the curves of a SuperCamSequence say.
// The curves can also pull the camera towards its pose before the sequence, towards the pose of the sequence that
// follows, and towards combatants. After an interrupted sequence, the camera moves smoothly to the new pose. The shake
// is added last. Lives as long as the battle.
//
// Positions are in the space of the rig's parent, look points in that of the camera's parent.

#include "camera/SuperCamGlobalSettings.h"
#include "camera/SuperCamSequence.h"
#include "graphics/cameras/Camera.h"

class Shake;

struct CameraPose
{
    glm::vec3 move{0};
    glm::vec3 look{0};
    float roll = 0; // degrees
    float fov = 0;
};

class SuperCamController : public Engine::Component
{
public:
    using Targets = std::span<const Engine::Handle<Engine::SceneObject>>;

    static constexpr float DEFAULT_FOV = 45;

    std::optional<SuperCamGlobalSettings::CamSettings> activeCamSettings; // looked up again when the aspect changes

    Engine::Camera* Cam() const;                        // on the rig or below it; null if there is none
    const CameraPose& LastPose() const { return last; } // the pose without the shake

    // Poses the camera as the sequence says at this share (0 to 1) of its duration. Without a sequence only the blend
    // and the shake go on.
    void UpdateCamera(float normal, const SuperCamSequence* sequence, Targets players = {}, Targets opponents = {});

    // During the blend that StartInterruptBlend begins, these set the pose only as far as the blend has progressed.
    void SetMove(glm::vec3 position);
    void SetLocalLook(const glm::vec3& point);
    void SetWorldLook(glm::vec3 point);
    void SetRoll(float degrees);
    void SetFOV(float degrees); // ignores 0 and less

    // Blends from the last pose into whatever is set afterwards.
    void StartInterruptBlend();
    void StopInterruptBlend();
    void UpdateInterruptedValues();   // takes the last pose as the one from which the blend starts
    float InterruptBlendNorm() const; // the weight of the new pose, from 0 to 1

    // A sequence's pose after so many seconds, blended with the start and, if there is one, with the sequence that
    // follows. Without a sequence they log an error and give 0, or DEFAULT_FOV.
    static glm::vec3 GetCurrentMove(const SuperCamSequence* current, const SuperCamSequence* followUp,
                                    const glm::vec3& start, float seconds);
    static glm::vec3 GetCurrentLook(const SuperCamSequence* current, const SuperCamSequence* followUp,
                                    const glm::vec3& start, float seconds);
    static float GetCurrentRoll(const SuperCamSequence* current, const SuperCamSequence* followUp, float start,
                                float seconds);
    static float GetCurrentFOV(const SuperCamSequence* current, const SuperCamSequence* followUp, float start,
                               float seconds);

    glm::vec3 BlendToTargets(Targets players, Targets opponents, const glm::vec3& playerBlend,
                             const glm::vec3& opponentBlend, const glm::vec3& start) const;

    // If blendB is zero, the weight of finalA is the square of blendA.
    static glm::vec3 BlendToTwoEndpoints(const glm::vec3& start, const glm::vec3& finalA, const glm::vec3& finalB,
                                         const glm::vec3& blendA, const glm::vec3& blendB);
    static glm::vec3 BlendVector3(const glm::vec3& a, const glm::vec3& b, const glm::vec3& weights);
    static glm::vec3 GetAverageWorldPosition(Targets objects); // the middle of those that exist; zero if none does

private:
    bool ChooseSettings();
    float Weight() const { return isBlending ? Engine::Clamp01(InterruptBlendNorm()) : 1; }
    glm::vec3 ToLookSpace(const glm::vec3& worldPoint) const;
    glm::vec3 FromLookSpace(const glm::vec3& point) const;
    void UpdateInterruptBlendTime();
    void UpdateShake();

    mutable Engine::Handle<Engine::Camera> camera;
    CameraPose last;
    CameraPose interrupted;
    float lastAspect = 0;
    float blendTime = 0;
    bool isBlending = false;
    glm::vec3 shakeOffset{0}; // the shake that is contained in the rig's position
};
