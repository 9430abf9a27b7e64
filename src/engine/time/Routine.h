#pragma once
// Long sequences, written as functions that wait in between:
//
//     Engine::Routine Chest::Open(double delay)
//     {
//         co_await Seconds(delay);
//         lid.Get()->Play();
//         co_await Until([this] { return lid.Get()->IsDone(); });
//         co_await ShowDrops();  // another routine, run in place
//     }
//     RoutineHandle opening = StartRoutine(Open(0.5));
//
// A routine belongs to the component that starts it. It runs at once up to its first wait. When it is stopped, or when
// the component or its object is destroyed or deactivated, it ends at its current wait, and its local variables are
// destroyed. What it throws is logged and ends it.
//
// A routine's parameters are taken by value, since the caller's variables are gone after the first wait. For the same
// reason a capturing lambda can't be one.

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

namespace Engine {

class Component;
class RoutineRun;

// When in the frame a waiting routine goes on.
enum class RoutineStep
{
    UPDATE, // after the updates of the next frame, at the earliest
    FIXED_STEP,
    END_OF_FRAME,
};

class [[nodiscard]] Routine
{
public:
    struct promise_type
    {
        RoutineRun* run = nullptr;
        std::coroutine_handle<> caller; // the routine that awaits this one
        std::exception_ptr failure;

        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { failure = std::current_exception(); }

        struct ReturnToCaller
        {
            bool await_ready() noexcept { return false; }
            void await_suspend(std::coroutine_handle<promise_type> ended) noexcept;
            void await_resume() noexcept {}
        };
        ReturnToCaller final_suspend() noexcept { return {}; }
    };

    Routine(Routine&& other) noexcept : frame(std::exchange(other.frame, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept
    {
        std::swap(frame, other.frame);
        return *this;
    }
    ~Routine()
    {
        if (frame)
            frame.destroy();
    }

    // A routine that another routine awaits runs as a part of the other.
    bool await_ready() const { return !frame || frame.done(); }
    void await_suspend(std::coroutine_handle<promise_type> caller);
    void await_resume() const { RethrowFailure(); }

private:
    friend class RoutineRun;

    explicit Routine(std::coroutine_handle<promise_type> frame) : frame(frame) {}
    void RethrowFailure() const;

    std::coroutine_handle<promise_type> frame;
};

// Has constructors, like everything here that is awaited: g++ 12 destroys an awaited aggregate twice.
class [[nodiscard]] Wait
{
public:
    // The wait ends at the first `step` at which the condition holds; without a condition, at the next `step`.
    explicit Wait(RoutineStep step, std::function<bool()> isOver = {}) : step(step), isOver(std::move(isOver)) {}

    // Doesn't wait at all if the condition already holds. Beware: in a loop, that can run for ever.
    static Wait IfNot(std::function<bool()> condition);

    bool await_ready() const { return isNeedless; }
    void await_suspend(std::coroutine_handle<Routine::promise_type> waiting);
    void await_resume() const {}

private:
    friend class RoutineRun;

    RoutineStep step;
    std::function<bool()> isOver;
    bool isNeedless = false;
};

Wait NextFrame();
Wait NextFixedStep();
Wait EndOfFrame();
Wait Seconds(double gameTime);               // in scaled time; ends in the next frame at the earliest
Wait RealSeconds(double realTime);           // goes on while the game is paused
Wait Until(std::function<bool()> condition); // checked once a frame, from the next one on

// A started routine. Dropping the handle changes nothing.
class RoutineHandle
{
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::weak_ptr<RoutineRun> run) : run(std::move(run)) {}

    bool IsRunning() const;
    void Stop() const; // a routine that stops itself ends at its next wait

private:
    std::weak_ptr<RoutineRun> run;
};

// Waits until the routine has ended or been stopped, and not at all if that has already happened.
Wait operator co_await(RoutineHandle routine);

} // namespace Engine
