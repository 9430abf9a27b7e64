#pragma once
// The envelopes in which the game server's replies and pushes come, and the client's only error record.
//
// A reply or push may lack its content: check `result` and `payload` for null.

#include "model/player/Card.h"
#include "model/player/Deck.h"
#include "model/player/Inventory.h"
#include "model/player/User.h"
#include "model/player/UserStat.h"
#include "json/Fields.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>

namespace Tzor::Client {

class RequestBuilder;

// Values of ResponseError::statusCode that the client acts on.
namespace ClientErrorCodes {
inline constexpr int FORBIDDEN = 403;
inline constexpr int CONFLICT = 409;                 // the linked account belongs to another player
inline constexpr int TOKEN_EXPIRE_STATUS_CODE = 420; // log in again
inline constexpr int STATUS_MAINTENANCE_MODE = 430;
inline constexpr int STATUS_FORCE_UPDATE = 440; // the client is too old: its store page has a newer one
inline constexpr int INVALID_SESSION_FORCE_LOGOUT = 450;
inline constexpr int DATA_UPDATE = 480; // new game data, log in again
} // namespace ClientErrorCodes

// An error that comes from the server, or that the client makes when an exchange fails. The message is a text id
// ("ID_...") or a plain text.
struct ResponseError
{
    std::string message;
    int statusCode = 0;
    bool retriable = false;
    bool fatal = false;
    int retryDelaySeconds = 5;
    bool silent = false; // no popup
    bool ignore = false; // drop the answer without calling back

    // If forceNonFatal is set, the request fails quietly and isn't tried again.
    static ResponseError TimedOut(bool forceNonFatal) { return Unreachable("ID_ERROR_CANNOT_CONNECT", forceNonFatal); }

    static ResponseError NoConnection(bool forceNonFatal)
    {
        return Unreachable("ID_ERROR_CONNECTION_NOT_AVAIL", forceNonFatal);
    }

    static ResponseError ServerUnavailable(int statusCode)
    {
        return {.message = "ID_ERROR_SERVER_UNAVAIL", .statusCode = statusCode, .retriable = true, .fatal = true};
    }

    static ResponseError ParsingError() { return {.message = "ID_ERROR_PARSING_RESPONSE", .retriable = true}; }
    static ResponseError Aborted() { return {.message = "ID_ERROR_ABORTED", .silent = true}; }

    template <class F> static void Fields(F& f)
    {
        f("message", &ResponseError::message);
        f("statusCode", &ResponseError::statusCode);
        f("retriable", &ResponseError::retriable);
        f("fatal", &ResponseError::fatal);
        f("retryDelaySeconds", &ResponseError::retryDelaySeconds);
        f("silent", &ResponseError::silent);
        f("ignore", &ResponseError::ignore);
    }

private:
    static ResponseError Unreachable(const char* message, bool forceNonFatal)
    {
        return {.message = message,
                .statusCode = forceNonFatal ? -1 : 0,
                .retriable = !forceNonFatal,
                .fatal = !forceNonFatal,
                .silent = forceNonFatal};
    }
};

// The game data that the server uses.
struct ResponseGameData
{
    std::string version;
    std::string hash; // lower-case MD5 of the unpacked document
    std::string url;

    template <class F> static void Fields(F& f)
    {
        f("version", &ResponseGameData::version);
        f("hash", &ResponseGameData::hash);
        f("url", &ResponseGameData::url);
    }
};

// An HTTP answer as it came, for requests that ask for it unparsed.
struct HttpResponse
{
    int statusCode = 0;
    std::map<std::string, std::string> headers; // names in lower case
    std::string body;
};

// A reply contains each record that has changed, always as a whole.
struct BaseResponseWrapper
{
    std::optional<Model::User> user;
    std::optional<Model::UserStat> stat;
    std::optional<Model::Inventory> inventory;
    std::optional<Model::Deck> deck;
    std::optional<Model::Card> card;
    std::map<std::string, std::string> headers;
    std::optional<ResponseGameData> gamedata;
    double ts = 0; // server time, ms since 1970
    std::optional<ResponseError> error;
    std::string responseId; // if a reply comes twice, both have the same id
    float processingTimeMs = 0;

    // httpResponse and originalRequest are set by the transport.
    std::shared_ptr<const HttpResponse> httpResponse;
    std::shared_ptr<RequestBuilder> originalRequest;

    template <class F> static void Fields(F& f)
    {
        f("user", &BaseResponseWrapper::user);
        f("stat", &BaseResponseWrapper::stat);
        f("inventory", &BaseResponseWrapper::inventory);
        f("deck", &BaseResponseWrapper::deck);
        f("cards", &BaseResponseWrapper::card);
        f("headers", &BaseResponseWrapper::headers);
        f("gamedata", &BaseResponseWrapper::gamedata);
        f("ts", &BaseResponseWrapper::ts);
        f("error", &BaseResponseWrapper::error);
        f("res_id", &BaseResponseWrapper::responseId);
        f("p_ms", &BaseResponseWrapper::processingTimeMs);
    }
};

template <class T> struct ResponseWrapper : BaseResponseWrapper
{
    std::shared_ptr<T> result;

    template <class F> static void Fields(F& f)
    {
        BaseResponseWrapper::Fields(f);
        f("result", &ResponseWrapper::result);
    }
};

// The type of reply that services ask for.
template <class T> struct QuaxResponseWrapper : ResponseWrapper<T>
{
};

// A push. If its messageId has come before, it is a repetition.
template <class T> struct MessageReceived
{
    std::shared_ptr<T> payload;
    std::optional<std::string> messageId;
    bool mustAck = false;

    template <class F> static void Fields(F& f)
    {
        f("payload", &MessageReceived::payload);
        f("_msg_id_", &MessageReceived::messageId);
        f("_must_ack_", &MessageReceived::mustAck);
    }
};

// A request as it is sent over the socket.
struct Payload
{
    std::map<std::string, std::string> headers;
    std::optional<Json::Value> body;

    template <class F> static void Fields(F& f)
    {
        f("headers", &Payload::headers);
        f("body", &Payload::body);
    }
};

} // namespace Tzor::Client
