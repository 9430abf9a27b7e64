#pragma once
// The answer of an asynchronous call, for a routine that waits for it. Pass it as the callback:
//
//     Awaited<Error, std::string> guest;
//     users.CreateGuestAccount(guest);
//     const auto [error, token] = co_await guest;
//
// An answer that comes after the routine was stopped is ignored, so it can't disturb a routine that was restarted. Main
// thread only.

#include "engine/time/Routine.h"

#include <memory>
#include <optional>
#include <tuple>

namespace Tzor::Client {

template <class... Values> class Awaited
{
public:
    Awaited() : answer(std::make_shared<std::optional<std::tuple<Values...>>>()) {}

    void operator()(const Values&... values) const { answer->emplace(values...); }

    bool await_ready() const { return answer->has_value(); }
    void await_suspend(std::coroutine_handle<Engine::Routine::promise_type> waiting) const
    {
        Engine::Until([answer = answer] { return answer->has_value(); }).await_suspend(waiting);
    }
    std::tuple<Values...> await_resume() const { return **answer; }

private:
    std::shared_ptr<std::optional<std::tuple<Values...>>> answer;
};

} // namespace Tzor::Client
