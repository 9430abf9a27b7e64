#include "Messages.h"

#include "foundation/events/MainThreadManager.h"
#include "net/client/ClientManager.h"
#include "net/transport/HttpClient.h"
#include "net/transport/NetworkThread.h"
#include "net/transport/ReadyWork.h"
#include "server/GameServer.h"

#include <chrono>
#include <thread>

// The longest real time for which a frame waits for an answer that is under way over HTTP. It must be short, since an
// answer that the server delays only comes when the clock has moved on.
static constexpr std::chrono::milliseconds ANSWER_WAIT(10);

void AwaitMessages(Tzor::Client::ClientManager& client, Tzor::Server::GameServer* server, int unanswered)
{
    Tzor::Client::AwaitReadyWork(client.Network().Context());
    if (server) {
        server->CatchUp();
        Tzor::Client::AwaitReadyWork(client.Network().Context());
    }
    const auto end = std::chrono::steady_clock::now() + ANSWER_WAIT;
    while (client.Http().Running() > unanswered && !Tzor::Trevane::MainThreadManager::Instance().HasWork() &&
           std::chrono::steady_clock::now() < end)
        std::this_thread::sleep_for(std::chrono::microseconds(100));
}
