#pragma once
// The answer of an asynchronous call, for a routine that waits for it. Pass it as the callback:
//
//     Awaited<Error, std::string> guest;
//     users.CreateGuestAccount(guest);
//     const auto [error, token] = co_await guest;
//
// Awaited<> waits for a callback without arguments, such as the end of a motion. Copies stand for the same answer. An
// answer that comes after the routine was stopped is ignored, so it can't disturb a routine that was restarted. Main
// thread only.

#include "engine/time/Routine.h"

#include <memory>
#include <optional>
#include <tuple>

namespace Engine {

template <class... Values> class Awaited
{
public:
    Awaited() : answer(std::make_shared<std::optional<std::tuple<Values...>>>()) {}

    void operator()(const Values&... values) const { answer->emplace(values...); }

    bool IsThere() const { return answer->has_value(); }

    bool await_ready() const { return IsThere(); }
    void await_suspend(std::coroutine_handle<Routine::promise_type> waiting) const
    {
        Until([answer = answer] { return answer->has_value(); }).await_suspend(waiting);
    }
    std::tuple<Values...> await_resume() const { return **answer; }

private:
    std::shared_ptr<std::optional<std::tuple<Values...>>> answer;
};

} // namespace Engine
