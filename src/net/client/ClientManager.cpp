/*
 * Runs a login from Connect to Disconnect and spreads the connection's state. Connect clears the
 * previous login and starts the login steps; SetupClient then builds a client, hangs the callbacks
 * and hooks on it, and replaces the services. The client's events come back through OnConnected,
 * OnDisconnected and OnError, and SetState passes changes on to the registered listeners.
 * Heartbeats, pauses and expired tokens act on the same session, and a new login goes through
 * ClientErrorManager's OnConfirmQuit.
 */
#include "net/client/ClientManager.h"

#include "engine/Port.h"
#include "engine/ports/SocialNetwork.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Awaited.h"
#include "engine/time/Clock.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/Neighbour.h"
#include "foundation/ServiceLocator.h"
#include "foundation/Setup.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/time/TimeHelper.h"
#include "net/client/ClientErrorManager.h"
#include "net/login/AccountTokens.h"
#include "net/match/MatchSearch.h"
#include "net/neighbours/IBattle.h"
#include "net/neighbours/IChat.h"
#include "net/neighbours/IGameMode.h"
#include "net/services/SessionService.h"
#include "net/telemetry/TelemetryManager.h"
#include "net/transport/Client.h"
#include "net/transport/HttpClient.h"
#include "net/transport/NetworkThread.h"

#include <boost/algorithm/string/case_conv.hpp>

#include <stdexcept>

