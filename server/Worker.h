#pragma once
// Does long work on threads of its own, so that the server goes on answering meanwhile. An endpoint uses it by
// returning Reply::After.

#include "server/Schedule.h"

#include <boost/asio/thread_pool.hpp>

#include <atomic>
#include <functional>

namespace Tzor::Server {

class Worker
{
public:
    using Finish = std::function<void()>; // runs on the server's thread
    using Work = std::function<Finish()>; // runs on a worker's thread; must own all that it uses, and mustn't throw

    explicit Worker(Schedule& schedule) : schedule(schedule) {}

    std::function<void(Finish)> post; // runs a Finish on the server's thread; set before the first work

    // Pieces of work begin in the order of these calls. Those that are unfinished when the server ends are dropped. As
    // with requests, actions that are due come before the Finish: at midnight, the old day must be settled first.
    void Do(Work work);
    bool IsIdle() const { return openPieces == 0; } // may be called on any thread

private:
    Schedule& schedule;
    std::atomic<int> openPieces = 0;
    boost::asio::thread_pool threads{2}; // one long piece doesn't hold up all others
};

} // namespace Tzor::Server
