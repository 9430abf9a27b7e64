#include "net/transport/RequestBuilder.h"

#include "engine/Log.h"
#include "engine/time/Clock.h"
#include "foundation/RandomUtility.h"
#include "foundation/events/MainThreadManager.h"
#include "net/transport/Client.h"
#include "net/transport/HttpClient.h"

namespace Tzor::Client {

namespace {

using Trevane::MainThreadManager;

// A repeated request's first wait for its answer. Each further wait is a second longer, up to the longest one, so that
// a slow server isn't flooded.
constexpr double SECONDS_UNTIL_REPETITION = 3;
constexpr double MAX_SECONDS_UNTIL_REPETITION = 5;

// The server answers a known id with its earlier reply, so no id may be used twice. An id consists of a time in seconds
// and a number. Once all numbers of a second are used up, ids go on with the next second.
class RequestIds
{
public:
    std::string Next()
    {
        const auto now = static_cast<int32_t>(static_cast<int64_t>(Engine::Clock::Instance().UtcTime()));
        if (now > second || used == COUNT) {
            second = std::max(now, second + 1);
            used = 0;
        }
        ++used;
        next = (next + 1) % COUNT;
        return fmt::format("{}-{}", second, FIRST + next);
    }

private:
    static constexpr int FIRST = 100;
    static constexpr int COUNT = 99'999 - FIRST + 1;

