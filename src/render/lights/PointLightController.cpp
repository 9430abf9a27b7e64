#include "render/lights/PointLightController.h"

#include "engine/ComponentClass.h"
#include "engine/time/Clock.h"
#include "render/RenderGlobals.h"

using namespace Engine;

static const ComponentClasses<CharacterPointLightController, EnvironmentPointLightController> pointLightClasses;

void PointLightController::Evaluate()
{
    const auto progress = [this] { return intensityTime > 0 ? timer.time / intensityTime : 0; };
    if (updateLight && useIntensityCurve && !intensityCurve.IsEmpty()) {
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

void CharacterPointLightController::Setup()
{
    if (RenderGlobals* globals = RenderGlobals::Existing(); globals && !hasBeenSetup)
        globals->SetupPointLight(*this);
}

void CharacterPointLightController::OnCreate()
{
    hasBeenSetup = false;
    Setup();
    Evaluate();
}

void EnvironmentPointLightController::Setup()
{
    if (RenderGlobals* globals = RenderGlobals::Existing(); globals && !hasBeenSetup)
        globals->SetupPointLight(*this);
}

void EnvironmentPointLightController::OnStart()
{
    hasBeenSetup = false;
    Setup();
    Evaluate();
}
