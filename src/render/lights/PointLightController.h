#pragma once
// A light around its object, whose colour and strength may follow curves. It takes a slot of RenderGlobals when it
// begins. It is dark if there was no RenderGlobals then, or once a newer light has taken the slot. Templates use
// CharacterPointLightController and EnvironmentPointLightController.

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
    Engine::Gradient gradient; // the colours of one cycle
    float currentIntensity = 1;
    float nominalIntensity = 1; // the intensity where the curve is 1
    float multiplier = 1;       // the light reaches 4 * multiplier units
    LoopMode loopMode = LoopMode::NONE;
    Engine::Curve intensityCurve = Engine::Curve::Constant(1, 1, 1);
    bool useIntensityCurve = true;
    float intensityTime = 1; // seconds that a cycle takes
    bool updateLight = true; // false: the intensity stays as it is

    // The part of the intensity curve that a cycle runs through: its length and its beginning on the curve's time axis.
    // ResetTimers takes both from the curve's keys. While the length is 0, the intensity doesn't change.
    float intensityCurveTime = 0;
    float intensityCurveOffset = 0;
    LoopTimer timer;

    // `lightBucket` is NONE while the light has no slot. Setup takes one only while `hasBeenSetup` is false.
    PointLightBucket lightBucket = PointLightBucket::NONE;
    bool hasBeenSetup = false;

    // For previews of effects. The light itself ignores it.
    std::optional<float> previewTime;
    void Simulate(float time) { previewTime = time; }

    void Setup();    // takes a slot, unless `hasBeenSetup` is true
    void Evaluate(); // advances the light by one frame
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

// A light of effects and units. At most five of them shine at a time.
class CharacterPointLightController : public PointLightController
{
    void OnCreate() override { Begin(); }
    void TakeSlot(RenderGlobals& globals) override;
};

// A light of the level. At most three of them shine at a time.
class EnvironmentPointLightController : public PointLightController
{
    void OnStart() override { Begin(); }
    void TakeSlot(RenderGlobals& globals) override;
};
