/*
 * Runs one io_context on a thread of its own, from construction until the destructor's queued stop
 * takes effect. A std::exception thrown by posted work is logged, and the loop enters run() again.
 */
#include "net/transport/NetworkThread.h"

#include "engine/Log.h"

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>

namespace Tzor::Client {

NetworkThread::NetworkThread(std::string certificates)
    : certificates(std::move(certificates)), context(std::make_unique<boost::asio::io_context>(1))
{
    thread = std::thread([this] {
        // Without this guard, run() would return and stop the context as soon as the queue was
        // empty.
        const auto work = boost::asio::make_work_guard(*context);
        while (!context->stopped()) {
            try {
                context->run();
            } catch (const std::exception& error) {
                Engine::LogError("the network thread goes on after an error: {}", error.what());
            }
        }
    });
}

NetworkThread::~NetworkThread()
{
    // The stop is queued behind all earlier work, so that this work is finished first.
    Post([this] { context->stop(); });
    thread.join();
}

void NetworkThread::Post(std::function<void()> action)
{
    boost::asio::post(*context, std::move(action));
}

} // namespace Tzor::Client
