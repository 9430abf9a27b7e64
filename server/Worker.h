#pragma once
// Does what takes long on threads of its own, so that the server goes on answering meanwhile. An endpoint asks for it
// by its reply (Reply::After).

#include <boost/asio/thread_pool.hpp>

#include <atomic>
#include <functional>

namespace Tzor::Server {

class Worker
{
public:
    using Finish = std::function<void()>; // on the server's thread
    using Work = std::function<Finish()>; // on one of the worker's; holds copies of all that it needs, and can't throw

    std::function<void(Finish)> post; // brings what is left to do to the server's thread; set before the first work

    // Pieces of work begin in the order of these calls. What hasn't ended when the server does is dropped.
    void Do(Work work);
    bool IsIdle() const { return openPieces == 0; } // on any thread

private:
    std::atomic<int> openPieces = 0;
    boost::asio::thread_pool threads{2}; // one long piece doesn't hold up all others
};

} // namespace Tzor::Server
