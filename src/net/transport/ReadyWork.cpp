#include "net/transport/ReadyWork.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>

#include <future>

namespace Tzor::Client {

// One task on the context's own thread does all work that is ready, so the caller waits for that thread only once.
void AwaitReadyWork(boost::asio::io_context& context)
{
    std::promise<void> done;
    const std::future<void> end = done.get_future();
    boost::asio::post(context, [&context, done = std::move(done)]() mutable {
        while (context.poll() > 0) {
        }
        done.set_value();
    });
    end.wait();
}

} // namespace Tzor::Client
