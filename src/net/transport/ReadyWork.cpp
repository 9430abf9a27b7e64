#include "net/transport/ReadyWork.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>

#include <future>

namespace Tzor::Client {

namespace {

// The sockets are polled between two turns. Reading a message and writing its answer take a few each.
constexpr int READY_WORK_TURNS = 8;

void TakeTurns(boost::asio::io_context& context, int turns, std::promise<void> done)
{
    if (turns == 0)
        return done.set_value();
    boost::asio::post(context, [&context, turns, done = std::move(done)]() mutable {
        TakeTurns(context, turns - 1, std::move(done));
    });
}

} // namespace

void AwaitReadyWork(boost::asio::io_context& context)
{
    std::promise<void> done;
    const std::future<void> end = done.get_future();
    TakeTurns(context, READY_WORK_TURNS, std::move(done));
    end.wait();
}

} // namespace Tzor::Client
