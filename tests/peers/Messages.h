#pragma once
// For tests that run the client on a replaced clock. A frame takes them microseconds, so without a wait the clock would
// run minutes ahead of a message that a slow machine holds up, and requests would time out or be sent again.

namespace Tzor::Client {
class ClientManager;
}
namespace Tzor::Server {
class GameServer;
}

// Returns once messages have arrived in both directions. `server` is the local server that the client plays at, or
// null; `unanswered` is how many requests over HTTP are known to get no answer.
void AwaitMessages(Tzor::Client::ClientManager& client, Tzor::Server::GameServer* server, int unanswered = 0);
