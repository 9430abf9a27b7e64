#pragma once
// One request to the game server: made by Client::At, filled by the setters, sent once, by Get or Post.
//
//     client->At("/match/request")->Body(request).Timeout(60).Post<QuaxResponseWrapper<MatchInfo>>(
//         [](const std::optional<ResponseError>& error, const QuaxResponseWrapper<MatchInfo>& reply) { ... });
//
// It goes over the socket while that is open, else over HTTP, and is tried again after failures that may pass.
//
// The callback is called exactly once, on the main thread and never before Get or Post returns. It gets either the
// reply, whose `result` may be null, or an error and an empty reply. The only exception: it isn't called for an error
// that the server marks with `ignore`.
//
// A request keeps itself alive until it is answered. Main thread only.

#include "foundation/time/DelayedCall.h"
#include "net/transport/ResponseDeserializer.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>

namespace Tzor::Client {

class Client;
struct HttpResult;

class RequestBuilder : public std::enable_shared_from_this<RequestBuilder>
{
public:
    static constexpr const char* GET = "GET";
    static constexpr const char* POST = "POST";

    template <class T> using Callback = std::function<void(const std::optional<ResponseError>& error, const T& reply)>;
    using Progress = std::function<void(int64_t received, int64_t total)>;

    RequestBuilder(std::weak_ptr<Client> client, std::string path); // called by Client::At

    RequestBuilder& Header(const std::string& key, std::string value); // replaces an older value
    RequestBuilder& Body(Json::Value value);                           // Body({{"id", id}, {"count", 2}})
    RequestBuilder& Background();                                      // errors are silent, nobody waits for it
    RequestBuilder& ForceHTTP();
    RequestBuilder& ForceSocket();
    RequestBuilder& MaxAttempts(int count);
    RequestBuilder& Timeout(int seconds);   // of the first attempt; later ones get more
    RequestBuilder& Repeated();             // each attempt sends it again every few seconds until an answer comes
    RequestBuilder& ForceNonFatalRequest(); // failures to reach the server are silent and not retried
    RequestBuilder& RawResponse();          // over HTTP, the reply holds only `httpResponse`, unparsed
    RequestBuilder& DownloadProgress(Progress progress);

    template <class T>
    requires(!std::is_convertible_v<const T&, Json::Value>) RequestBuilder& Body(const T& record)
    {
        return Body(Json::Write(record, {.enums = Json::EnumForm::NAME}));
    }

    // T is BaseResponseWrapper or derives from it.
    template <class T> void Get(Callback<T> callback) { Send<T>(GET, std::move(callback)); }
    template <class T> void Post(Callback<T> callback) { Send<T>(POST, std::move(callback)); }

    // Ends a request that hasn't been answered yet: its callback soon gets the error Aborted, and the response hooks
    // aren't called. The server may still carry out the request.
    void Cancel();

    // Sends nothing more, but still waits for an answer to what was sent. Without one, and after any error, the request
    // ends as by Cancel. For requests that the player has given up: the server may have carried them out.
    void SendNoMore();

    const std::string& RequestId() const { return id; } // the same for all attempts
    const std::string& Path() const { return path; }
    std::string BodyStr() const { return body ? Json::ToText(*body) : ""; }
    int Attempt() const { return attempt; } // attempts started so far
    bool IsBackground() const { return background; }
    bool HasLeft() const { return messages > 0; } // so it may have reached the server
    double SentAt() const { return startTime; }   // when the last attempt was sent, by Clock::RealTime()

private:
    using Reader = std::shared_ptr<BaseResponseWrapper> (*)(ResponseDeserializer::Content& content);
    using Answer = std::function<void(const std::optional<ResponseError>& error, const BaseResponseWrapper* reply)>;

    template <class T> void Send(const char* method, Callback<T> callback)
    {
        Start(
            method,
            [](ResponseDeserializer::Content& content) -> std::shared_ptr<BaseResponseWrapper> {
                return ResponseDeserializer::ReadReply<T>(content);
            },
            [callback = std::move(callback)](const std::optional<ResponseError>& error,
                                             const BaseResponseWrapper* reply) {
                static const T none{}; // with T{} in its place, every reply would be copied
                callback(error, reply ? static_cast<const T&>(*reply) : none);
            });
    }

    void Start(const char* method, Reader reader, Answer answer);
    void SendAttempt();
    void SendMessage(double secondsUntilNext);
    void SendSocketMessage(Client& owner);
    void SendHTTP(Client& owner);
    int TimeLeftMs() const; // of this attempt
    void OnHttpResult(HttpResult result);
    void Fail(ResponseError error);
    void MissAnswer(const ResponseError& error);
    void CompleteAttempt(ResponseDeserializer::Content content, std::shared_ptr<const HttpResponse> raw = {});
    void Retry(double delaySeconds);
    void Finish(std::optional<ResponseError> error, const std::shared_ptr<BaseResponseWrapper>& reply);
    void QueueAborted();

    const std::string id;
    const std::weak_ptr<Client> client;
    const std::string path;
    const char* method = GET;
    std::map<std::string, std::string> headers;
    std::optional<Json::Value> body;
    Progress downloadProgress;
    int maxAttempts;
    int timeoutMs;
    bool background = false;
    bool forceHttp = false;
    bool forceSocket = false;
    bool forceNonFatal = false;
    bool rawResponse = false;
    bool repeated = false;

    Reader reader = nullptr;
    Answer answer; // empty before the request is sent and after it is answered
    int attempt = 0;
    double startTime = 0; // of the last attempt
    uint64_t httpId = 0;  // of the current or last exchange
    DelayedCall next;     // the next attempt, or the next message of this one
    int messages = 0;     // sent by all attempts
    int ended = 0;        // messages whose answer has come or can't come any more
    bool givenUp = false; // by SendNoMore
    bool done = false;    // answered or cancelled
};

} // namespace Tzor::Client
