#pragma once
// Runs a whole client, including the look-up of its server's address, against a server whose answers the test sets.
// Frames run only while the test waits for something. Each lasts `frameSeconds` of the client's time.

#include "data/gamedata/Gamedata.h"
#include "engine/device/Preferences.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/IClientDisplay.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/MainThreadManager.h"
#include "net/client/ClientManager.h"
#include "peers/Messages.h"
#include "peers/TestServer.h"
#include "json/Json.h"

#include <gtest/gtest.h>

#include <chrono>
#include <deque>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

// Stands in for the screens: notes what the player would see, and presses the buttons.
struct TestDisplay : Tzor::Client::IClientDisplay
{
    std::vector<Tzor::Client::ClientAlert> alerts;
    std::set<Tzor::Client::LoadingView> loading; // shown now
    std::vector<std::string> log, callouts, urls;
    std::function<void()> consent; // call it to agree

    void ShowLoading(Tzor::Client::LoadingView view, bool) override { loading.insert(view); }
    void HideLoading(Tzor::Client::LoadingView view) override { loading.erase(view); }
    void ShowAlert(const Tzor::Client::ClientAlert& alert) override { alerts.push_back(alert); }
    void ShowCallout(const std::string& text) override { callouts.push_back(text); }
    void AppendLoginLog(const std::string& text) override { log.push_back(text); }
    void AskForConsent(std::function<void()> accepted) override { consent = std::move(accepted); }
    void OpenUrl(const std::string& url) override { urls.push_back(url); }

    // The messages of all alerts so far.
    std::string Messages() const
    {
        std::string all;
        for (const auto& alert : alerts)
            all += (all.empty() ? "" : " ") + alert.message;
        return all;
    }

    void Press()
    {
        const auto action = alerts.back().action;
        alerts.clear();
        action();
    }
};

// The game data that the client holds: empty tables, until a test changes them.
struct TestGamedata : Tzor::Trevane::Services::IGamedataProvider
{
    using GamedataWrapper = Tzor::Client::Gamedata::GamedataWrapper;

    std::shared_ptr<const GamedataWrapper> root = std::make_shared<GamedataWrapper>();

    std::shared_ptr<const GamedataWrapper> Gamedata() const override { return root; }
    bool Initialized() const override { return true; }

    void Edit(const std::function<void(GamedataWrapper&)>& change)
    {
        GamedataWrapper edited = *root;
        change(edited);
        root = Tzor::Client::Gamedata::MakeGamedata(std::move(edited));
    }

    void SetConstant(const std::string& key, const std::string& value)
    {
        Edit([&](GamedataWrapper& tables) {
            tables.constants.pk = "id";
            std::erase_if(tables.constants.items, [&](const auto& row) { return row.id == key; });
            tables.constants.items.push_back({key, value});
        });
    }
};

template <class Interface, class Provider> struct Registered : Provider
{
    Registered() { Tzor::Trevane::Services::ServiceLocator::Register<Interface>(*this); }
    ~Registered() { Tzor::Trevane::Services::ServiceLocator::Unregister<Interface>(*this); }
};

