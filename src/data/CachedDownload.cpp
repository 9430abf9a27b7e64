/*
 * Answers requests for documents by address, from a folder or over the network. Load looks for a
 * stored copy on the single worker thread. If there is none, or the reader refuses it, control
 * returns to the main thread, where Download starts the fetch, and Read then goes back to the
 * worker to unpack, read and store the reply. Worker tasks use the object through a plain pointer,
 * which holds because the destructor joins the thread, while main-thread steps that need the
 * object check a handle first.
 */
#include "data/CachedDownload.h"

#include "engine/File.h"
#include "engine/Log.h"
#include "foundation/IClientDisplay.h"
#include "foundation/Neighbour.h"
#include "foundation/events/MainThreadManager.h"
#include "foundation/storage/CompressionHelper.h"
#include "foundation/text/Text.h"
#include "net/transport/Client.h"
#include "net/transport/HttpClient.h"
#include "net/transport/NetworkThread.h"

#include <boost/asio/packaged_task.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/thread_pool.hpp>

#include <algorithm>

namespace Krel {

using Tzor::Client::HttpResponse;
namespace CompressionHelper = Tzor::Trevane::CompressionHelper;
using Tzor::Trevane::MainThreadManager;

// One request on its way between the threads, shared by the steps that handle it. The reader runs
// on the worker, the callback on the main thread.
struct CachedDownload::Document
{
    std::string url;
    Reader reader;
    Callback callback;

