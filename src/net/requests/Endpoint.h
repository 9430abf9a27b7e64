#pragma once
// What the client must know to ask for one path of the game server. All of them stand in net/requests/Endpoints.h;
// Service::Send sends them.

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
    bool background = false; // errors are silent, and nobody waits for it
    bool forceSocket = false;
    bool forceNonFatal = false; // not being reached is silent and final
    int maxAttempts = 0;        // 0: the client's usual number
    int timeoutSeconds = 0;     // of the first attempt; 0: the client's usual time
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
