#pragma once
// Callbacks after some game time, and arithmetic on percentages and places, for other games of the house. This one
// waits in routines of its own.
//
// The callbacks belong to a component that can take them with it: they never run once that is destroyed or its object
// deactivated. Without a component a hidden object that outlives all scenes carries them. Main thread only, but for the
// arithmetic.

#include "engine/scene/Handle.h"
#include "engine/time/Routine.h"

#include <fmt/format.h>
#include <glm/vec3.hpp>

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

namespace Engine {
class Component;
class SceneObject;
} // namespace Engine

namespace Quax {

class GameplayUtility
{
public:
    // Makes the hidden object, if there is none yet; the first callback without a component does so too.
    static void Initialize();

    static Engine::RoutineHandle Delay(Engine::Component* host, double delaySeconds, std::function<void()> callback);
    static Engine::RoutineHandle Delay(Engine::Component* host, Engine::Wait wait, std::function<void()> callback);

    // Calls back at once and then after each interval, as long as the duration lasts; then completes. In seconds.
    static Engine::RoutineHandle DelayInterval(Engine::Component* host, double duration, double interval,
                                               std::function<void()> callback, std::function<void()> complete);

    // Calls back once the objects are at most this far apart, or one of them is gone.
    static Engine::RoutineHandle WaitUntilNear(Engine::Component* host, Engine::SceneObject* source,
                                               Engine::SceneObject* target, float threshold,
                                               std::function<void()> callback);

    static float RoundToDecimalPlaces(float value, int decimalPlaces); // halves to the even neighbour
    static float IntPercentToFloat(int percent) { return RoundToDecimalPlaces(static_cast<float>(percent) / 100, 3); }
    static int IntPercentMod(int a, int percent);    // so many percent of a, rounded towards 0
    static int IntPercentDivision(int a, int denom); // how many percent of denom a is, likewise; 0 for a denom of 0
    static int IntSign(int a) { return (a > 0) - (a < 0); }

    static glm::vec3 GetPositionDelta(const glm::vec3& a, const glm::vec3& b) { return b - a; }
    static float GetPositionDistance(const glm::vec3& a, const glm::vec3& b);
    static glm::vec3 GetTargetDirection(const glm::vec3& a, const glm::vec3& b); // of length 1, or 0 in one place

    // On the way from start to end, as far as the curve says for this time.
    static glm::vec3 GetMoveFromCurve(const glm::vec3& start, const glm::vec3& end, float time,
                                      const std::function<float(float)>& curve);

    // One frame's step towards a target that may itself move: quick at first, then slower, never beyond it. It takes
    // about the given seconds; the velocity is carried from frame to frame.
    static glm::vec3 GetMoveFromFrame(const glm::vec3& current, const glm::vec3& target, float seconds,
                                      glm::vec3& velocity);

    // The value for an evolution: -1 has the first one, and those past the end have the last. The fallback if the list
    // is empty.
    template <class T> static T ValueFromListByIndex(int evo, const std::vector<T>& list, const T& fallback)
    {
        return list.empty() ? fallback : list[std::min<size_t>(std::max(evo, 0), list.size() - 1)];
    }

    template <class T> static std::string Stringify(const std::vector<T>& list)
    {
        std::string text;
        for (const T& value : list)
            text += fmt::format("{}{}", text.empty() ? "" : ", ", value);
        return text;
    }

private:
    static Engine::Component& HostOr(Engine::Component* host);

    static inline Engine::Handle<Engine::Component> proxy;
};

} // namespace Quax