class ClientFixture : public testing::Test
{
protected:
    ClientFixture()
    {
        world.At(Engine::FramePhase::QUEUED_WORK)
            .Add({&Tzor::Trevane::MainThreadManager::Instance(), &Tzor::Trevane::MainThreadManager::Update});
        client.addresses = {.contentNetwork = server.Address() + "/", .defaultServer = server.Address()};
        // The test server opens no socket, so everything goes over HTTP. The client must not give up because it has no
        // socket.
        tables.SetConstant("socket_reconnect_wait_count", "1000000");

        Answer("/servers/android/v3.0.1.json", R"({"server":")" + server.Address() + "\"}");
        Answer("/user/guest", R"({"result":{"token":"guest"}})");
        Answer("/user/login/guest", LoginReply("access"));
        Answer("/user/login/token", LoginReply("access"));
    }

    ~ClientFixture() override
    {
        client.Object().Destroy();
        world.Step();
        Tzor::Trevane::MainThreadManager::Instance().Update();
    }

    static std::string LoginReply(const std::string& token)
    {
        return R"({"result":{},"user":{"_id":"u1"},"stat":{"league":1},"ts":1500000000000,"headers":{"token":")" +
               token + R"("},"gamedata":{"version":"1","hash":"h","url":"https://x/gd/data.json.gzip"}})";
    }

    static std::string ErrorReply(int statusCode, const std::string& message = "no")
    {
        return fmt::format(R"({{"error":{{"message":"{}","statusCode":{}}}}})", message, statusCode);
    }

    // Sets the replies to this path. The last one is repeated. An empty reply keeps the client waiting.
    void Answer(const std::string& path, const std::string& reply, const std::vector<std::string>& more = {})
    {
        std::lock_guard lock(mutex);
        replies[path] = {reply};
        replies[path].insert(replies[path].end(), more.begin(), more.end());
    }

    // The paths of all requests so far, without queries. Only those that begin with the prefix.
    std::vector<std::string> Seen(const std::string& prefix = "/")
    {
        std::lock_guard lock(mutex);
        std::vector<std::string> paths;
        for (const auto& request : requests)
            if (Path(request).starts_with(prefix))
                paths.push_back(Path(request));
        return paths;
    }

    TestServer::Request LastRequest(const std::string& path)
    {
        std::lock_guard lock(mutex);
        for (auto request = requests.rbegin(); request != requests.rend(); ++request)
            if (Path(*request) == path)
                return *request;
        return {};
    }

    void Frame()
    {
        if (frameSeconds > 0) // else nothing can time out
            AwaitMessages(client, localServer, server.Unanswered());
        Frame(frameSeconds);
    }
    void Frame(double seconds)
    {
        clock.Advance(seconds);
        world.Step();
    }

    // Runs frames until the condition holds. False if it doesn't within a real minute.
    template <class Condition> bool Await(const Condition& condition)
    {
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (!condition()) {
            if (std::chrono::steady_clock::now() > deadline)
                return false;
            Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return true;
    }

    void Pass(double seconds)
    {
        for (const double end = clock.RealTime() + seconds; clock.RealTime() < end;) {
            Frame();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
    }

    void LogIn()
    {
        client.Connect();
        ASSERT_TRUE(Await([&] { return client.IsClientReady(); })) << display.Messages();
    }

    double frameSeconds = 0.1;
    Tzor::Server::GameServer* localServer = nullptr; // the one that the client plays at, if it's no TestServer
    Engine::ManualClock clock;
    Engine::Preferences preferences;
    Engine::World world;
    Registered<Tzor::Client::IClientDisplay, TestDisplay> display;
    Registered<Tzor::Trevane::Services::IGamedataProvider, TestGamedata> tables;

private:
    static std::string Path(const TestServer::Request& request)
    {
        const std::string target(request.target());
        return target.substr(0, target.find('?'));
    }

    std::mutex mutex; // guards `replies` and `requests`
    std::map<std::string, std::deque<std::string>> replies;
    std::vector<TestServer::Request> requests;

protected:
    TestServer server{{.answer = [this](const TestServer::Request& request) -> std::optional<TestServer::Response> {
                           std::lock_guard lock(mutex);
                           requests.push_back(request);
                           const auto found = replies.find(Path(request));
                           if (found == replies.end())
                               return TestServer::Text(R"({"result":null})");
                           const std::string reply = found->second.front();
                           if (found->second.size() > 1)
                               found->second.pop_front();
                           return reply.empty() ? std::nullopt : std::optional(TestServer::Text(reply));
                       },
                       .greeting = {},
                       .reply = [](const std::string&) { return ""; }}};
    Tzor::Client::ClientManager& client = world.Create("Client").Add<Tzor::Client::ClientManager>();
};
