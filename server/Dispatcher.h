#pragma once
// Carries out requests and wraps their results, the same for HTTP and for sockets. A request that is repeated because
// its answer was lost isn't carried out again, not even after a restart of the server.

#include "server/Endpoint.h"
#include "server/World.h"

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>

namespace Tzor::Server {

struct Answer
{
    std::string envelope = "{}"; // JSON, always an object
    std::optional<Client::ResponseError> error;
};

// Adds a member to the JSON text of an object.
void AddMember(std::string& object, std::string_view name, std::string_view value);

class Dispatcher
{
public:
    explicit Dispatcher(World& world) : world(world), outcomes(world.file, "answers", WorldFile::Written::WITH_OTHERS)
    {
    }

    void Resume(); // takes over the answers kept in the world's file; to be called once it has been read

    // Called exactly once with the answer, perhaps after Handle has returned. For requests over HTTP `socket` is null.
    using Respond = std::function<void(Answer answer)>;
    void Handle(const Request& request, const SocketPtr& socket, const Respond& respond)
    {
        Handle(request, socket, respond, {});
    }

    // The next `times` requests of this path get this error and aren't carried out.
    void FailNext(const std::string& path, Client::ResponseError error, int times);

private:
    // The part of an answer that is kept in case the request is repeated. The envelope isn't kept: a repeated answer
    // gets one with the player's records at that time.
    struct Outcome
    {
        int64_t number = 0; // grows with each outcome
        std::optional<Client::ResponseError> error;
        std::string result; // JSON; empty if there is none
        std::string id;
        std::string player; // the id of the player's account; empty: none
        bool isLogin = false;
        std::string newToken; // of a login; never stored

        // Which of the player's records have changed and are sent with the answer.
        bool user = false;
        bool stat = false;
        bool inventory = false;
        bool deck = false;
        bool cards = false;

        template <class F> static void Fields(F& f)
        {
            f("number", &Outcome::number);
            f("error", &Outcome::error);
            f("result", &Outcome::result);
            f("id", &Outcome::id);
            f("player", &Outcome::player);
            f("login", &Outcome::isLogin);
            f("user", &Outcome::user);
            f("stat", &Outcome::stat);
            f("inventory", &Outcome::inventory);
            f("deck", &Outcome::deck);
            f("cards", &Outcome::cards);
        }
    };

    // The kept outcomes of one player.
    struct Remembered
    {
        std::deque<std::pair<std::string, size_t>> order; // the outcomes' keys and sizes, the oldest first
        size_t bytes = 0;
    };

    struct Failure
    {
        Client::ResponseError error;
        int times = 0;
    };

    // Calls the continuation, if there is one, instead of the endpoint's handler.
    void Handle(const Request& request, const SocketPtr& socket, const Respond& respond,
                const Reply::Continuation& continuation);
    Reply CallHandler(Call& call, bool tokenExpired, const Reply::Continuation& continuation);
    Outcome Conclude(const Call& call, Reply reply, const std::string& key);
    Answer Wrap(const Outcome& outcome, double startTime) const;
    void Remember(const std::string& key, const Outcome& outcome);

    World& world;
    std::map<std::string, Failure> failures;      // by path
    Records<Outcome> outcomes;                    // by player, request and path
    std::map<std::string, Remembered> remembered; // by player
    size_t rememberedBytes = 0;                   // of all players
    int64_t lastNumber = 0;
};

} // namespace Tzor::Server
