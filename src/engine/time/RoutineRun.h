#pragma once
// A started routine with all routines that it awaits, as the frame loop sees it.

#include "engine/scene/Handle.h"
#include "engine/time/Routine.h"

#include <optional>

namespace Engine {

class RoutineRun
{
public:
    RoutineRun(Component& owner, Routine routine);

    Component* Owner() const { return owner.Get(); }
    bool HasEnded() const { return ended; }

    void Resume(); // up to the next wait
    void ResumeIfDue(RoutineStep step);
    void Stop();

private:
    friend class Routine;
    friend class Wait;

    bool IsWaitOver();
    void End();

    Handle<Component> owner;
    Routine routine;
    std::coroutine_handle<> next; // what Resume goes on with
    std::optional<Wait> wait;
    uint64_t waitingSince = 0; // number of the frame in which the wait began
    bool running = false;
    bool ended = false;
};

} // namespace Engine
