/*
 * Sets the pose of the battle camera for one moment of a sequence. UpdateCamera samples the
 * sequence's curves, blends in the start pose and the idle sequence, pulls the result toward the
 * objects of both sides and hands it to the setters. These mix it with the pose in interrupted and
 * keep the outcome in last, from which StartInterruptBlend takes a new starting pose. The timer of
 * that blend and the shake are updated after the setters, also on calls without a sequence.
 */
#include "camera/SuperCamController.h"

#include "camera/Shake.h"
#include "camera/SuperCamLoader.h"
#include "camera/SuperCamManager.h"
#include "engine/device/Screen.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "foundation/Setup.h"

namespace {

using enum CameraCurve;

const Engine::ComponentClasses<SuperCamController> rigClass;

bool HasNaN(const glm::vec3& vector)
{
    return glm::any(glm::isnan(vector));
}

// On each axis, the share that b has of the sum. 0 if the sum isn't above 0.
glm::vec3 SecondShare(const glm::vec3& a, const glm::vec3& b)
{
    // With a boolean vector, mix picks one side for each axis, so the result of a division by 0 is
    // thrown away. Weights of 0.5 and 0.25 give a third.
    return glm::mix(glm::vec3(0), b / (a + b), glm::greaterThan(a + b, glm::vec3(0)));
}

// The curves of one property of the pose.
struct PoseCurves
{
    std::string_view name;
    CameraCurve own, outBlend, startBlend;
    float missing = 0; // the value without a sequence
};

glm::vec3 BlendCurves(const PoseCurves& curves, const SuperCamSequence* current, const SuperCamSequence* followUp,
                      const glm::vec3& start, float seconds)
{
    if (!current) {
        Engine::LogError("{} Blend error! Missing currentSeq!", curves.name);
        return glm::vec3(curves.missing);
    }
    const float normal = seconds / current->Duration();
    const glm::vec3 own = current->Evaluate(curves.own, normal);
    const glm::vec3 startWeights = current->Evaluate(curves.startBlend, normal);
    if (!followUp)
        return SuperCamController::BlendVector3(own, start, startWeights);
    // The follow-up is read at the same time in seconds, over its own length: 2 seconds in, a
    // follow-up of 8 seconds stands at 0.25.
    const glm::vec3 next = followUp->Evaluate(curves.own, seconds / followUp->Duration());
    return SuperCamController::BlendToTwoEndpoints(own, next, start, current->Evaluate(curves.outBlend, normal),
                                                   startWeights);
}

} // namespace

Engine::Camera* SuperCamController::Cam() const
{
    if (!camera)
        camera = Object().GetBelow<Engine::Camera>(Engine::Search::ALL);
    return camera.Get();
}

bool SuperCamController::ChooseSettings()
{
    const float aspect = Cam()->Aspect();
    // The exchange stands first so that it stores the aspect even when there are no settings. They
    // are chosen again only if the aspect has changed or none were found before.
    if (std::exchange(lastAspect, aspect) != aspect || !activeCamSettings) {
        const auto* all = Object().Get<SuperCamGlobalSettings>();
        const auto* chosen = all ? all->GetActiveSettings() : nullptr;
        activeCamSettings = chosen ? std::optional(*chosen) : std::nullopt;
    }
    if (!activeCamSettings)
        Engine::LogError("Cannot update the camera controller without global settings! Make sure there are settings "
                         "for on the super cam GO and for this ratio.");
    return activeCamSettings.has_value();
}

void SuperCamController::UpdateCamera(float normal, const SuperCamSequence* sequence, Targets players,
                                      Targets opponents)
{
    // The order matters: ChooseSettings uses the camera without a check of its own.
    if (!Cam() || !ChooseSettings())
        return;
    if (sequence) {
        normal = Engine::Clamp01(normal);
        const auto at = [&](CameraCurve curve) { return sequence->Evaluate(curve, normal); };
        const CameraPose start = SuperCamUtility::GetLastCameraStart(sequence, normal);
        const SuperCamSequence* next = SuperCamUtility::GetIdleSequence(sequence);
        const float seconds = normal * sequence->Duration();
        CameraPose pose{
            GetCurrentMove(sequence, next, start.move, seconds), GetCurrentLook(sequence, next, start.look, seconds),
            GetCurrentRoll(sequence, next, start.roll, seconds), GetCurrentFOV(sequence, next, start.fov, seconds)};
        // The added offsets come after the pull toward the targets, so its weights don't scale
        // them down.
        pose.move = BlendToTargets(players, opponents, at(PLAYER_MOVE_BLEND), at(OPPONENT_MOVE_BLEND), pose.move);
        pose.move += at(ADD_MOVE);
        pose.look =
            BlendToTargets(players, opponents, at(PLAYER_INTEREST_BLEND), at(OPPONENT_INTEREST_BLEND), pose.look);
        pose.look += at(ADD_INTEREST);
        if (const auto* manager = SuperCamManager::Existing();
            manager && manager->UseGlobalSettings() && Setup::fromMenu)
            pose.fov += activeCamSettings->fovOffset;

        // A NaN is skipped, since it would pass through last into interrupted and spoil later
        // frames too. The order of the setters counts as well: the look depends on the position,
        // and SetRoll keeps the x and y angles that the look has set.
        if (!HasNaN(pose.move))
            SetMove(pose.move);
        if (!HasNaN(pose.look))
            SetLocalLook(pose.look);
        if (!std::isnan(pose.roll))
            SetRoll(pose.roll);
        SetFOV(pose.fov);
    }
    UpdateInterruptBlendTime();
    UpdateShake();
}