namespace Tzor::Client {

using Trevane::GameEventsConstants;
using Trevane::GameEventsManager;
using Trevane::Services::ServiceLocator;

namespace {

constexpr double MAX_PAUSE_SECONDS = 90; // after a longer pause, the player is logged in again

ClientManager* instance = nullptr;

} // namespace

// Services are made without a client here, so Get finds an entry for each of them even before the
// first login.
ClientManager::ClientManager()
    : network(std::make_unique<NetworkThread>()), http(std::make_unique<HttpClient>(*network)),
      services(MakeServices({}))
{
    instance = this;
}

ClientManager::~ClientManager()
{
    // If a later object has taken over the pointer, the end of this one must not clear it.
    if (instance == this)
        instance = nullptr;
}

ClientManager* ClientManager::Existing()
{
    return instance;
}

ClientManager& ClientManager::Instance()
{
    if (!instance)
        throw std::logic_error("there is no ClientManager yet");
    return *instance;
}

void ClientManager::OnCreate()
{
    ServiceLocator::Register<Trevane::Services::IUserStatProvider>(*this);
    ServiceLocator::Register<Trevane::Services::IUserProvider>(*this);
    ServiceLocator::Register<Trevane::Services::ITimeProvider>(*this);
    Object().Add<ClientErrorManager>();
}

void ClientManager::OnQuit()
{
    // Done before OnDestroy disconnects: the reminder needs the player's data, and the server must hear that the search
    // is cancelled.
    push.ScheduleAllLocalNotifications();
    Get<MatchSearch>().StopWaitingForMatch();
}

void ClientManager::OnDestroy()
{
    Disconnect();
    ServiceLocator::Unregister<Trevane::Services::IUserStatProvider>(*this);
    ServiceLocator::Unregister<Trevane::Services::IUserProvider>(*this);
    ServiceLocator::Unregister<Trevane::Services::ITimeProvider>(*this);
}

void ClientManager::Connect()
{
    // Listeners hear CONNECTING before the login steps begin, and nothing of the earlier login is
    // still running by then.
    Disconnect(true);
    login.Start();
}

void ClientManager::Disconnect(bool reconnect)
{
    login.Stop();
    StopHeartbeat();
    Get<MatchSearch>().StopWaitingForMatch(); // while the search can still be cancelled at the server
    // CurrentClient answers null from here on, while the local pointer keeps the old client alive
    // until it has disconnected. A second Disconnect finds no client and skips this block.
    if (const auto ending = std::exchange(client, nullptr)) {
        if (IsForceCloseSocketEnabled())
            http->CloseAll();
        ending->Disconnect();
    }
    // The player's statistics and id stay in the session; ClientHooks::ApplyUser drops the old
    // records when a different id arrives.
    session.user.reset();
    session.token.clear();
    session.gamedata.reset();
    session.hasBillingKey = false;
    slowRequestSign.Stop();
    Neighbour<IChat>().ResetChatConnection();
    if (reconnect) {
        // Reset before SetState, so listeners that hear CONNECTING already see IsClientReady as
        // false.
        hasClientDataDownloaded = false;
        SetState(ConnectionState::CONNECTING);
    }
}

void ClientManager::SetupClient(const std::string& address)
{
    push.Initialize();
    uri = address;
    client = std::make_shared<Client>(*network, *http, uri);
    // Callbacks and hooks are in place before Connect, so no event or request of this client can
    // miss them.
    client->onConnect = [this] { OnConnected(); };
    client->onDisconnect = [this] { OnDisconnected(); };
    client->onError = [this](const SocketIoError& error) { OnError(error); };
    client->onReconnectFailed = [this] { client->Connect(); };
    hooks.InstallOn(*client);
    if (!Setup::ForceHTTP)
        client->Connect();

    // The new services are bound to this client. References obtained from Get before this line
    // belong to the old set.
    services = MakeServices(client);
    for (const auto& [type, service] : services)
        service->OnStart();
    // With ForceHTTP no socket is opened, so OnConnected would never announce the state. Only when
    // ForceSocketIO is set without ForceHTTP do the listeners wait for the socket.
    if (Setup::ForceHTTP || !Setup::ForceSocketIO)
        SetState(ConnectionState::CONNECTED);
}

void ClientManager::SetState(ConnectionState newState)
{
    state = newState;
    hooks.ForgetReplies();
    std::erase_if(subSystems, [](const auto& listener) { return !listener; });
    // Walks over a copy, since a listener may register or unregister others while it is told. The
    // handle is asked again for each one, because an earlier listener may have destroyed it.
    for (const auto& listener : std::vector(subSystems))
        if (auto* living = listener.Get())
            living->OnSubSystemState(newState);
}

void ClientManager::RegisterSubsystem(ClientListener& listener)
{
    // Registering twice has no effect, so a listener is told once per change. The current state
    // isn't sent: a new listener stays at its initial DISCONNECTED until the next SetState.
    if (std::find(subSystems.begin(), subSystems.end(), Engine::Handle(&listener)) == subSystems.end())
        subSystems.emplace_back(&listener);
}

void ClientManager::UnRegisterSubsystem(ClientListener& listener)
{
    std::erase(subSystems, Engine::Handle(&listener));
}

bool ClientManager::AreAllSubsystemsReady() const
{
    // Destroyed listeners don't hold up the others, and an empty list counts as ready.
    return std::all_of(subSystems.begin(), subSystems.end(), [](const auto& listener) {
        const auto* living = listener.Get();
        return !living || living->SubSystemState() == ConnectionState::CONNECTED;
    });
}

bool ClientManager::IsForceCloseSocketEnabled() const
{
    return Gamedata::ConstantWrapper().IsForceStreamCloseEnabled();
}

void ClientManager::RenewConnections()
{
    if (!client)
        return;
    // Unlike Disconnect, this keeps the client, the services and the session, so the player stays
    // logged in.
    http->CloseAll();
    client->Disconnect();
    client->Connect();
}

void ClientManager::OnConnected()
{
    // Services and chat are told first; listeners and the broadcast follow once the heartbeat has
    // been requested.
    for (const auto& [type, service] : services)
        service->OnConnected();
    Neighbour<IChat>().OnReconnect();
    Get<SessionService>().HeartbeatCall();
    SetState(ConnectionState::CONNECTED);
    GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::ON_SOCKET_CONNECTED);
}

void ClientManager::OnDisconnected()
{
    SetState(ConnectionState::DISCONNECTED);
    GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::ON_SOCKET_DISCONNECTED);
}

