/*
 * Runs a turn-based match from the search to the result, over a connection of its own that lives
 * as long as the current login. ClientManager::Get reaches the service through TurnBasedLogin,
 * which opens and ends that connection. A search waits in unsentSearch for the socket, then ends
 * through the push matchFound, an answer or the timeout's fallback; these meet in OnMatchFound,
 * which sets up the match before it answers the caller. From then on matchId marks the running
 * match: pushes are filtered by it and requests carry it.
 */
#include "extras/net/match/PVPService.h"

#include "engine/scene/SceneObject.h"
#include "extras/foundation/RandomUtility.h"
#include "extras/net/match/TurnBasedEndpoints.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/Setup.h"
#include "foundation/events/MainThreadManager.h"
#include "foundation/text/Text.h"
#include "net/transport/Client.h"

namespace Tzor::Client {

using namespace ServiceRecords;

namespace {

// The events that SetUpMatch listens to. SendMatchComplete removes them by this list, so an event
// added there belongs here too.
constexpr const char* MATCH_EVENTS[] = {"pvpAction",      "startGame",       "oppDisconnected",
                                        "oppReconnected", "checkConnection", "connectionVerified"};

// Holds the service and the connection of the current login. It is on ClientManager's object.
class TurnBasedLogin : public Engine::Component
{
public:
    // Makes a new service when the login's client has changed, and otherwise returns the same one.
    // Without a login, the service gets no connection.
    PVPService& Service()
    {
        const auto current = ClientManager::Instance().CurrentClient();
        EndWithLogin();
        if (!service || login.lock() != current) {
            End();
            if (current)
                Open(ClientManager::Instance());
            login = current;
            service = std::make_shared<PVPService>(connection);
        }
        return *service;
    }

private:
    // Checked in each frame, so the connection also ends after a logout when nobody asks for the
    // service again.
    void OnUpdate() override { EndWithLogin(); }
    void OnDestroy() override { End(); }

    void Open(ClientManager& manager)
    {
        connection = std::make_shared<Client>(manager.Network(), manager.Http(), manager.GetURI());
        // The callback looks the service up when it runs, because the service is made only after
        // the connection that it takes.
        connection->onConnect = [this] { service->OnConnected(); };
        connection->onReconnectFailed = [this] { connection->Connect(); };
        hooks.InstallOn(*connection);
        connection->Connect();
    }

    void EndWithLogin()
    {
        // The weak pointer doesn't keep the login's client alive; it expires once the last owner
        // lets go.
        if (connection && login.expired())
            End();
    }

    void End()
    {
        // The member is emptied and onConnect removed before the disconnection, so that nothing
        // reaches a service that is about to go.
        if (const auto ending = std::exchange(connection, nullptr)) {
            ending->onConnect = {};
            ending->Disconnect();
        }
        service.reset();
    }

