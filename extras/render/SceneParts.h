#pragma once
// Components and an asset that only the scenes of our other games have.

#include "animation/Curve.h"
#include "animation/Gradient.h"
#include "engine/Asset.h"
#include "engine/scene/Codecs.h"
#include "engine/scene/SceneObject.h"
#include "render/lights/LoopMode.h"

// Moves its object from where it starts to a position in the world, and turns it between two angles. With a
// `translationTime` of 3 the movement takes 9 seconds, since its curve is read from 0 to 3 at a third of normal speed.
// The same goes for `rotationTime`.
class LinearCurveAnimator : public Engine::Component
{
public:
    LoopMode loopMode = LoopMode::NONE;
    bool useTranslation = true;
    glm::vec3 endPosition{0};
    Engine::Curve translationCurve = Engine::Curve::Linear(0, 0, 1, 1);
    float translationTime = 1;
    bool useRotation = false;
    glm::vec3 startRotation{0}; // Euler angles in degrees
    glm::vec3 endRotation{0};
    Engine::Curve rotationCurve = Engine::Curve::Linear(0, 0, 1, 1);
    float rotationTime = 1;

    template <class F> static void Fields(F& f)
    {
        f("loopMode", &LinearCurveAnimator::loopMode);
        f("useTranslation", &LinearCurveAnimator::useTranslation);
        f("endPosition", &LinearCurveAnimator::endPosition);
        f("translationCurve", &LinearCurveAnimator::translationCurve);
        f("translationTime", &LinearCurveAnimator::translationTime);
        f("useRotation", &LinearCurveAnimator::useRotation);
        f("startRotation", &LinearCurveAnimator::startRotation);
        f("endRotation", &LinearCurveAnimator::endRotation);
        f("rotationCurve", &LinearCurveAnimator::rotationCurve);
        f("rotationTime", &LinearCurveAnimator::rotationTime);
    }

private:
    void OnStart() override;
    void OnUpdate() override;
    float Progress(const Engine::Curve& curve, LoopTimer& timer, float length) const;

    glm::vec3 startPosition{0};
    LoopTimer translationTimer;
    LoopTimer rotationTimer;
};

// Keeps its object when the scene is left. Only works on a root object.
class Persistent : public Engine::Component
{
    void OnCreate() override { Object().keptAcrossScenes = true; }
};

// A gradient as an asset of its own: NAME.gradient.yaml.
struct GradientContainer : Engine::Asset
{
    static constexpr std::string_view KIND = "gradient";

    Engine::Gradient colorGradient;

    // For editors, which work on copies.
    static Engine::Gradient DeepCopy(const Engine::Gradient& gradient) { return gradient; }
    Engine::Gradient GradientField(const Engine::Gradient& source) { return colorGradient = source; }

    template <class F> static void Fields(F& f) { f("colorGradient", &GradientContainer::colorGradient); }
};

// Holds numbers for content. No code uses them.
class HSV : public Engine::Component
{
public:
    float hue = 0;
    float sat = 0;
    float value = 0;
    bool updateShader = false;

    template <class F> static void Fields(F& f)
    {
        f("hue", &HSV::hue);
        f("sat", &HSV::sat);
        f("value", &HSV::value);
        f("updateShader", &HSV::updateShader);
    }
};
