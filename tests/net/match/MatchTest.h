#pragma once
// A client that is connected to its game server. The server is the socket.io package and answers as a test tells it.
// The client never logs in, since EndlessSignIn doesn't answer; Connect sets the player's record instead.

#include "../ClientFixture.h"
#include "../transport/SocketIoPeer.h"
#include "foundation/Setup.h"
#include "foundation/time/EasyTimer.h"
#include "net/match/KrelPVPService.h"
#include "net/match/MatchSearch.h"
#include "net/match/PlaysAgainstBot.h"
#include "net/match/SpectateService.h"
#include "net/neighbours/IAuthentication.h"
#include "net/neighbours/IBattle.h"
#include "net/transport/NetworkThread.h"
#include "net/transport/ReadyWork.h"

#include <string>

// Accepts every play.
struct TestBattle : Tzor::Client::IBattle
{
    bool IsRunning() const override { return isRunning; }
    int LocalSlot() const override { return localSlot; }
    bool ProcessPvpAction(const Tzor::Client::Model::KrelMatchAction& action,
                          std::function<void(bool)> callback) override
    {
        plays += action.actionId.value_or("") + " ";
        lastPlay = action.command;
        if (callback)
            callback(true);
        return true;
    }

    bool isRunning = true;
    int localSlot = 1;
    std::string plays; // ids of the plays
    std::shared_ptr<const Tzor::Simulation::UseCardAISystemCommand> lastPlay;
};

struct EndlessSignIn : Tzor::Client::IAuthentication
{
    void Authenticate(std::function<void(bool)>, bool) override {}
};

struct WithTutorial
{
    WithTutorial() { Setup::FTEEnabled = true; }
    ~WithTutorial() { Setup::FTEEnabled = false; }
};

class MatchTest : public ClientFixture
{
protected:
    void SetUp() override
    {
        frameSeconds = 0; // time passes only when a test says so
        // A request to a path that isn't in `answers` is answered without a result. One to a path in `held` waits until
        // the test answers it.
        peer.Run("globalThis.answers = {}; globalThis.held = {}; globalThis.asked = [];"
                 "io.on('connection', (s) => s.onAny((path, text, ack) => {"
                 "  const request = JSON.parse(text);"
                 "  asked.push([path, request.body, request.headers['tzor-req-id']]);"
                 "  if (held[path]) held[path].push(ack);"
                 "  else if (answers[path]?.error) ack(answers[path].error, null);"
                 "  else ack(null, { ts: 1, result: answers[path] });"
                 "}));"
                 "globalThis.push = (name, payload) => socket.emit(name, null, { payload });");
        Answer("/servers/android/v3.0.1.json", R"({"server":")" + peer.Address() + "\"}");
        tables.SetConstant("PVP_STARTTIME_SYNC_PER_ACT", "true");
        Connect();
    }

    void Connect()
    {
        client.Connect();
        ASSERT_TRUE(Await([this] { return client.CurrentClient() && client.CurrentClient()->IsSocketOpen(); }));
        client.Session().user = {.id = "me"};
        client.Session().token = "token"; // without one, requests have no ids
        client.Session().stat.emplace();
    }

    void TearDown() override
    {
        Search().StopWaitingForMatch();
        client.Disconnect();
        Frame(0);
        Frame(0);
    }

    // Lets the time pass, and waits until all timers that are due by then have fired.
    void Elapse(double seconds)
    {
        const auto heard = std::make_shared<bool>(false);
        Tzor::Client::EasyTimer::SetTimeout(
            [heard] { Tzor::Trevane::MainThreadManager::Instance().QueueEvent([heard] { *heard = true; }); },
            static_cast<int>(seconds * 1000));
        clock.Advance(seconds + 0.01);
        ASSERT_TRUE(Await([&] { return *heard; }));
    }

    // Waits until all that the peer has sent so far has arrived, and the peer has got what the client said to that.
    void Settle() { Settle(*client.CurrentClient()); }
    void Settle(Tzor::Client::Client& connection)
    {
        bool answered = false;
        connection.At("/settle")->ForceSocket().Post<Tzor::Client::BaseResponseWrapper>(
            [&](const auto&, const auto&) { answered = true; });
        ASSERT_TRUE(Await([&] { return answered; }));
        Tzor::Client::AwaitReadyWork(client.Network().Context());
        peer.Run(""); // it may read this before what came over the socket, but not the next statement
    }

    void Push(const std::string& event, const std::string& payload)
    {
        peer.Run(fmt::format("push('{}', {})", event, payload));
        Settle();
    }

    // The bodies of the requests to this path since the last call.
    std::string Asked(const std::string& path)
    {
        Settle();
        peer.Run(fmt::format("globalThis.taken = asked.filter((each) => each[0] === '{0}');"
                             "asked = asked.filter((each) => each[0] !== '{0}')",
                             path));
        return Json::ToText(peer.Evaluate("taken.map((each) => each[1])"));
    }

    Tzor::Client::KrelPVPService& Matches() { return client.Get<Tzor::Client::KrelPVPService>(); }
    Tzor::Client::MatchSearch& Search() { return client.Get<Tzor::Client::MatchSearch>(); }
    Tzor::Client::SpectateService& Spectating() { return client.Get<Tzor::Client::SpectateService>(); }

    // A callback that adds the outcome of a search to `outcomes`.
    Tzor::Client::MatchSearch::MatchAnswer Note(const std::string& name)
    {
        return [=, this](const auto& error, const auto& match) {
            outcomes += name + (error ? " failed: " + error->message : match ? " found " + match->matchId : " nothing");
            outcomes += "\n";
        };
    }

    std::string TakeOutcomes() { return std::exchange(outcomes, {}); }

    // Searches, and finds this match, in which the client has slot 1.
    void EnterMatch(const std::string& id)
    {
        Search().SendMatchRequest({}, Note("search"));
        Push("matchFound", "{ match_id: '" + id + "', playerData: { slot: 1 } }");
        ASSERT_EQ(TakeOutcomes(), "search found " + id + "\n");
    }

    SocketIoPeer peer;
    Registered<Tzor::Client::IBattle, TestBattle> battle;
    Registered<Tzor::Client::IAuthentication, EndlessSignIn> signIn;
    WithTutorial tutorial;
    std::string outcomes;
};
