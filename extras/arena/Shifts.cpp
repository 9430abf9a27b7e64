/*
 * Moves or scales an object over time: the base class turns frame time into a progress from 0 to
 * 1, and the derived classes set the transform from it in UpdateAction. A ShiftRoot has to start
 * before a converting ShiftPosition is initialized, because Init copies the scale.
 */
#include "extras/arena/Shifts.h"

#include "canvas/Canvas.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"

namespace Krel {

static const Engine::ComponentClasses<ShiftBase, ShiftPosition, ShiftScale, ShiftRoot> shiftClasses;

void ShiftBase::OnStart()
{
    InitOnce();
    if (playOnStart && playCount == 0)
        Activate();
}

void ShiftBase::InitOnce()
{
    if (!std::exchange(isInitialized, true))
        Init();
}

void ShiftBase::Activate()
{
    InitOnce();
    lifeTimer = 0;
    ++playCount;
    isPlaying = true;
}

void ShiftBase::OnUpdate()
{
    if (!isPlaying)
        return;
    UpdateAction(); // with the previous frame's progress
    lifeTimer += static_cast<float>(Engine::Clock::Instance().FrameTime());
    const float share = lifetime > 0 ? Engine::Clamp01(lifeTimer / lifetime) : 1;
    // On the way back, a quarter of the pass gives a progress of 0.75.
    progress = isReturning ? 1 - share : share;
    if (lifeTimer > lifetime)
        Deactivate();
}

void ShiftBase::Deactivate()
{
    isPlaying = false;
    // With `pingPong` alone, the first pass is followed by one pass back, and at a count of 2 it
    // ends. `loop` by itself keeps the direction.
    if (loop || (pingPong && playCount == 1)) {
        isReturning ^= pingPong;
        Activate();
    } else if (destroyAtLifetimeEnd) {
        Object().Destroy();
    }
}

void ShiftPosition::Init()
{
    from = useLocalPositionAsStart ? Object().Position() : Object().WorldPosition();
    screenScale = convertToScreenSpace ? ShiftRoot::rootScale : 1;
}

void ShiftPosition::UpdateAction()
{
    // For a canvas scaled by 0.01, rootScale is 100, and a delta of 50 becomes 0.5 world units.
    const glm::vec3 place = from + delta / screenScale * Progress();
    if (convertToScreenSpace)
        Object().SetWorldPosition(place);
    else
        Object().SetPosition(place);
}

void ShiftScale::UpdateAction()
{
    Object().SetScale(Engine::Lerp(from, to, Progress()));
}

void ShiftRoot::OnStart()
{
    if (Object().Get<Engine::Canvas>() && Object().WorldScale().x > 0)
        rootScale = 1 / Object().WorldScale().x;
}

} // namespace Krel
