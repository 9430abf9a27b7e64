#pragma once

namespace boost::asio {
class io_context;
}

namespace Tzor::Client {

// Returns once the context's thread has run all posted work and handled what its sockets hold. For tests with a
// replaced clock: the clock would otherwise run ahead while that thread waits for a processor.
void AwaitReadyWork(boost::asio::io_context& context);

} // namespace Tzor::Client
