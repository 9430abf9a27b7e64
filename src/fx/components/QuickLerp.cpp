/*
 * Interpolates a world position by the share of the drop time that has passed. OnCreate has to run
 * before the first tick, since it records the scale that landing restores. The battle drives
 * UpdateTicks only if one exists and Setup::fromMenu is set.
 */
#include "fx/components/QuickLerp.h"

#include "engine/Random.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Setup.h"
#include "fx/IFXBattle.h"

namespace {

constexpr glm::vec3 FALLING_STRETCH{0, 0.2f, 0};
constexpr float LONGEST_HORDE_DELAY = 0.7f; // as a share of the fall's duration

} // namespace

void QuickLerp::OnCreate()
{
    startPos = Object().WorldPosition();
    originalScale = Object().Scale();
}

void QuickLerp::Initialize(const glm::vec3& target, float dT, float ypos, bool isHorde, std::function<void()> callback)
{
    dropTime = dT;
    cb = std::move(callback);
    targetPos = target;
    startPos = target + glm::vec3(0, ypos, 0);
    currentFlightTime = 0;
    // With dT = 2, a unit hangs at its start for up to 1.4 seconds.
    if (isHorde)
        randomDelay = Engine::Random::Range(0.f, LONGEST_HORDE_DELAY * dT);
    initialized = true;
    if (IFXBattle* battle = IFXBattle::Existing(); battle && Setup::fromMenu)
        battle->RegisterTickUpdate({this, &QuickLerp::UpdateTicks});
}

void QuickLerp::UpdateTicks(float dt)
{
    if (!initialized)
        return;
    // A drop time of 0 avoids the division and lands in the first tick.
    if (dropTime > 0) {
        Object().SetScale(originalScale + FALLING_STRETCH);
        Object().SetWorldPosition(Engine::Lerp(startPos, targetPos, currentFlightTime / dropTime));
        if (randomDelay <= delayTimer)
            currentFlightTime += dt;
        delayTimer += dt;
    }
    if (currentFlightTime >= dropTime)
        FlightFinished();
}

// A destroyed component gets no more ticks, so the callback can't be run twice.
void QuickLerp::FlightFinished()
{
    Object().SetWorldPosition(targetPos);
    Object().SetScale(originalScale);
    initialized = false;
    // The callback moves to a local, so that it can still run after Destroy.
    const auto landed = std::exchange(cb, {});
    Destroy();
    if (landed)
        landed();
}
