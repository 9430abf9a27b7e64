#pragma once
// Documents of the content network. Each is fetched once and then kept on the device, by its address. Only the eight
// documents used last are kept. Lives for the whole run; main thread only.
//
// A document is kept only if its reader accepts it, so that an error page or half a file can't stay for good. A
// document that can't be stored is used all the same. The title screen shows the progress of a download.

#include "engine/scene/Handle.h"
#include "model/Response.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace boost::asio {
class thread_pool;
}

namespace Tzor::Client {
class HttpClient;
class NetworkThread;
} // namespace Tzor::Client

namespace Krel {

class CachedDownload : public Engine::Tracked
{
public:
    enum class Outcome
    {
        READ,
        UNREACHABLE, // no connection, or a server that fails
        REFUSED,     // the file isn't there or is no good: it couldn't be unpacked, or the reader refused it
    };

    // Reads the unpacked document, on the worker thread. Returns false to refuse the document. May be called twice: for
    // the stored document and, when that is refused, for a new one.
    using Reader = std::function<bool(const std::string& document)>;
    using Callback = std::function<void(Outcome outcome)>;
    using Progress = std::function<void(int64_t received, int64_t total)>; // total is 0 while unknown

    // How a document is fetched: answers once, on the main thread.
    using Fetched = std::function<void(const std::optional<Tzor::Client::ResponseError>& error,
                                       const std::shared_ptr<const Tzor::Client::HttpResponse>& response)>;
    using Fetch = std::function<void(const std::string& url, Progress progress, Fetched fetched)>;

    static Fetch FetchOver(Tzor::Client::NetworkThread& network, Tzor::Client::HttpClient& http);

    CachedDownload(std::filesystem::path folder, Fetch fetch);
    ~CachedDownload() override; // waits for the reader that is running

    // Calls back exactly once, on the main thread and never before it returns.
    void Load(const std::string& url, Reader reader, Callback callback);

    std::filesystem::path CachePath(std::string_view url) const;

    // Returns once all documents that have arrived are read and stored. For tests with a replaced clock, which would
    // otherwise run on meanwhile.
    void AwaitWorker();

private:
    struct Document;

    void Download(std::shared_ptr<Document> document);
    void Read(std::shared_ptr<Document> document, std::shared_ptr<const Tzor::Client::HttpResponse> response);

    const std::filesystem::path folder;
    const Fetch fetch;
    bool hasNewWork = false;                                // something was queued since the last AwaitWorker
    const std::unique_ptr<boost::asio::thread_pool> worker; // one thread, so documents are stored one at a time
};

} // namespace Krel
