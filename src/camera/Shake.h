#pragma once
// Shakes the battle camera. Belongs on the rig, which adds the offset to the camera's position. The offset moves from
// one random point to the next, each nearer to the centre than the last. It follows real time, so it goes on during a
// pause.

#include "engine/Math.h"
#include "engine/scene/Component.h"

class Shake : public Engine::Component
{
public:
    bool normalizeShake = true;   // whether points lie at the full amplitude of their cycle, not at random distances
    bool squarePercent = false;   // whether the camera speeds up on its way to each point
    bool returnToCentre = false;  // whether each cycle goes out and back; there are then half as many cycles
    bool decayTime = true;        // whether cycles grow shorter as the shake dies away
    float decayTimeFactor = 0.1f; // how strongly the decay shortens them
    float timeScale = 1;          // a factor on the length of a cycle

    // Starts a new shake. A cycle takes 12 / shakeSpeed seconds, and there is at least one. Each cycle has `decay`
    // times the amplitude of the one before. With a speed of 0 or less nothing shakes.
    void ApplyShake(float totalShakes, float decay, float shakeSpeed, const glm::vec3& shakeAmplitude);
    void StopShake() { isShaking = false; }
    bool IsShaking() const { return isShaking; }

    const glm::vec3& FinalPos() const { return finalPos; } // only valid while it shakes

    template <class F> static void Fields(F& f)
    {
        f("normalizeShake", &Shake::normalizeShake);
        f("squarePercent", &Shake::squarePercent);
        f("returnToCentre", &Shake::returnToCentre);
        f("decayTime", &Shake::decayTime);
        f("decayTimeFactor", &Shake::decayTimeFactor);
        f("timeScale", &Shake::timeScale);
    }

private:
    void OnLateUpdate() override;
    void ChooseNextPoint();

    bool isShaking = false;
    bool needsPoint = true;
    glm::vec3 amplitude{0}; // the amplitude of the current cycle
    glm::vec3 from{0};
    glm::vec3 to{0};
    glm::vec3 finalPos{0};
    float decayRate = 0.5f;
    float cyclesLeft = 0;
    double lastTime = 0;
    float cycleLength = 0; // seconds
    float cycleTime = 0;
};
