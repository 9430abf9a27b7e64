/*
 * Drives the colour and strength of a light from one timer. Begin lets the derived class hand
 * itself to RenderGlobals as its own type, then evaluates once, so that the light has values
 * before its first update. After that, frames advance it only while it has a bucket, and
 * destruction darkens it before it is removed from RenderGlobals.
 */
#include "render/lights/PointLightController.h"

#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "render/RenderGlobals.h"

using namespace Engine;

static const ComponentClasses<CharacterPointLightController, EnvironmentPointLightController> pointLightClasses;

void PointLightController::Begin()
{
    hasBeenSetup = false;
    Setup();
    Evaluate();
}

void PointLightController::Setup()
{
    if (RenderGlobals* globals = RenderGlobals::Existing(); globals && !hasBeenSetup)
        TakeSlot(*globals);
}

void PointLightController::Evaluate()
{
    const auto progress = [this] { return intensityTime > 0 ? timer.time / intensityTime : 0; };
    if (updateLight && useIntensityCurve && !intensityCurve.IsEmpty()) {
        // Maps the cycle onto the curve's own time axis. One second into a cycle of 4, with offset
        // 1 and curve length 2, the curve is read at 1.5.
        currentIntensity =
            nominalIntensity * intensityCurve.Evaluate(progress() * intensityCurveTime + intensityCurveOffset);
        timer.Advance(static_cast<float>(Clock::Instance().FrameTime()), intensityTime, loopMode);
    } else if (updateLight && timer.time >= intensityTime) {
        timer.time = 0;
    }
    currentColor = gradient.Evaluate(progress());
}

void PointLightController::ResetTimers()
{
    timer = {};
    intensityCurveTime = 0;
    // Keys from 0.5 to 2.5 give offset 0.5 and length 2. Fewer than two keys leave the length at
    // 0.
    if (intensityCurve.keys.size() >= 2) {
        intensityCurveOffset = intensityCurve.keys.front().time;
        intensityCurveTime = intensityCurve.EndTime() - intensityCurveOffset;
    }
}

void PointLightController::OnUpdate()
{
    if (lightBucket != PointLightBucket::NONE)
        Evaluate();
}

void PointLightController::OnDestroy()
{
    currentColor = Color::Black();
    multiplier = currentIntensity = 0;
    if (RenderGlobals* globals = RenderGlobals::Existing())
        globals->RemovePointLight(*this);
}

void CharacterPointLightController::TakeSlot(RenderGlobals& globals)
{
    globals.SetupPointLight(*this);
}

void EnvironmentPointLightController::TakeSlot(RenderGlobals& globals)
{
    globals.SetupPointLight(*this);
}