    // The callback is moved out, not copied: its captures must be destroyed on the main thread.
    void Answer(Outcome outcome)
    {
        // This leaves the document without its callback, so a path through Load or Read may answer
        // only once.
        MainThreadManager::Instance().QueueEvent([callback = std::move(callback), outcome] { callback(outcome); });
    }
};

namespace {

void ShowStep(std::string_view text, std::string_view progress = "")
{
    Tzor::Client::Neighbour<Tzor::Client::IClientDisplay>().AppendLoginLog(
        Tzor::Trevane::Localize(text).append(progress));
}

void ShowProgress(int64_t received, int64_t total)
{
    // A total of 0 would mean a division by zero, so nothing is shown until the size is known.
    // With 512 of 2048 received the text ends in " 25.0%".
    if (total >= 1)
        ShowStep("ID_SET_1_STEP_15", fmt::format(" {:.1f}%", 100.0 * static_cast<double>(received) / total));
}

// Some servers tell by the content type that a document is packed, others only by its name.
std::optional<std::string> Unpack(const std::string& url, const HttpResponse& response)
{
    const auto type = response.headers.find("content-type");
    const bool isPacked = url.find(".gzip") != std::string::npos ||
                          (type != response.headers.end() && type->second == "application/x-gzip");
    // A plain body is passed on as it is, so only a failed unpacking can leave the result without
    // a value.
    return isPacked ? CompressionHelper::DecompressString(response.body) : response.body;
}

// Keeps the eight documents that were used last. Each version of the game data has an address of its own, and so has
// each of its language files, so old ones would pile up.
void DropOldDocuments(const std::filesystem::path& folder)
{
    constexpr size_t KEPT = 8;
    std::error_code ignored;
    std::vector<std::pair<std::filesystem::file_time_type, std::filesystem::path>> documents;
    // Thanks to the error code, a folder that can't be opened gives no files instead of an
    // exception.
    for (const auto& file : std::filesystem::directory_iterator(folder, ignored))
        if (file.path().filename().string().starts_with("gd"))
            documents.emplace_back(file.last_write_time(ignored), file.path());
    // Newest first, so the documents past the first eight are those unused for longest. Of ten,
    // the ones at index 8 and 9 are removed.
    std::ranges::sort(documents, std::greater());
    for (size_t i = KEPT; i < documents.size(); ++i)
        std::filesystem::remove(documents[i].second, ignored);
}

} // namespace

CachedDownload::Fetch CachedDownload::FetchOver(Tzor::Client::NetworkThread& network, Tzor::Client::HttpClient& http)
{
    // Both are held by reference, so they must outlive the returned function.
    return [&network, &http](const std::string& url, Progress progress, Fetched fetched) {
        // A client of its own, without address and hooks: no token goes to the content network.
        const auto client = std::make_shared<Tzor::Client::Client>(network, http);
        // The answer's lambda holds the client, which keeps it alive after this function has
        // returned.
        client->At(url)
            ->RawResponse()
            .DownloadProgress(std::move(progress))
            .Get<Tzor::Client::BaseResponseWrapper>(
                [client, fetched = std::move(fetched)](const auto& error, const auto& reply) {
                    fetched(error, reply.httpResponse);
                });
    };
}

CachedDownload::CachedDownload(std::filesystem::path folder, Fetch fetch)
    : folder(std::move(folder)), fetch(std::move(fetch)), worker(std::make_unique<boost::asio::thread_pool>(1))
{
}

CachedDownload::~CachedDownload()
{
    // stop drops the tasks that haven't begun, and join waits for the running one, which still
    // uses the members.
    worker->stop();
    worker->join();
}

// The names of stored files must stay as they are, since devices hold files under them.
std::filesystem::path CachedDownload::CachePath(std::string_view url) const
{
    // Characters at even places feed the first hash and those at odd places the second, wrapping
    // at 32 bits. For "ab", 'a' (97) turns the first 5381 into 177604 and 'b' (98) turns the
    // second into 177607.
    uint32_t hashes[] = {5381, 5381};
    for (size_t i = 0; i < url.size(); ++i)
        hashes[i % 2] = (hashes[i % 2] * 33) ^ static_cast<unsigned char>(url[i]);
    // The sum is cast to a signed number, so a name can contain a minus sign. DropOldDocuments
    // finds the files by the "gd" in front.
    return folder / fmt::format("gd{}", static_cast<int32_t>(hashes[0] + hashes[1] * 1566083941u));
}

void CachedDownload::Load(const std::string& url, Reader reader, Callback callback)
{
    auto document = std::make_shared<Document>(Document{url, std::move(reader), std::move(callback)});
    hasNewWork = true;
    boost::asio::post(*worker, [this, living = Engine::Handle(this), document] {
        const auto path = CachePath(document->url);
        if (const auto stored = Engine::ReadFile(path)) {
            MainThreadManager::Instance().QueueEvent([] { ShowStep("ID_SET_1_STEP_13", " 100%"); });
            std::error_code ignored;
            // The file's time says when it was last used.
            std::filesystem::last_write_time(path, std::filesystem::file_time_type::clock::now(), ignored);
            // A refused copy is treated like a missing one: it is removed, and the document is
            // fetched anew.
            if (document->reader(*stored))
                return document->Answer(Outcome::READ);
            std::filesystem::remove(path, ignored);
        }
        // The handle is checked only here, on the main thread, as the object may be gone by the
        // time the event runs. The callback can then be called directly.
        MainThreadManager::Instance().QueueEvent([living, document] {
            if (CachedDownload* self = living.Get())
                self->Download(document);
            else
                document->callback(Outcome::UNREACHABLE);
        });
    });
}

void CachedDownload::AwaitWorker()
{
    // The empty task is a marker: with one thread, its future is ready only when the tasks queued
    // before it are done. Without new work there is no wait at all.
    if (std::exchange(hasNewWork, false))
        boost::asio::post(*worker, std::packaged_task<void()>([] {})).wait();
}

void CachedDownload::Download(std::shared_ptr<Document> document)
{
    fetch(document->url, ShowProgress,
          [this, living = Engine::Handle(this), document](const auto& error, const auto& response) {
              // 0 stands for an error, a missing response or a destroyed object, so a status in
              // the 200s also proves that Read can be called.
              const int status = error || !response || !living ? 0 : response->statusCode;
              if (status / 100 == 2) {
                  ShowStep("ID_SET_1_STEP_14");
                  return Read(document, response);
              }
              Engine::LogWarning("{} can't be fetched: {}", document->url,
                                 error ? error->message : fmt::format("status {}", status));
              // A status of 404 gives REFUSED, while 503 and 0 give UNREACHABLE.
              document->callback(status > 0 && status < 500 ? Outcome::REFUSED : Outcome::UNREACHABLE);
          });
}

void CachedDownload::Read(std::shared_ptr<Document> document, std::shared_ptr<const HttpResponse> response)
{
    hasNewWork = true;
    boost::asio::post(*worker, [this, document, response] {
        const auto text = Unpack(document->url, *response);
        if (!text)
            Engine::LogWarning("{} can't be unpacked", document->url);
        const bool isGood = text && document->reader(*text);
        // The answer is queued before the file is written, so the outcome doesn't depend on
        // whether storing works.
        document->Answer(isGood ? Outcome::READ : Outcome::REFUSED);
        if (isGood) {
            // The unpacked text is stored, which is why Load hands a stored file straight to the
            // reader. Writing comes before the clean-up so that the new file counts among those
            // kept.
            Engine::ReplaceFile(CachePath(document->url), *text);
            DropOldDocuments(folder);
        }
    });
}

} // namespace Krel