    // Declared before the connection and therefore destroyed after it, as the connection has these
    // hooks installed.
    ClientHooks hooks{ClientManager::Instance()};
    std::weak_ptr<Client> login;
    std::shared_ptr<Client> connection;
    std::shared_ptr<PVPService> service;
};

} // namespace

template <> PVPService& ClientManager::Get<PVPService>() const
{
    return Object().GetOrAdd<TurnBasedLogin>().Service();
}

// A waiting callback is answered through the main-thread queue, never from within the destructor.
PVPService::~PVPService()
{
    if (onMatchFound)
        Trevane::MainThreadManager::Instance().QueueEvent(
            [callback = std::move(onMatchFound)] { callback(ResponseError::Aborted(), {}); });
}

template <class T> void PVPService::ListenInMatch(const std::string& event, std::function<void(const T&)> handler)
{
    // The id is compared when a message comes, so late pushes of an earlier match are dropped.
    Listen<T>(event, [this, handler = std::move(handler)](const T& message) {
        if (message.matchId == matchId)
            handler(message);
    });
}

void PVPService::SendMatchRequest(const Team& team, MatchAnswer<MatchFoundResponse> callback)
{
    // An id left from the last match would make OnMatchFound ignore the new one. A search that
    // still waits is answered as aborted before its callback is replaced.
    matchId.clear();
    AnswerRequest(ResponseError::Aborted(), {});
    onMatchFound = std::move(callback);
    Listen<MatchFoundResponse>("matchFound", [this](const auto& found) { OnMatchFound(found); });
    // The time runs from here, so waiting for the socket counts too.
    matchTimeout.Start(Gamedata::ConstantWrapper().GetPVPMatchSendAsyncTimeoutSeconds(),
                       [=, this] { SendAsyncMatchRequest(team); });
    // The answer settles the search only on an error or for a match against the computer.
    // Otherwise the opponent comes later, by the push matchFound.
    unsentSearch = [=, this] {
        Send(Endpoints::REQUEST_TURN_MATCH, team, [=, this](const Error& error, const MatchFoundResponse& found) {
            if (error)
                SendAsyncMatchRequest(team);
            else if (found.isAsync)
                OnMatchFound(found);
        });
    };
    // Without a connection no onConnect would follow, so the search is sent at once.
    if (const auto connection = CurrentClient(); !connection || connection->IsSocketOpen())
        OnConnected();
}

void PVPService::OnConnected()
{
    // Taken out before it runs, so a reconnection doesn't send it twice, and StopWaiting can clear
    // the member while the search is running.
    if (const auto search = std::exchange(unsentSearch, {}))
        search();
}

void PVPService::SendAsyncMatchRequest(const Team& team)
{
    StopWaiting();
    // The search may have been cancelled or have found its match in the meantime.
    if (!onMatchFound || !matchId.empty())
        return;
    // Forced to HTTP, so that this fallback doesn't depend on the socket.
    Send(
        Endpoints::REQUEST_ASYNC_MATCH, team,
        [this](const Error& error, const MatchFoundResponse& found) { TakeAsyncMatch(error, found); },
        [](RequestBuilder& request) { request.ForceHTTP(); });
}

void PVPService::SendTrainingMatchRequest(const Team& team, MatchAnswer<MatchFoundResponse> callback)
{
    matchId.clear();
    AnswerRequest(ResponseError::Aborted(), {});
    onMatchFound = std::move(callback);
    Send(Endpoints::REQUEST_TURN_TRAINING, team,
         [this](const Error& error, const MatchFoundResponse& found) { TakeAsyncMatch(error, found); });
}

void PVPService::TakeAsyncMatch(const Error& error, const MatchFoundResponse& found)
{
    if (error)
        AnswerRequest(error, {});
    else
        OnMatchFound(found);
    // Comes after OnMatchFound because SetUpMatch clears the flag. These matches don't wait for
    // startGame.
    isReady = true;
}

void PVPService::AnswerRequest(const Error& error, const std::optional<MatchFoundResponse>& found)
{
    // Emptied before the call, so each callback is answered once and may itself start another
    // search.
    if (const auto callback = std::exchange(onMatchFound, {}))
        callback(error, found);
}

void PVPService::OnMatchFound(MatchFoundResponse found)
{
    StopWaiting();
    if (!onMatchFound || !matchId.empty())
        return;
    // A trainer's nickname is the id of a text; found is a copy and can be changed.
    if (found.isTrainer)
        found.opponent.nickname = Trevane::Localize(found.opponent.nickname);
    isAsync = found.isAsync;
    isTrainerMatch = found.isTrainer;
    opponentInfo = found.opponent;
    pcInfo = found.pc;
    SetUpMatch(found.matchId, found.seed);
    AnswerRequest({}, found);
}

void PVPService::SetUpMatch(const std::string& id, int seed)
{
    matchId = id;
    isReady = false;
    Trevane::RandomUtility::SetSeed(seed);
    ListenInMatch<PVPAction>("pvpAction", [this](const auto&) { ShowPoorConnection(false); });
    ListenInMatch<StartGameMessage>("startGame", [this](const StartGameMessage& start) {
        // The seed from startGame replaces the one given when the match was found.
        Trevane::RandomUtility::SetSeed(start.seed);
        isReady = true;
    });
    ListenInMatch<OppDisconnectMessage>("oppDisconnected", [this](const auto&) { ShowPoorConnection(false); });
    ListenInMatch<OppReconnectMessage>("oppReconnected", [this](const auto&) { isReady = false; });
    ListenInMatch<CheckConnectionMessage>("checkConnection", [this](const auto&) {
        Send(Endpoints::CONNECTION_VERIFIED, {{"match_id", matchId}});
    });
    ListenInMatch<ConnectionVerifiedMessage>("connectionVerified", [this](const auto&) { ShowPoorConnection(false); });
}

// Leaves onMatchFound set: whoever stops a search for good must also answer it.
void PVPService::StopWaiting()
{
    unsentSearch = {};
    matchTimeout.Stop();
    Off("matchFound");
}

void PVPService::SendMatchRequestCancel(Done callback)
{
    StopWaiting();
    // The searcher is answered at once, without waiting for the server to confirm.
    AnswerRequest(ResponseError::Aborted(), {});
    Send(Endpoints::CANCEL_TURN_MATCH, {{"match_id", matchId}}, std::move(callback));
}

void PVPService::SendMatchReconnect(MatchAnswer<MatchReconnectMessage> callback)
{
    if (!Setup::ReconnectMatch) {
        callback({}, {});
        return;
    }
    Send(Endpoints::RECONNECT_TURN_MATCH, {{"match_id", ""}},
         [=, this](const Error& error, const MatchReconnectMessage& running) {
             if (error || running.id.empty()) {
                 callback({}, {});
                 return;
             }
             const Model::User* user = ClientManager::Instance().User();
             // The player is recognised by nickname. Without a user, all players go to
             // opponentInfo and the last one stays.
             for (const PlayerInfo& player : running.players)
                 (user && player.nickname == user->nickname ? pcInfo : opponentInfo) = player;
             isAsync = running.isAsync;
             SetUpMatch(running.id, running.seed);
             callback({}, running);
         });
}

void PVPService::SendMatchReady()
{
    Send(Endpoints::TURN_READY, {{"match_id", matchId}});
}

void PVPService::SendAction(PVPAction action)
{
    // Overwrites the id that the caller may have set.
    action.matchId = matchId;
    Send(Endpoints::TURN_ACT, action);
}

void PVPService::SendTargetChange(int target)
{
    if (!isAsync)
        Send(Endpoints::TURN_TARGET, {matchId, target});
}

void PVPService::SendEmote(const std::string& emoteId)
{
    // The emote comes before the match id here, whereas the target's record begins with the match
    // id.
    if (!isAsync)
        Send(Endpoints::TURN_EMOTE, {emoteId, matchId});
}

void PVPService::SendCheckConnection()
{
    ShowPoorConnection(true);
    Send(Endpoints::CHECK_CONNECTION, {{"match_id", matchId}});
}

void PVPService::ShowPoorConnection(bool isPoor)
{
    if (!isPoor || isAsync)
        poorConnection.reset();
    else if (!poorConnection)
        poorConnection.emplace();
}

void PVPService::SendMatchForfeit(int stars, Answer<PVPMatchCompleteResponse> callback)
{
    // The match is completed with result 0 even if the forfeit request fails.
    Send(Endpoints::FORFEIT_MATCH, {{"match_id", matchId}},
         [=, this](const Error&) { SendMatchComplete(0, stars, callback); });
}

void PVPService::SendMatchComplete(int result, int stars, Answer<PVPMatchCompleteResponse> callback)
{
    // Pushes stop before the result is sent, but matchId stays until the next search.
    for (const char* event : MATCH_EVENTS)
        Off(event);
    ShowPoorConnection(false);
    Send(Endpoints::COMPLETE_TURN_MATCH,
         {{"match_id", matchId}, {"result", result}, {"stars", stars}, {"opp_stars", 0}}, std::move(callback));
}

} // namespace Tzor::Client