void ClientManager::OnError(const SocketIoError& error)
{
    if (error.kind != SocketIoError::Kind::INTERNAL)
        return;
    const int attempts = client->Socket()->ReconnectAttempts();
    // While the server isn't needed, all attempts so far are excused. Say the limit is 5 and a bot
    // battle ends at attempt 7: attempt 11 counts as 4, and attempt 12 as 5, which is fatal. The
    // minimum covers a counter that has started again: 7 excused and a new count of 1 give 0
    // instead of -6.
    excusedAttempts = Neighbour<IBattle>().NeedsServer() ? std::min(excusedAttempts, attempts) : attempts;
    if (attempts - excusedAttempts >= Gamedata::ConstantWrapper().GetSocketReconnectWaitCount())
        ClientErrorManager::Instance().HandleFatalError("ID_ERROR_CONNECTION_FAILED");
}

void ClientManager::RenewToken()
{
    // If there is no token to delete, the next login would fail in the same way.
    if (AccountTokens::GetAccessToken().empty())
        return ClientErrorManager::Instance().HandleFatalError("ID_ERROR_INVALID_SESSION");
    // Must come before OnConfirmQuit, which leads to the next Connect: ClientHooks would otherwise
    // put the same token on that login's requests.
    AccountTokens::DeleteAccessToken();
    ClientErrorManager::Instance().OnConfirmQuit();
}

std::string ClientManager::LocalizationUrl(std::string_view language) const
{
    const std::string url = session.gamedata ? session.gamedata->url : "";
    // For "data/v5.json" and "DE" the result is "data/loc_de.json.gzip". Without game data, or
    // without a slash in its address, it is "/loc_de.json.gzip".
    const auto end = url.rfind('/');
    const std::string code = boost::to_lower_copy(std::string(language));
    return fmt::format("{}/loc_{}.json.gzip", end == std::string::npos ? "" : url.substr(0, end), code);
}

void ClientManager::SetClientDataDownloaded()
{
    // Set first, so IsClientReady is already true for whatever the game mode does in its callback.
    hasClientDataDownloaded = true;
    Neighbour<IGameMode>().OnClientDataDownloaded();
}

void ClientManager::StartHeartbeatCoroutine()
{
    // Stops a loop that is still running, so that two never beat side by side.
    heartbeat.Stop();
    heartbeat = StartRoutine(Heartbeats());
}

Engine::Routine ClientManager::Heartbeats()
{
    // The wait begins at the answer, not at the sending: with a timeout of 30 seconds and an
    // answer after 2, beats are 32 seconds apart. The player is checked once per round, so the
    // loop ends by itself after a logout.
    while (User()) {
        Engine::Awaited<Error> answer;
        Get<SessionService>().HeartbeatCall(answer);
        co_await answer;
        co_await Engine::Seconds(Gamedata::ConstantWrapper().GetHeartbeatTimeout());
    }
}

void ClientManager::OnUpdate()
{
    slowRequestSign.Update(client.get());
}

void ClientManager::OnPause(bool paused)
{
    const double now = Trevane::TimeHelper::RealtimeSinceStartup();
    if (paused) {
        push.ScheduleAllLocalNotifications();
        pauseStartTime = now;
        return;
    }
    push.ClearLocalNotification();
    Engine::Port<Engine::SocialNetwork>::Get().Activate();
    // A long pause ends in a new login, unless there is no client yet or an alert already leads to the next login.
    if (now - pauseStartTime < MAX_PAUSE_SECONDS) {
        Get<SessionService>().HeartbeatCall();
        Neighbour<IChat>().ResetChatConnection();
    } else if (client && !ClientErrorManager::Instance().IsFatalErrorActive()) {
        // 89 seconds away cost only a heartbeat and a new chat connection; from 90 on, this
        // routine starts a new login.
        StartRoutine(CheckAuthentication());
    }
}

Engine::Routine ClientManager::CheckAuthentication()
{
    // Lets OnPause return before the login is taken down, as the rest runs in the next frame.
    co_await Engine::NextFrame();
    TelemetryManager::Instance().ReportDebugEvent(TelemetryManager::TELEMETRY_DEBUG_GPG, "ClientManager",
                                                  "CheckAuthentication", "application resume");
    // Called directly, so the player returns to the title screen without having to confirm an
    // alert.
    ClientErrorManager::Instance().OnConfirmQuit();
}

} // namespace Tzor::Client
