#pragma once
// Drops a new unit, slightly stretched, to its position. Advances by the battle's ticks. The component removes itself
// when the unit lands.

#include "engine/Math.h"
#include "engine/scene/Component.h"

#include <functional>

class QuickLerp final : public Engine::Component
{
public:
    // The unit falls from `ypos` above the target in `dT` seconds. The units of a horde each wait a little first. The
    // callback runs once, on landing, and not at all if the object is destroyed before that.
    void Initialize(const glm::vec3& target, float dT, float ypos, bool isHorde, std::function<void()> callback);
    void UpdateTicks(float dt);
    void FlightFinished();

private:
    void OnCreate() override;

    glm::vec3 startPos{0, 0, 0};
    glm::vec3 targetPos{0, 0, 0};
    glm::vec3 originalScale{1, 1, 1};
    std::function<void()> cb;
    bool initialized = false;
    float currentFlightTime = 0;
    float dropTime = 0;
    float randomDelay = 0;
    float delayTimer = 0;
};
