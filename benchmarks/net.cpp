// Requests to a server on this machine. With one request at a time, this measures the time from the call to its
// callback. "net/server" uses the game server itself; its argument is the number of players who are online.

#include "foundation/events/MainThreadManager.h"
#include "net/transport/Client.h"
#include "net/transport/HttpClient.h"
#include "net/transport/NetworkThread.h"
#include "net/transport/SocketIoPacket.h"
#include "peers/PlainClient.h"
#include "peers/TestServer.h"
#include "support/Folders.h"

#include <benchmark/benchmark.h>

#include <list>

namespace {

using namespace Tzor::Client;

constexpr const char* REPLY = R"({"result":null,"ts":1500000000000,"res_id":""})";

// Answers a socket frame as the game server would. The first character is the transport's packet
// type and is cut off, so a frame must not be empty. Packets without an id expect no answer and
// yield an empty text.
std::string Acknowledge(const std::string& frame)
{
    const auto packet = SocketIo::ParsePacket(std::string_view(frame).substr(1));
    return packet && packet->id ? SocketIo::WriteAck(*packet->id, {nullptr, REPLY}) : "";
}

void SendRequests(benchmark::State& state, bool overSocket)
{
    auto& mainThread = Tzor::Trevane::MainThreadManager::Instance();
    TestServer server({.answer = [](const TestServer::Request&) { return TestServer::Text(REPLY); },
                       .greeting = {"0{}", "40"},
                       .reply = Acknowledge});
    NetworkThread network;
    HttpClient http(network);
    const auto client = std::make_shared<Client>(network, http, server.Address());
    if (overSocket)
        client->Connect();
    // Connecting finishes only while the main thread's queue is worked off. Waiting here keeps the
    // handshake out of the measurement.
    while (overSocket && !client->IsSocketOpen())
        mainThread.Update();

    const int64_t count = state.range(0);
    for (auto _ : state) {
        // The callbacks write to this variable, so a pass must not end before all of them have
        // run. They run inside Update on this thread, which is why a plain integer is enough.
        int64_t answered = 0;
        for (int64_t sent = 0; sent < count; ++sent)
            client->At("/user/heartbeat")
                ->Body({{"id", sent}})
                .Post<BaseResponseWrapper>([&](const std::optional<ResponseError>& error, const BaseResponseWrapper&) {
                    // Failed requests are counted too; otherwise the loop below would wait for
                    // them forever.
                    ++answered;
                    if (error)
                        state.SkipWithError(error->message.c_str());
                });
        while (answered < count)
            mainThread.Update();
    }
    state.SetItemsProcessed(state.iterations() * count);
}

void AskGameServer(benchmark::State& state, const char* path)
{
    Tzor::Server::GameServer server({.contentFolder = SourcePath("content")});
    if (const std::string failure = server.Start(); !failure.empty())
        return state.SkipWithError(failure.c_str());
    // A list never moves its elements, so connected players stay in place as more join.
    std::list<PlainClient> players;
    while (std::ssize(players) < state.range(0))
        players.emplace_back(server);
    // Only the first player asks; the others are merely online. Comparing 1 with 1,000 shows what
    // their presence costs.
    for (auto _ : state)
        players.front().Emit(path);
}

// Most of the work happens on other threads, so real time is measured.
BENCHMARK_CAPTURE(SendRequests, http, false)->Name("net/http")->Arg(1)->Arg(32)->UseRealTime();
BENCHMARK_CAPTURE(SendRequests, socket, true)->Name("net/socket")->Arg(1)->Arg(32)->UseRealTime();
// Counts the CPU time of the whole process, which includes the threads of the server that runs
// inside it.
BENCHMARK_CAPTURE(AskGameServer, read, "/user/heartbeat")
    ->Name("net/server/read")
    ->Arg(1)
    ->Arg(1000)
    ->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(AskGameServer, change, "/user/consent")
    ->Name("net/server/change")
    ->Arg(1)
    ->Arg(1000)
    ->MeasureProcessCPUTime();

} // namespace
