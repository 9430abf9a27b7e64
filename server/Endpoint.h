#pragma once
// An endpoint is a path of the server and the handler that answers it. The handlers are in endpoints/, by subject, and
// the table in endpoints/Endpoints.cpp lists all of them.
//
//     Reply SetNickname(Call& call)
//     {
//         const std::string nickname = call.Text("nickname");
//         if (nickname.empty())
//             return Refuse();
//         call.Player().user.Change().nickname = nickname;
//         return *call.Player().user;
//     }
//
// Requests are untrusted. A body that doesn't fit its record throws Json::Error, which becomes an error 400; the
// handler checks everything else.

#include "model/Response.h"
#include "server/records/Account.h"
#include "server/transport/Listener.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

namespace Tzor::Server {

struct World;
struct Call;

struct Request
{
    std::string path;
    std::map<std::string, std::string> headers; // names in lower case
    Json::Value body;                           // for a GET, its query, with texts as values; null if there is none
    std::string sender;                         // the IP address
};

struct Reply
{
    using Continuation = std::function<Reply(Call& call)>;

    Reply() = default; // a reply with nothing but the envelope
    Reply(Client::ResponseError error) : error(std::move(error)) {}
    template <class T>
    requires(!std::is_same_v<T, Reply> && !std::is_same_v<T, Client::ResponseError>) Reply(const T& record)
        : result(Json::Write(record))
    {
    }

    // For work that takes long. `work` runs on another thread (Worker.h), from copies of all that it needs, and returns
    // the function that finishes the request. That function runs on the server's thread, where much may have changed
    // meanwhile. If either throws Json::Error, the client gets an error 400.
    static Reply After(std::function<Continuation()> work)
    {
        Reply reply;
        reply.work = std::move(work);
        return reply;
    }

    static Reply FromText(std::string json) // for a large result, which another thread has written
    {
        Reply reply;
        reply.text = std::move(json);
        return reply;
    }

    Json::Value result;
    std::string text; // the result as JSON text; used if `result` is null
    std::optional<Client::ResponseError> error;
    std::function<Continuation()> work; // if set, there is no reply yet: this work has to be done first
};

inline Client::ResponseError Refuse(int statusCode = 400, std::string message = "ID_ERROR_PROCESSING_REQUEST")
{
    return {.message = std::move(message), .statusCode = statusCode};
}

struct Call
{
    World& world;
    const Request& request;
    Account* account;          // the player who sent the request; null only for endpoints that need no login
    std::string newToken = {}; // set by a login

    Account& Player() const { return *account; }

    template <class T> T Body() const { return request.body.is_null() ? T{} : Json::Read<T>(request.body); }

    const Json::Value* Member(std::string_view name) const; // of the body; null if it isn't there

    // A member of the body as a text, a number or a flag; empty, 0 or false if it isn't there or of another kind.
    std::string Text(std::string_view name) const;
    int64_t Number(std::string_view name) const;
    bool Flag(std::string_view name) const;

    std::string Header(const std::string& name) const;
};

// How an endpoint differs from the default. By default it needs a login, and its changes are on the disk within a
// second.
enum Trait : unsigned
{
    EVERYBODY = 1, // needs no login
    // The answer brings no changed records; the next answer to another request does. For requests that clients may send
    // several times, but then give up in silence: records in an answer that got lost would never reach them.
    BRINGS_NO_RECORDS = 2,
    // Saved before the answer, or else undone and refused. For purchases, winnings, and other steps that players would
    // miss if a crash undid them, such as joining a guild.
    STORED_FIRST = 4,
};

struct Endpoint
{
    std::string_view path;
    Reply (*handler)(Call& call);
    unsigned traits = 0;

    bool Is(Trait trait) const { return traits & trait; }
};

// Null for an unknown path.
const Endpoint* FindEndpoint(std::string_view path);

// Limits a client's text to `maxUnits` UTF-16 units, without splitting a character.
std::string Shorten(std::string_view text, size_t maxUnits);

} // namespace Tzor::Server
