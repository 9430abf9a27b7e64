#pragma once
// Spins and slides its object for as long as it is enabled, for the scenery of other games; in this game clips and
// RotateTween (render/scenery/RotateTween.h) move the scenery. Both motions are on by default, so an object that should
// only spin needs `useTranslation: false`.

#include "animation/Curve.h"
#include "engine/scene/Codecs.h"
#include "engine/scene/Component.h"

class TransformHelper : public Engine::Component
{
public:
    enum class RotationType
    {
        SIMPLE, // at a steady rate about its own axes
        FANCY,  // from the start angles to the end angles, by the curve
    };

    // What a curve's time does when it reaches 1.
    enum class LoopMode
    {
        LOOP,
        ONCE, // back to 0, and stays there
        PINGPONG,
        CLAMPATEND,
    };

    bool useRotation = true;
    RotationType currentRotationType = RotationType::SIMPLE;
    glm::vec3 startRotationVector{0};
    glm::vec3 rotationRate{0}; // degrees a second
    glm::vec3 endRotationVector{0};
    Engine::Curve fancyRotationCurve = Engine::Curve::Constant(0);
    LoopMode curveWrapMode = LoopMode::LOOP;
    float rotationTime = 1; // seconds of one pass

    bool useTranslation = true;
    glm::vec3 startTranslation{0};
    glm::vec3 endTranslation{0};
    Engine::Curve translationCurve = Engine::Curve::Constant(0);
    LoopMode translateWrapMode = LoopMode::LOOP;
    float translateTime = 1;

    void Refresh(); // starts again from the beginning

    template <class F> static void Fields(F& f)
    {
        f("useRotation", &TransformHelper::useRotation);
        f("currentRotationType", &TransformHelper::currentRotationType);
        f("startRotationVector", &TransformHelper::startRotationVector);
        f("rotationRate", &TransformHelper::rotationRate);
        f("endRotationVector", &TransformHelper::endRotationVector);
        f("fancyRotationCurve", &TransformHelper::fancyRotationCurve);
        f("curveWrapMode", &TransformHelper::curveWrapMode);
        f("rotationTime", &TransformHelper::rotationTime);
        f("useTranslation", &TransformHelper::useTranslation);
        f("startTranslation", &TransformHelper::startTranslation);
        f("endTranslation", &TransformHelper::endTranslation);
        f("translationCurve", &TransformHelper::translationCurve);
        f("translateWrapMode", &TransformHelper::translateWrapMode);
        f("translateTime", &TransformHelper::translateTime);
        f.Method("Refresh", &TransformHelper::Refresh);
    }

private:
    // The time of a curve, from 0 to 1.
    struct CurveTimer
    {
        float time = 0;
        bool runs = true;
        bool isForward = true;

        void Advance(float seconds, float passSeconds, LoopMode mode);
    };

    void OnStart() override { Refresh(); }
    void OnUpdate() override;

    CurveTimer rotationTimer;
    CurveTimer translationTimer;
};

JSON_ENUM(TransformHelper::RotationType, SIMPLE, FANCY)
JSON_ENUM(TransformHelper::LoopMode, LOOP, ONCE, PINGPONG, CLAMPATEND)
