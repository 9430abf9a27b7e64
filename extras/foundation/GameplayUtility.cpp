/*
 * Runs callbacks later, by starting coroutines on a component, and offers small calculations for
 * numbers and movement. Callers may pass a component as host; without one, the routine runs on a
 * shared proxy object that is created on first use. The calculations keep no state of their own,
 * but GetMoveFromFrame reads the frame time from the clock and hands the velocity back to the
 * caller for the next frame.
 */
#include "extras/foundation/GameplayUtility.h"

#include "engine/scene/World.h"
#include "engine/time/Clock.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <utility>

namespace Quax {

namespace {

Engine::Routine CallAfter(Engine::Wait wait, std::function<void()> callback)
{
    co_await wait;
    if (callback)
        callback();
}

// The handles are checked again each frame because either object may go away during the wait. The
// loop then ends and the callback is still called, so it can't assume that both objects exist. All
// parameters are taken by value, since the coroutine outlives the call that starts it.
Engine::Routine CallWhenNear(Engine::Handle<Engine::SceneObject> source, Engine::Handle<Engine::SceneObject> target,
                             float threshold, std::function<void()> callback)
{
    while (source && target && glm::distance(source.Get()->WorldPosition(), target.Get()->WorldPosition()) > threshold)
        co_await Engine::NextFrame();
    if (callback)
        callback();
}

} // namespace

void GameplayUtility::Initialize()
{
    if (proxy)
        return;
    Engine::SceneObject& object = Engine::World::Instance().Create("GameplayUtilProxy");
    // Without this, a scene change would take the proxy with it, and the routines waiting on it.
    object.keptAcrossScenes = true;
    proxy = &object.Add<Engine::Component>();
}

Engine::Component& GameplayUtility::HostOr(Engine::Component* host)
{
    if (host)
        return *host;
    Initialize();
    return *proxy.Get();
}

Engine::RoutineHandle GameplayUtility::Delay(Engine::Component* host, double delaySeconds,
                                             std::function<void()> callback)
{
    return Delay(host, Engine::Seconds(delaySeconds), std::move(callback));
}

Engine::RoutineHandle GameplayUtility::Delay(Engine::Component* host, Engine::Wait wait, std::function<void()> callback)
{
    return HostOr(host).StartRoutine(CallAfter(std::move(wait), std::move(callback)));
}

static Engine::Routine CallAgainAndAgain(double duration, double interval, std::function<void()> callback,
                                         std::function<void()> complete)
{
    constexpr double SHORTEST = 0.001; // an interval of 0 would loop forever
    // The callback runs at the start of each interval and the last wait is cut short. A duration
    // of 1 with an interval of 0.4 calls at about 0, 0.4 and 0.8, then completes at about 1. With
    // a duration of 0, only complete is called. Unlike in CallAfter, both functions must be set.
    for (double passed = 0; passed < duration; passed += std::max(interval, SHORTEST)) {
        callback();
        co_await Engine::Seconds(std::min(std::max(interval, SHORTEST), duration - passed));
    }
    complete();
}

Engine::RoutineHandle GameplayUtility::DelayInterval(Engine::Component* host, double duration, double interval,
                                                     std::function<void()> callback, std::function<void()> complete)
{
    return HostOr(host).StartRoutine(CallAgainAndAgain(duration, interval, std::move(callback), std::move(complete)));
}

Engine::RoutineHandle GameplayUtility::WaitUntilNear(Engine::Component* host, Engine::SceneObject* source,
                                                     Engine::SceneObject* target, float threshold,
                                                     std::function<void()> callback)
{
    return HostOr(host).StartRoutine(CallWhenNear(source, target, threshold, std::move(callback)));
}

float GameplayUtility::RoundToDecimalPlaces(float value, int decimalPlaces)
{
    const float scale = std::pow(10.0f, static_cast<float>(decimalPlaces));
    // In the default rounding mode a half goes to the even neighbour: 0.125 to two places becomes
    // 12.5, then 12, then 0.12.
    return std::nearbyint(value * scale) / scale;
}

int GameplayUtility::IntPercentMod(int a, int percent)
{
    // The product is formed in 64 bits because it can exceed an int. The division drops the
    // fraction: 50 percent of 7 is 3, and of -7 it is -3.
    return static_cast<int>(int64_t(a) * percent / 100);
}

int GameplayUtility::IntPercentDivision(int a, int denom)
{
    return denom == 0 ? 0 : static_cast<int>(int64_t(a) * 100 / denom);
}

float GameplayUtility::GetPositionDistance(const glm::vec3& a, const glm::vec3& b)
{
    return glm::distance(a, b);
}

glm::vec3 GameplayUtility::GetTargetDirection(const glm::vec3& a, const glm::vec3& b)
{
    const float distance = glm::distance(a, b);
    // Two equal points have no direction; the check avoids a division by 0.
    return distance > 0 ? (b - a) / distance : glm::vec3(0);
}

glm::vec3 GameplayUtility::GetMoveFromCurve(const glm::vec3& start, const glm::vec3& end, float time,
                                            const std::function<float(float)>& curve)
{
    // The curve's value isn't limited: 0.5 is halfway, and above 1 the result lies beyond end.
    return start + (end - start) * curve(time);
}

// A critically damped spring, solved exactly, so that the movement doesn't depend on the frame rate.
glm::vec3 GameplayUtility::GetMoveFromFrame(const glm::vec3& current, const glm::vec3& target, float seconds,
                                            glm::vec3& velocity)
{
    const auto frame = static_cast<float>(Engine::Clock::Instance().FrameTime());
    // A smaller time makes a stiffer spring, and the lower limit avoids a division by 0. With 0.5
    // seconds the stiffness is 4; from an offset of 1 at rest, a frame of 0.25 seconds leaves an
    // offset of about 0.74.
    const float stiffness = 2 / std::max(seconds, 0.0001f);
    const float decay = std::exp(-stiffness * frame);
    const glm::vec3 offset = current - target;
    const glm::vec3 pull = velocity + offset * stiffness;
    const glm::vec3 next = (offset + pull * frame) * decay;
    // The caller has to keep this velocity and pass it in again next frame, or the movement starts
    // from rest each time.
    velocity = (velocity - pull * (stiffness * frame)) * decay;
    // A negative product means that the step has crossed to the other side of the target.
    if (glm::dot(next, offset) >= 0)
        return target + next;
    velocity = glm::vec3(0); // or the next frames would run past the target
    return target;
}

} // namespace Quax