glm::vec3 SuperCamController::GetCurrentMove(const SuperCamSequence* current, const SuperCamSequence* followUp,
                                             const glm::vec3& start, float seconds)
{
    return BlendCurves({"Move", MOVE, MOVE_BLEND, START_MOVE_BLEND}, current, followUp, start, seconds);
}

glm::vec3 SuperCamController::GetCurrentLook(const SuperCamSequence* current, const SuperCamSequence* followUp,
                                             const glm::vec3& start, float seconds)
{
    return BlendCurves({"Look", INTEREST, INTEREST_BLEND, START_INTEREST_BLEND}, current, followUp, start, seconds);
}

float SuperCamController::GetCurrentRoll(const SuperCamSequence* current, const SuperCamSequence* followUp, float start,
                                         float seconds)
{
    return BlendCurves({"Roll", ROLL, ROLL_BLEND, START_ROLL_BLEND}, current, followUp, {start, 0, 0}, seconds).x;
}

float SuperCamController::GetCurrentFOV(const SuperCamSequence* current, const SuperCamSequence* followUp, float start,
                                        float seconds)
{
    return BlendCurves({"FOV", FOV, FOV_BLEND, START_FOV_BLEND, DEFAULT_FOV}, current, followUp, {start, 0, 0}, seconds)
        .x;
}

glm::vec3 SuperCamController::BlendVector3(const glm::vec3& a, const glm::vec3& b, const glm::vec3& weights)
{
    return a + (b - a) * glm::clamp(weights, 0.f, 1.f);
}

glm::vec3 SuperCamController::BlendToTwoEndpoints(const glm::vec3& start, const glm::vec3& finalA,
                                                  const glm::vec3& finalB, const glm::vec3& blendA,
                                                  const glm::vec3& blendB)
{
    const glm::vec3 a = BlendVector3(start, finalA, blendA);
    if (blendB == glm::vec3(0))
        return BlendVector3(start, a, blendA);
    // Both ends are first blended from start by their own weights, then mixed by the second
    // weight's share. On an axis with start 0, ends 8 and 4 and both weights 0.5, the blends are 4
    // and 2, the share is 0.5 and the result is 3.
    return BlendVector3(a, BlendVector3(start, finalB, blendB), SecondShare(blendA, blendB));
}

glm::vec3 SuperCamController::BlendToTargets(Targets players, Targets opponents, const glm::vec3& playerBlend,
                                             const glm::vec3& opponentBlend, const glm::vec3& start) const
{
    const auto toward = [&](Targets objects, const glm::vec3& weights) {
        // Without this check a side with no living object would pull the camera toward the world's
        // origin, since its average position is 0.
        const bool hasAny = std::ranges::any_of(objects, [](const auto& object) { return object.Get() != nullptr; });
        return hasAny ? BlendVector3(start, ToLookSpace(GetAverageWorldPosition(objects)), weights) : start;
    };
    return BlendVector3(toward(players, playerBlend), toward(opponents, opponentBlend),
                        SecondShare(playerBlend, opponentBlend));
}

glm::vec3 SuperCamController::GetAverageWorldPosition(Targets objects)
{
    // The fourth component counts the living objects: two at x = 2 and x = 6 sum up to 8 with a
    // count of 2, which gives 4.
    glm::vec4 sum(0);
    for (const auto& object : objects)
        if (const Engine::SceneObject* living = object.Get())
            sum += glm::vec4(living->WorldPosition(), 1);
    return glm::vec3(sum) / std::max(sum.w, 1.f);
}

