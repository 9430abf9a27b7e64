#include "server/Worker.h"

#include <boost/asio/post.hpp>

namespace Tzor::Server {

void Worker::Do(Work work)
{
    ++openPieces;
    boost::asio::post(threads, [this, work = std::move(work)] {
        post([this, finish = work()] {
            finish();
            --openPieces;
        });
    });
}

} // namespace Tzor::Server
