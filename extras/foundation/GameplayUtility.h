#pragma once
// Callbacks after some game time, and arithmetic on percentages and positions, for our other games. This game waits in
// routines.
//
// The callbacks belong to a component: they never run once it is destroyed or its object deactivated. Without a
// component they belong to a hidden object that outlives all scenes. Main thread only, except for the arithmetic.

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
    // Makes the hidden object for callbacks without a component. Otherwise the first such callback makes it.
    static void Initialize();

    static Engine::RoutineHandle Delay(Engine::Component* host, double delaySeconds, std::function<void()> callback);
    static Engine::RoutineHandle Delay(Engine::Component* host, Engine::Wait wait, std::function<void()> callback);

    // Calls `callback` at once, and again every `interval` seconds. Calls `complete` after `duration` seconds.
    static Engine::RoutineHandle DelayInterval(Engine::Component* host, double duration, double interval,
                                               std::function<void()> callback, std::function<void()> complete);

    // Calls back once the objects are at most `threshold` apart, or one of them is gone.
    static Engine::RoutineHandle WaitUntilNear(Engine::Component* host, Engine::SceneObject* source,
                                               Engine::SceneObject* target, float threshold,
                                               std::function<void()> callback);

    static float RoundToDecimalPlaces(float value, int decimalPlaces); // rounds halves to even
    static float IntPercentToFloat(int percent) { return RoundToDecimalPlaces(static_cast<float>(percent) / 100, 3); }
    static int IntPercentMod(int a, int percent);    // so many per cent of a, rounded towards 0
    static int IntPercentDivision(int a, int denom); // a in per cent of denom, rounded towards 0; 0 for denom 0
    static int IntSign(int a) { return (a > 0) - (a < 0); }

    static glm::vec3 GetPositionDelta(const glm::vec3& a, const glm::vec3& b) { return b - a; }
    static float GetPositionDistance(const glm::vec3& a, const glm::vec3& b);
    static glm::vec3 GetTargetDirection(const glm::vec3& a, const glm::vec3& b); // of length 1, or 0 if a is b

    // Blends from start to end by the share that the curve gives for this time.
    static glm::vec3 GetMoveFromCurve(const glm::vec3& start, const glm::vec3& end, float time,
                                      const std::function<float(float)>& curve);

    // One frame's step towards a target that may itself move: quick at first, then slower, never beyond it. It takes
    // about `seconds` in all. Pass the same `velocity` in every frame.
    static glm::vec3 GetMoveFromFrame(const glm::vec3& current, const glm::vec3& target, float seconds,
                                      glm::vec3& velocity);

    // The value for an evolution: the first for -1, the last for numbers past the end, and the fallback if the list is
    // empty.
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