glm::vec3 SuperCamController::ToLookSpace(const glm::vec3& worldPoint) const
{
    return SuperCamUtility::GetContainerLocal(Cam() ? Cam()->Object().Parent() : nullptr, worldPoint);
}

glm::vec3 SuperCamController::FromLookSpace(const glm::vec3& point) const
{
    return SuperCamUtility::GetContainerWorld(Cam() ? Cam()->Object().Parent() : nullptr, point);
}

void SuperCamController::SetMove(glm::vec3 position)
{
    last.move = glm::mix(interrupted.move, position, Weight());
    // The position is set anew without any shake, so UpdateShake must not subtract the old offset
    // from it.
    shakeOffset = glm::vec3(0);
    Object().SetPosition(last.move);
}

void SuperCamController::SetLocalLook(const glm::vec3& point)
{
    SetWorldLook(FromLookSpace(point));
}

void SuperCamController::SetWorldLook(glm::vec3 point)
{
    if (!Cam())
        return;
    // The stored look is relative to the camera's parent, so it is turned into a world point
    // before mixing, and the result is turned back for last.
    point = glm::mix(FromLookSpace(interrupted.look), point, Weight());
    Object().LookAt(point);
    last.look = ToLookSpace(point);
}

void SuperCamController::SetRoll(float degrees)
{
    last.roll = glm::mix(interrupted.roll, degrees, Weight());
    Object().SetEulerAngles({glm::vec2(Object().EulerAngles()), last.roll});
}

void SuperCamController::SetFOV(float degrees)
{
    // Written as a negation so that it also stops a NaN, for which degrees <= 0 would be false.
    if (!(degrees > 0) || !Cam())
        return;
    last.fov = interrupted.fov > 0 ? glm::mix(interrupted.fov, degrees, Weight()) : degrees;
    // Takes the screen's aspect, since the camera's own changes when the HUD covers a part of the screen.
    const float widening = activeCamSettings ? activeCamSettings->minAspect / Engine::Screen::Aspect() : 0;
    // Below minAspect the angle grows so that the view stays as wide as it is at minAspect. With
    // minAspect 2, a screen aspect of 1 and 90 degrees, the tangent doubles from 1 to 2, which
    // gives about 127 degrees. last.fov stays at 90, so a later blend doesn't start from a widened
    // angle.
    Cam()->fieldOfView =
        widening > 1 ? 2 * glm::degrees(std::atan(std::tan(glm::radians(last.fov) / 2) * widening)) : last.fov;
}

void SuperCamController::StartInterruptBlend()
{
    // Stores the pose last set and puts the timer back to 0, so a blend started during another
    // goes on from the mixed pose.
    StopInterruptBlend();
    isBlending = true;
}

void SuperCamController::StopInterruptBlend()
{
    UpdateInterruptedValues();
    blendTime = 0;
    isBlending = false;
}

void SuperCamController::UpdateInterruptedValues()
{
    interrupted = last;
}

float SuperCamController::InterruptBlendNorm() const
{
    if (!activeCamSettings || activeCamSettings->interruptBlendTime <= 0)
        return 0;
    const float share = blendTime / activeCamSettings->interruptBlendTime;
    const Engine::Curve& curve = activeCamSettings->interruptBlendCurve;
    // With an empty curve the blend is linear: 0.5 of 2 seconds give 0.25.
    return curve.IsEmpty() ? share : curve.Evaluate(share);
}

void SuperCamController::UpdateInterruptBlendTime()
{
    if (!isBlending)
        return;
    const float length = activeCamSettings ? activeCamSettings->interruptBlendTime : 0;
    // The time is capped at the length and the blend ends one call later, so the setters get a
    // frame at the full share. With a length of 0.5, a time of 0.48 plus a frame of 0.03 becomes
    // 0.5, and the next call stops the blend.
    if (blendTime >= length)
        StopInterruptBlend();
    else
        blendTime = std::min(blendTime + static_cast<float>(Engine::Clock::Instance().FrameTime()), length);
}

void SuperCamController::UpdateShake()
{
    const Shake* shake = Object().Get<Shake>();
    const glm::vec3 offset = shake && shake->IsShaking() ? shake->FinalPos() : glm::vec3(0);
    // Swaps the old offset for the new one: a position of 11 with an old offset of 1 and a new one
    // of 0.5 becomes 10.5. Once the shake is over the new offset is 0, which takes the last one
    // back out.
    Object().SetPosition(Object().Position() - std::exchange(shakeOffset, offset) + offset);
}