    int32_t second = 0;
    int used = 0; // how many numbers were given out in `second`
    int next = Trevane::RandomUtility::RandRange(0, COUNT - 1);
};

std::string NextRequestId()
{
    static RequestIds ids;
    return ids.Next();
}

} // namespace

RequestBuilder::RequestBuilder(std::weak_ptr<Client> client, std::string path)
    : id(NextRequestId()), client(std::move(client)), path(std::move(path)), maxAttempts(Client::MAX_ATTEMPTS),
      timeoutMs(Client::DEFAULT_TIMEOUT_MS)
{
}

RequestBuilder& RequestBuilder::Header(const std::string& key, std::string value)
{
    headers[key] = std::move(value);
    return *this;
}

RequestBuilder& RequestBuilder::Body(Json::Value value)
{
    body = std::move(value);
    return *this;
}

RequestBuilder& RequestBuilder::Background()
{
    background = true;
    return *this;
}

RequestBuilder& RequestBuilder::ForceHTTP()
{
    forceHttp = true;
    return *this;
}

RequestBuilder& RequestBuilder::ForceSocket()
{
    forceSocket = true;
    return *this;
}

RequestBuilder& RequestBuilder::MaxAttempts(int count)
{
    maxAttempts = count;
    return *this;
}

RequestBuilder& RequestBuilder::Timeout(int seconds)
{
    timeoutMs = seconds * 1000;
    return *this;
}

RequestBuilder& RequestBuilder::Repeated()
{
    repeated = true;
    return *this;
}

RequestBuilder& RequestBuilder::ForceNonFatalRequest()
{
    forceNonFatal = true;
    return *this;
}

RequestBuilder& RequestBuilder::RawResponse()
{
    rawResponse = true;
    return *this;
}

RequestBuilder& RequestBuilder::DownloadProgress(Progress progress)
{
    downloadProgress = std::move(progress);
    return *this;
}

void RequestBuilder::Start(const char* newMethod, Reader newReader, Answer newAnswer)
{
    method = newMethod;
    reader = newReader;
    answer = std::move(newAnswer);

    const auto owner = client.lock();
    if (done || !owner)
        return QueueAborted();
    owner->activeRequests.emplace(id, shared_from_this());
    SendAttempt();
}

void RequestBuilder::Cancel()
{
    if (std::exchange(done, true) || !answer)
        return;
    if (const auto owner = client.lock()) {
        // Only a GET's transfer is ended. A POST should still arrive, such as the one that cancels a match search.
        if (method == std::string_view(GET))
            owner->http.Cancel(httpId);
        owner->RequestDone(*this);
    }
    QueueAborted();
}

void RequestBuilder::SendNoMore()
{
    next.Stop();
    background = true;
    givenUp = true;
    if (ended == messages)
        Cancel();
}

void RequestBuilder::QueueAborted()
{
    done = true;
    MainThreadManager::Instance().QueueEvent(
        [answer = std::exchange(answer, {})] { answer(ResponseError::Aborted(), nullptr); });
}

void RequestBuilder::SendAttempt()
{
    const auto owner = client.lock();
    if (done || !owner)
        return;
    if (attempt >= maxAttempts)
        return Fail(ResponseError::TimedOut(forceNonFatal));
    if (attempt > 0)
        timeoutMs =
            static_cast<int>(std::min(timeoutMs + double(attempt) * timeoutMs * Client::TIMEOUT_ATTEMPT_FACTOR, 1e9));
    startTime = Engine::Clock::Instance().RealTime();

    owner->Middleware().ExecuteBeforeRequest(*this);
    if (done)
        return; // a hook has cancelled it
    ++attempt;
    SendMessage(SECONDS_UNTIL_REPETITION);
}

// The answer to a repeated request may have been lost, or it is late: the first answer to any of the messages counts.
// The server knows the request by its id, and doesn't carry it out twice.
void RequestBuilder::SendMessage(double secondsUntilNext)
{
    const auto owner = client.lock();
    if (done || !owner)
        return;
    if (forceSocket || (!forceHttp && owner->IsSocketOpen()))
        SendSocketMessage(*owner);
    else
        SendHTTP(*owner);
    if (repeated && secondsUntilNext * 1000 < TimeLeftMs())
        next.Start(secondsUntilNext, [=, this] {
            const auto living = shared_from_this();
            SendMessage(std::min(secondsUntilNext + 1, MAX_SECONDS_UNTIL_REPETITION));
        });
}

int RequestBuilder::TimeLeftMs() const
{
    const double passedMs = (Engine::Clock::Instance().RealTime() - startTime) * 1000;
    return static_cast<int>(std::max(timeoutMs - passedMs, 1.0)); // 0 would mean that a transfer may take for ever
}

void RequestBuilder::SendSocketMessage(Client& owner)
{
    if (!owner.IsSocketOpen())
        return Fail(ResponseError::NoConnection(forceNonFatal));

    ++messages;
    owner.Socket()->Emit(path, {Json::WriteText(Payload{headers, body})}, TimeLeftMs(),
                         [self = shared_from_this()](const SocketIoClient::Arguments* arguments) {
                             ++self->ended;
                             if (arguments)
                                 self->CompleteAttempt(ResponseDeserializer::DeserializeSocketResponse(*arguments));
                             else
                                 self->MissAnswer(ResponseError::TimedOut(self->forceNonFatal));
                         });
}

void RequestBuilder::SendHTTP(Client& owner)
{
    const int timeLeftMs = TimeLeftMs();
    HttpRequest request{.method = method,
                        .url = owner.URI() + path,
                        .headers = {headers.begin(), headers.end()},
                        .connectTimeoutMs = timeLeftMs,
                        .timeoutMs = timeLeftMs,
                        .followsRedirects = owner.URI().empty(),
                        .progress = downloadProgress};
    request.headers.emplace_back("Content-Type", "application/json");
    request.headers.emplace_back("Accepts", "application/json");
    if (method != std::string_view(GET))
        request.body = body ? Json::ToText(*body) : "null";
    else if (const std::string query = body ? Json::ToQuery(*body) : ""; !query.empty())
        request.url += (request.url.find('?') == std::string::npos ? "?" : "&") + query;

    ++messages;
    httpId = owner.http.Send(std::move(request),
                             [self = shared_from_this()](HttpResult result) { self->OnHttpResult(std::move(result)); });
}

void RequestBuilder::OnHttpResult(HttpResult result)
{
    ++ended;
    if (result.state == HttpState::ERROR)
        Engine::LogWarning("{} failed: {}", path, result.failure);

    if (result.state == HttpState::ABORTED)
        CompleteAttempt({.error = ResponseError::Aborted()});
    else if (result.state == HttpState::TIMED_OUT)
        MissAnswer(ResponseError::TimedOut(forceNonFatal));
    else if (result.state == HttpState::ERROR)
        MissAnswer(ResponseError::NoConnection(forceNonFatal));
    else if (result.response.statusCode >= 500)
        CompleteAttempt({.error = ResponseError::ServerUnavailable(result.response.statusCode)});
    else if (rawResponse)
        CompleteAttempt({.document = boost::json::object()},
                        std::make_shared<HttpResponse>(std::move(result.response)));
    else
        CompleteAttempt(ResponseDeserializer::DeserializeHTTPResponse(result.response.body));
}

// For failures that are known at once: the caller must not hear of them before its call returns.
void RequestBuilder::Fail(ResponseError error)
{
    MainThreadManager::Instance().QueueEvent(
        [self = shared_from_this(), error = std::move(error)] { self->MissAnswer(error); });
}

// A repeated request outlives a lost connection: its next message takes the new one.
void RequestBuilder::MissAnswer(const ResponseError& error)
{
    const bool isSentAgain =
        repeated && !givenUp && !forceNonFatal && TimeLeftMs() > MAX_SECONDS_UNTIL_REPETITION * 1000;
    const bool isAwaited = givenUp && ended < messages;
    if (!isSentAgain && !isAwaited)
        CompleteAttempt({.error = error});
}

void RequestBuilder::CompleteAttempt(ResponseDeserializer::Content content, std::shared_ptr<const HttpResponse> raw)
{
    if (done)
        return;
    // A server may ignore a repetition while it's still working on the first message, whose answer then counts.
    if (content.error && content.error->ignore && ended < messages)
        return;
    const auto reply = reader(content);
    if (reply)
        reply->httpResponse = std::move(raw);
    if (content.error && givenUp)
        return Cancel();
    if (content.error && !content.error->ignore && content.error->retriable && attempt < maxAttempts)
        return Retry(double(content.error->retryDelaySeconds) * attempt);
    Finish(std::move(content.error), reply);
}

void RequestBuilder::Retry(double delaySeconds)
{
    next.Start(delaySeconds, [this] {
        const auto living = shared_from_this();
        SendAttempt();
    });
}

void RequestBuilder::Finish(std::optional<ResponseError> error, const std::shared_ptr<BaseResponseWrapper>& reply)
{
    done = true;
    const auto answerNow = std::exchange(answer, {});
    const auto owner = client.lock();
    if (!owner)
        return answerNow(ResponseError::Aborted(), nullptr);
    owner->RequestDone(*this);
    if (error && error->ignore)
        return;

    if (reply) {
        const double milliseconds = (Engine::Clock::Instance().RealTime() - startTime) * 1000;
        owner->AddResponseTime(milliseconds, reply->processingTimeMs);
        reply->originalRequest = shared_from_this();
    } else if (background) {
        error->silent = true;
    }
    owner->Middleware().ExecuteAfterResponse(error, reply ? *reply : BaseResponseWrapper{});
    answerNow(error, reply.get());
}

} // namespace Tzor::Client
