/*
 * Runs work on pool threads and returns each result to the server's thread.
 */
#include "server/Worker.h"

#include <boost/asio/post.hpp>

namespace Tzor::Server {

void Worker::Do(Work work)
{
    // Counted before it is queued, so that IsIdle can't overlook it.
    ++openPieces;
    boost::asio::post(threads, [this, work = std::move(work)]() mutable {
        Finish finish = work();
        post([this, work = std::move(work), finish = std::move(finish)] { // the server's thread destroys both functions
            schedule.Run();
            finish();
            --openPieces;
        });
    });
}

} // namespace Tzor::Server
