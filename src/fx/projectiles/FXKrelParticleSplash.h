#pragma once
// Turns a projectile into a volley. The particles of the first burst start close together, land spread over a wide
// disc, and quiver in the ground. Put it on a particle system in world space that a track of an FXProjectile shows.
// The component FXProjectileTest starts it, so the track needs no spawn event. Advances by the battle's ticks.

#include "particles/ParticleSystem.h"

class FXKrelParticleSplash final : public Engine::Component
{
public:
    float startRadius = 0;
    bool overrideFinalRadius = false; // false: the disc is as wide as the target's splash
    float finalRadiusOverride = 1;
    glm::vec3 rotationSpeed{0, 0, 0}; // degrees a second; only y is used

    bool canShake = true;
    int shakeProbability = 50; // how many per cent of the particles quiver
    float shakeAmplitude = 4;  // degrees to each side, times the seconds that are left of shakeTotalTime
    float shakeFrequency = 50;
    float shakeTotalTime = 1;
    float shakeTimeInterval = 1.f / 30; // seconds that each tick takes off shakeTotalTime

    void Initialize(Engine::SceneObject& flightPiece, const glm::vec3& target, float flightTime, float radius);
    void UpdateTicks(float dt);

    // The position `t` seconds after the start, on an arc from the ground below the source to finalPosition.
    glm::vec3 CalculatePosition(float t, const glm::vec3& finalPosition) const;

    template <class F> static void Fields(F& f)
    {
        using S = FXKrelParticleSplash;
        f("startRadius", &S::startRadius);
        f("overrideFinalRadius", &S::overrideFinalRadius);
        f("finalRadiusOverride", &S::finalRadiusOverride);
        f("rotationSpeed", &S::rotationSpeed);
        f("canShake", &S::canShake);
        f("shakeProbability", &S::shakeProbability);
        f("shakeAmplitude", &S::shakeAmplitude);
        f("shakeFrequency", &S::shakeFrequency);
        f("shakeTotalTime", &S::shakeTotalTime);
        f("shakeTimeInterval", &S::shakeTimeInterval);
    }

private:
    struct Arrow
    {
        glm::vec3 startOffset{0, 0, 0};
        glm::vec3 finalOffset{0, 0, 0};
        float yaw = 0;
        bool quivers = false;
    };

    void OnEnable() override;
    void OnDisable() override;

    Engine::Handle<Engine::ParticleSystem> system; // null until the flight has begun
    Engine::Handle<Engine::SceneObject> flight;
    std::vector<Arrow> arrows; // by the index of the particle
    glm::vec3 srcPosition{0, 0, 0};
    float totalTime = 0;
    float currentTime = 0;
    float shakeTime = 0;
};
