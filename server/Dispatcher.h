#pragma once
// Carries requests out and wraps what comes of it, the same for both transports. A request that comes again, after its
// answer was lost, isn't carried out again.

#include "server/Endpoint.h"
#include "server/World.h"

#include <deque>
#include <map>
#include <optional>
#include <string>

namespace Tzor::Server {

struct Answer
{
    Json::Value envelope; // always an object
    std::optional<Client::ResponseError> error;
};

class Dispatcher
{
public:
    explicit Dispatcher(World& world) : world(world) {}

    Answer Handle(const Request& request, const SocketPtr& socket); // no socket over HTTP

    // The next so many requests of this path are answered by the error and not carried out.
    void FailNext(const std::string& path, Client::ResponseError error, int times);

private:
    // Which of the player's records have changed and go along.
    struct Parts
    {
        bool user = false;
        bool stat = false;
        bool inventory = false;
        bool deck = false;
        bool cards = false;
    };

    // The part of an answer that is kept for a repeated request. Its envelope is made anew, from the player's records
    // at that time.
    struct Outcome
    {
        Reply reply;
        std::string id;
        std::string newToken;
        Account* player = nullptr;
        Parts parts;
    };

    struct Failure
    {
        Client::ResponseError error;
        int times = 0;
    };

    Outcome CarryOut(const Request& request, const Accounts::TokenOwner& owner);
    Reply CallHandler(Call& call, bool tokenExpired);
    Answer Wrap(const Outcome& outcome, double startTime) const;
    void Remember(const std::string& key, Outcome outcome);

    World& world;
    std::map<std::string, Failure> failures; // by path
    std::map<std::string, Outcome> outcomes; // by player, request and path
    std::deque<std::string> order;           // their keys, the oldest first
};

} // namespace Tzor::Server
