#pragma once
// The way to the game server: finds it, logs in, holds the connection and the services, and knows the player and the
// server's time. Start-up makes one, as a component of an object that stays for the whole run:
//
//     auto& client = object.Add<ClientManager>();
//     client.Connect();
//     ...
//     ClientManager::Instance().Get<GuildService>().SearchGuild(query, callback);
//
// Each login has a Client and services of its own. Requests of an earlier login answer Aborted, and their late replies
// change nothing: keep no pointer to a service. Main thread only.

#include "foundation/Providers.h"
#include "net/client/ClientHooks.h"
#include "net/client/ClientListener.h"
#include "net/client/ServerClock.h"
#include "net/login/LoginSteps.h"
#include "net/login/PlayerSession.h"
#include "net/login/PushRegistration.h"
#include "net/login/ServerFinder.h"
#include "net/requests/Services.h"
#include "net/telemetry/ConnectionSpeed.h"
#include "net/telemetry/SlowRequestSign.h"

#include <memory>
#include <string>
#include <vector>

namespace Tzor::Client {

class Client;
class HttpClient;
class NetworkThread;
struct SocketIoError;

class ClientManager : public Engine::Component,
                      public Trevane::Services::IUserStatProvider,
                      public Trevane::Services::IUserProvider,
                      public Trevane::Services::ITimeProvider
{
public:
    ServerAddresses addresses; // where the search for the server begins; to be set before Connect

    ClientManager();
    ~ClientManager() override;
    static ClientManager& Instance(); // start-up has made it before anybody asks
    static ClientManager* Existing(); // null before start-up has made it

    // Logs in from scratch. IsClientReady says when the game can begin.
    void Connect();

    // Ends the connection and any login that is under way. Nobody is logged in afterwards. With `reconnect`, the
    // listeners hear CONNECTING, since another connection follows.
    void Disconnect(bool reconnect = false);

    bool IsClientReady() const { return hasClientDataDownloaded; }
    bool Initialized() const override { return hasClientDataDownloaded; }

    ConnectionState State() const { return state; }
    bool IsConnected() const { return state == ConnectionState::CONNECTED; }
    void RegisterSubsystem(ClientListener& listener); // the listener hears of each later change of the state
    void UnRegisterSubsystem(ClientListener& listener);
    bool AreAllSubsystemsReady() const;

    // The service of class T. While there is no connection, it answers Aborted.
    template <class T> T& Get() const { return static_cast<T&>(*services.at(typeid(T))); }

    std::shared_ptr<Client> CurrentClient() const { return client; } // null while there is none
    const std::string& GetURI() const { return uri; }                // of the game server

    // The player's records are null before the login. The next reply may replace them, so keep no pointer.
    const Model::User* User() const override { return session.user ? &*session.user : nullptr; }
    const Model::UserStat* UserStat() const override { return session.stat ? &*session.stat : nullptr; }
    const Model::UserStat* PreviousUserStat() const override
    {
        return session.previousStat ? &*session.previousStat : nullptr;
    }
    void StoreCurrentUserStat() override { session.previousStat = session.stat; }

    // For changes of the player's records that no reply brings.
    PlayerSession& Session() { return session; }

    const ServerClock& ServerTime() const { return clock; }
    double GetUTCTime() const override { return clock.GetUTCTime(); }

    ConnectionSpeed& Speed() { return connectionSpeed; }
    PushRegistration& Push() { return push; }
    const std::string& DeviceToken() const { return push.DeviceToken(); }

    void StopHeartbeat() { heartbeat.Stop(); } // until the next login

    void RenewToken(); // deletes the access token, which is no longer valid, and logs in again

    // The address of the file with a language's texts, in the same folder as the game data.
    std::string LocalizationUrl(std::string_view language) const;

    // For classes that download files themselves, over the same connections.
    NetworkThread& Network() { return *network; }
    HttpClient& Http() { return *http; }

private:
    friend class BootDownloads;
    friend class ClientHooks;
    friend class LoginSteps;

    void OnCreate() override;
    void OnUpdate() override;
    void OnPause(bool paused) override;
    void OnQuit() override;
    void OnDestroy() override;

    void SetupClient(const std::string& address);
    void SetState(ConnectionState newState);
    bool IsForceCloseSocketEnabled() const;
    void RenewConnections(); // reopens all connections, since some devices go on using dead ones

    void OnConnected();
    void OnDisconnected();
    void OnError(const SocketIoError& error);

    void SetClientDataDownloaded();
    void StartHeartbeatCoroutine();
    Engine::Routine Heartbeats();
    Engine::Routine CheckAuthentication();

    const std::unique_ptr<NetworkThread> network;
    const std::unique_ptr<HttpClient> http;
    std::string uri;
    std::shared_ptr<Client> client;
    Services services;
    ConnectionState state = ConnectionState::DISCONNECTED;
    std::vector<Engine::Handle<ClientListener>> subSystems;

    PlayerSession session;
    ServerClock clock;
    SlowRequestSign slowRequestSign;
    ConnectionSpeed connectionSpeed;
    ClientHooks hooks{*this};
    PushRegistration push{*this};
    LoginSteps login{*this};
    Engine::RoutineHandle heartbeat;
    bool hasClientDataDownloaded = false;
    int excusedAttempts = 0;   // failed during a battle against the bot, so they mustn't end the login right after it
    double pauseStartTime = 0; // seconds since start-up
};

} // namespace Tzor::Client
