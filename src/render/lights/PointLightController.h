#pragma once
// A light around its object, whose colour and strength may follow curves. It takes a slot of RenderGlobals when it
// begins, and stays dark for good if there is none then, or once a newer light has taken its slot. Templates use the
// two kinds below.

#include "animation/Curve.h"
#include "animation/Gradient.h"
#include "engine/scene/Codecs.h"
#include "render/lights/LoopMode.h"

class RenderGlobals;

enum class PointLightBucket
{
    NONE,
    CHARACTER,
    ENVIRONMENT,
};

class PointLightController : public Engine::Component
{
public:
    Engine::Color currentColor;
    Engine::Gradient gradient; // over a cycle
    float currentIntensity = 1;
    float nominalIntensity = 1; // where the curve is 1
    float multiplier = 1;       // the light reaches four units times this
    LoopMode loopMode = LoopMode::NONE;
    Engine::Curve intensityCurve = Engine::Curve::Constant(1, 1, 1);
    bool useIntensityCurve = true;
    float intensityTime = 1; // seconds of a cycle; above 0
    bool updateLight = true; // false holds the intensity

    // The span and the first time of the curve's keys, as ResetTimers finds them. Until then the curve is read at 0.
    float intensityCurveTime = 0;
    float intensityCurveOffset = 0;
    LoopTimer timer;

    // Set by RenderGlobals.
    PointLightBucket lightBucket = PointLightBucket::NONE;
    bool hasBeenSetup = false;

    // Noted for the preview of effects; the light doesn't depend on it.
    std::optional<float> previewTime;
    void Simulate(float time) { previewTime = time; }

    void Setup();    // takes a slot, unless it has had one
    void Evaluate(); // one frame further
    void ResetTimers();

    template <class F> static void Fields(F& f)
    {
        f("currentColor", &PointLightController::currentColor);
        f("gradient", &PointLightController::gradient);
        f("currentIntensity", &PointLightController::currentIntensity);
        f("nominalIntensity", &PointLightController::nominalIntensity);
        f("multiplier", &PointLightController::multiplier);
        f("loopMode", &PointLightController::loopMode);
        f("intensityCurve", &PointLightController::intensityCurve);
        f("useIntensityCurve", &PointLightController::useIntensityCurve);
        f("intensityCurveTime", &PointLightController::intensityCurveTime);
        f("intensityCurveOffset", &PointLightController::intensityCurveOffset);
        f("intensityTime", &PointLightController::intensityTime);
        f("updateLight", &PointLightController::updateLight);
    }

protected:
    void Begin();

private:
    void OnUpdate() override;
    void OnDestroy() override;
    virtual void TakeSlot(RenderGlobals& globals) = 0;
};

// Of effects and units; five shine at a time.
class CharacterPointLightController : public PointLightController
{
    void OnCreate() override { Begin(); }
    void TakeSlot(RenderGlobals& globals) override;
};

// Of the level; three shine at a time.
class EnvironmentPointLightController : public PointLightController
{
    void OnStart() override { Begin(); }
    void TakeSlot(RenderGlobals& globals) override;
};
