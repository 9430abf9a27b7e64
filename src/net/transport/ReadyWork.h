#pragma once

namespace boost::asio {
class io_context;
}

namespace Tzor::Client {

// Returns once the thread that runs the context has sent what was posted to it, and has handled what its sockets hold.
// For tests with a replaced clock, which would otherwise run on while that thread waits for a processor.
void AwaitReadyWork(boost::asio::io_context& context);

} // namespace Tzor::Client
