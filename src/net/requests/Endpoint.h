#pragma once
// Describes one kind of request to the game server: its method, path, body and result. net/requests/Endpoints.h lists
// them all, and Service::Send sends them.

#include <boost/json/object.hpp>
#include <boost/json/value.hpp>

namespace Tzor::Client {

enum class Method
{
    GET,
    POST,
};

struct EndpointOptions
{
    bool background = false; // errors are silent, and the player isn't told to wait
    bool forceSocket = false;
    bool forceNonFatal = false; // failures to reach the server are silent and not retried
    int maxAttempts = 0;        // 0: the client's usual number
    int timeoutSeconds = 0;     // of the first attempt; 0: the client's usual time
    // Each attempt sends it again every few seconds until an answer comes. Needed where a player would lose something
    // in the 40 s until the next attempt, for example while a match is sought, begins or ends.
    bool repeated = false;
};

struct NoBody
{
};

// A request's body with so few members that it needs no record: {{"nickname", nickname}}
using Members = boost::json::object;

// For a result that nobody reads.
using Anything = boost::json::value;

// Request is a record, Members or NoBody; Result is what the reply holds as "result".
template <class Request, class Result> struct Endpoint
{
    Method method;
    const char* path;
    EndpointOptions options = {};
};

} // namespace Tzor::Client
