/*
 * Runs chains of coroutines that pause between frames. Awaiting another routine, awaiting a Wait
 * or ending leaves the coroutine to continue in the `next` of the RoutineRun that the whole chain
 * shares, and the loop in Resume picks it up there. A stored Wait stops that loop; ResumeIfDue
 * tests it at its step and starts the loop again. Once the run is stopped or nothing comes next,
 * End destroys the chain.
 */
#include "engine/time/Routine.h"

#include "engine/Log.h"
#include "engine/scene/Component.h"
#include "engine/time/Clock.h"
#include "engine/time/RoutineRun.h"

namespace Engine {

// No routine resumes another one directly: each only says which comes next, and RoutineRun::Resume goes on with that.
// So the stack stays flat, however many routines await one another.

void Routine::promise_type::ReturnToCaller::await_suspend(std::coroutine_handle<promise_type> ended) noexcept
{
    // The outermost routine has no caller, so `next` becomes null and Resume takes the run as
    // finished.
    ended.promise().run->next = ended.promise().caller;
}

void Routine::await_suspend(std::coroutine_handle<promise_type> caller)
{
    frame.promise().run = caller.promise().run;
    frame.promise().caller = caller;
    frame.promise().run->next = frame;
}

// An awaited routine passes its failure to the caller's co_await, where it can be caught; that of
// the outermost routine comes out in End.
void Routine::RethrowFailure() const
{
    if (frame && frame.promise().failure)
        std::rethrow_exception(frame.promise().failure);
}

void Wait::await_suspend(std::coroutine_handle<Routine::promise_type> waiting)
{
    RoutineRun& run = *waiting.promise().run;
    // Storing the wait is what stops Resume's loop; `next` then names the innermost routine, not
    // its callers.
    run.wait = std::move(*this);
    run.waitingSince = Clock::Instance().FrameCount();
    run.next = waiting;
}

Wait Wait::IfNot(std::function<bool()> condition)
{
    Wait wait = Until(std::move(condition));
    wait.isNeedless = wait.isOver();
    return wait;
}

Wait NextFrame()
{
    return Wait(RoutineStep::UPDATE);
}

Wait NextFixedStep()
{
    return Wait(RoutineStep::FIXED_STEP);
}

Wait EndOfFrame()
{
    return Wait(RoutineStep::END_OF_FRAME);
}

Wait Until(std::function<bool()> condition)
{
    return Wait(RoutineStep::UPDATE, std::move(condition));
}

Wait Seconds(double gameTime)
{
    // The end is fixed here, not at the co_await: called at 10 s, Seconds(0.5) is over once game
    // time reaches 10.5.
    return Until([end = Clock::Instance().GameTime() + gameTime] { return Clock::Instance().HasReached(end); });
}

Wait RealSeconds(double realTime)
{
    return Until(
        [end = Clock::Instance().RealTime() + realTime] { return Clock::Instance().RealTime() >= end - 1e-6; });
}

Wait operator co_await(RoutineHandle routine)
{
    return Wait::IfNot([routine = std::move(routine)] { return !routine.IsRunning(); });
}

bool RoutineHandle::IsRunning() const
{
    const auto living = run.lock();
    return living && !living->HasEnded();
}

void RoutineHandle::Stop() const
{
    if (const auto living = run.lock())
        living->Stop();
}

RoutineRun::RoutineRun(Component& owner, Routine started) : owner(&owner), routine(std::move(started))
{
    routine.frame.promise().run = this;
    next = routine.frame;
}

void RoutineRun::Resume()
{
    running = true;
    wait.reset();
    while (next && !wait && !ended)
        std::exchange(next, nullptr).resume();
    running = false;
    // Stop only sets `ended` while the routine runs, since a coroutine may be destroyed only when
    // it is suspended.
    if (ended || !next)
        End();
}

void RoutineRun::ResumeIfDue(RoutineStep step)
{
    if (ended || running || !wait || wait->step != step || !owner.Get() || !owner.Get()->Listens())
        return;
    // An UPDATE wait begun in frame 7 is first tested in frame 8; the other steps may end theirs
    // within frame 7.
    if (step == RoutineStep::UPDATE && waitingSince == Clock::Instance().FrameCount())
        return;
    if (IsWaitOver())
        Resume();
}

bool RoutineRun::IsWaitOver()
{
    if (!wait->isOver)
        return true;
    bool isOver = false;
    running = true; // the condition may stop this routine, which mustn't destroy the condition while it runs
    try {
        isOver = wait->isOver();
    } catch (const std::exception& error) {
        LogError("a routine's condition failed: {}", error.what());
        ended = true;
    }
    running = false;
    if (ended)
        End();
    return isOver && !ended;
}

void RoutineRun::Stop()
{
    ended = true;
    if (!running)
        End();
}

void RoutineRun::End()
{
    ended = true;
    next = nullptr;
    wait.reset();
    const Routine over = std::move(routine); // destroyed last, since that may run any code
    try {
        over.RethrowFailure();
    } catch (const std::exception& error) {
        LogError("a routine failed: {}", error.what());
    }
}

} // namespace Engine
