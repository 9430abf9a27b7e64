#include "net/client/ClientHooks.h"

#include "engine/Log.h"
#include "engine/Port.h"
#include "engine/ports/Device.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/IClientDisplay.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/BuildInfo.h"
#include "net/client/ClientErrorManager.h"
#include "net/client/ClientManager.h"
#include "net/login/AccountTokens.h"
#include "net/neighbours/IBattle.h"
#include "net/neighbours/ICards.h"
#include "net/neighbours/IDeviceIdentity.h"
#include "net/neighbours/IDownloads.h"
#include "net/neighbours/IInventory.h"
#include "net/neighbours/IProducts.h"
#include "net/transport/Client.h"
#include "net/transport/Url.h"

namespace Tzor::Client {

namespace {

// Errors on these paths are silent during a login, so they don't end the login. The login can do without the answers,
// except for that of "/user/login/guest", where LoginSteps handles the errors itself.
constexpr std::string_view OPTIONAL_AT_LOGIN[] = {
    "/open-analytics", "/user/heartbeat", "/user/consent", "/achievements", "/gifts", "/store", "/user/login/guest"};

bool IsOptionalAtLogin(std::string_view path)
{
    return std::find(std::begin(OPTIONAL_AT_LOGIN), std::end(OPTIONAL_AT_LOGIN), path) != std::end(OPTIONAL_AT_LOGIN);
}

void OpenStore()
{
    // The game data names the store's address, but a client that is too old may be refused before it has any game data.
    std::string address = Gamedata::ConstantWrapper().GetAndroidStore();
    if (address.empty())
        address = "https://www.vortiglade.example/get";
    if (const auto url = ParseUrl(address); url && url->scheme == "https")
        Neighbour<IClientDisplay>().OpenUrl(address);
    else
        Engine::LogError("not a safe store address: \"{}\"", address);
}

// The game can't go on without the update, so the alert is shown again when the player comes back from the store.
void DemandUpdate()
{
    Neighbour<IClientDisplay>().ShowAlert({.title = "ID_ERROR_FORCE_UPDATE_TITLE",
                                           .message = "ID_ERROR_FORCE_UPDATE_MESSAGE",
                                           .button = "ID_ERROR_FORCE_UPDATE_BUTTON",
                                           .action = [] {
                                               OpenStore();
                                               DemandUpdate();
                                           }});
}

using Reaction = void (*)(ClientManager& manager);

// The reactions to some status codes, regardless of the error's other members.
const std::map<int, Reaction>& Reactions()
{
    using namespace ClientErrorCodes;
    static const std::map<int, Reaction> reactions = {
        {STATUS_MAINTENANCE_MODE,
         [](ClientManager&) { ClientErrorManager::Instance().HandleFatalError("ID_ERROR_MAINTENANCE_MODE"); }},
        {INVALID_SESSION_FORCE_LOGOUT,
         [](ClientManager&) { ClientErrorManager::Instance().HandleFatalError("ID_ERROR_INVALID_SESSION"); }},
        {DATA_UPDATE,
         [](ClientManager&) {
             if (ClientErrorManager::Instance().BeginFatalError())
                 Neighbour<IClientDisplay>().ShowAlert(
                     {.title = "ID_ERROR_GAMEDATAUPDATE_TITLE",
                      .message = "ID_ERROR_GAMEDATAUPDATE_MESSAGE",
                      .button = "ID_ERROR_GAMEDATA_UPDATE_BUTTON",
                      .action = [] { ClientErrorManager::Instance().OnConfirmQuit(); }});
         }},
        {STATUS_FORCE_UPDATE,
         [](ClientManager&) {
             if (ClientErrorManager::Instance().BeginFatalError())
                 DemandUpdate();
         }},
        {TOKEN_EXPIRE_STATUS_CODE, [](ClientManager& manager) { manager.RenewToken(); }},
    };
    return reactions;
}

} // namespace

bool ClientHooks::ActsOn(int statusCode)
{
    return Reactions().contains(statusCode);
}

void ClientHooks::InstallOn(Client& client)
{
    client.Middleware()
        .BeforeRequest([this](RequestBuilder& request) {
            if (!manager.IsClientReady() && IsOptionalAtLogin(request.Path()))
                request.Background();
            AddHeaders(request);
            if (!request.IsBackground() && request.Attempt() == 0)
                manager.slowRequestSign.Restart();
        })
        .AfterResponse([this](const Error& error, const BaseResponseWrapper& reply) {
            OnResponse(error, reply);
            if (!reply.originalRequest || !reply.originalRequest->IsBackground())
                manager.slowRequestSign.Stop();
        });
    // Sent when another player or another device has changed something. The push itself is empty: the reply to its
    // acknowledgement brings the changed records.
    client.On<BaseResponseWrapper>("recordsChanged", [](auto&&...) {});
}

void ClientHooks::AddHeaders(RequestBuilder& request) const
{
    const PlayerSession& session = manager.Session();
    const std::string id = session.ServerIdOf(request.RequestId());
    if (!id.empty())
        request.Header("tzor-req-id", id);
    if (const std::string token = id.empty() ? AccountTokens::GetAccessToken() : session.token; !token.empty())
        request.Header("tzor-token", token);

    auto& device = Engine::Port<Engine::Device>::Get();
    request.Header("tzor-device-id", Neighbour<IDeviceIdentity>().DeviceID())
        .Header("tzor-version", BuildInfo::APP_VERSION)
        .Header("tzor-platform", device.Platform())
        .Header("tzor-bundle", device.Bundle())
        .Header("tzor-cl", std::to_string(BuildInfo::CL));
    if (const auto version = Neighbour<IDownloads>().Version(); !version.empty())
        request.Header("tzor-data-version", version);
}

void ClientHooks::OnResponse(const Error& error, const BaseResponseWrapper& reply)
{
    if (error)
        return OnError(*error);
    if (!reply.responseId.empty() && !receivedMessages.insert(reply.responseId).second)
        return; // the server has sent this reply again, and its contents are out of date by now
    ClientErrorManager::Instance().ResetErrorCounter();
    Apply(reply);
}

void ClientHooks::OnError(const ResponseError& error)
{
    // Connections aren't renewed during a login, since that would cancel the login's own requests. If a login fails,
    // the next one opens new connections. Nor are they after a refusal without a status: it has come over a good one.
    const bool isUnreachable = error.fatal && error.retriable;
    if (isUnreachable && error.statusCode == 0 && manager.IsClientReady() && manager.IsForceCloseSocketEnabled())
        manager.RenewConnections();

    const auto reaction = Reactions().find(error.statusCode);
    if (reaction != Reactions().end())
        return reaction->second(manager);
    if (error.silent || (isUnreachable && !Neighbour<IBattle>().NeedsServer()))
        return;
    if (error.fatal || !manager.IsClientReady())
        ClientErrorManager::Instance().HandleFatalError(error.message);
    else
        ClientErrorManager::Instance().ShowErrorMessage(error.message);
}

void ClientHooks::Apply(const BaseResponseWrapper& reply)
{
    PlayerSession& session = manager.Session();
    if (reply.user)
        ApplyUser(*reply.user);
    // A null header reads as an empty text, which must not replace the player's token. A known token isn't written to
    // the device again.
    if (const auto token = reply.headers.find("token");
        token != reply.headers.end() && !token->second.empty() && token->second != session.token) {
        session.token = token->second;
        AccountTokens::SetAccessToken(token->second);
    }
    if (reply.stat)
        ApplyStat(*reply.stat);
    if (reply.inventory)
        Neighbour<IInventory>().UpdateInventory(*reply.inventory);
    if (reply.card)
        Neighbour<ICards>().UpdateCard(*reply.card);
    if (reply.deck)
        Neighbour<ICards>().UpdateDeck(*reply.deck);
    if (reply.originalRequest)
        manager.clock.Synchronise(reply.ts, reply.originalRequest->SentAt());
    if (reply.gamedata)
        session.gamedata = reply.gamedata;
    if (const auto key = reply.headers.find("android-key"); key != reply.headers.end() && !key->second.empty()) {
        session.hasBillingKey = true;
        Neighbour<IBilling>().Initialize(key->second);
    }
    for (const auto& [header, setting] :
         {std::pair("fyber-app-id", &session.fyberAppId), {"fyber-client-key", &session.fyberClientKey}})
        if (const auto value = reply.headers.find(header); value != reply.headers.end())
            *setting = value->second;
    if (Gamedata::CurrentGamedata() && manager.CurrentClient())
        manager.connectionSpeed.Check(manager.CurrentClient()->GetAverageLatency());
}

void ClientHooks::ApplyUser(const Model::User& user)
{
    PlayerSession& session = manager.Session();
    session.user = user;
    if (!user.id || *user.id == std::exchange(session.playerId, *user.id))
        return;
    // Another player has logged in: the new records mustn't be merged or compared with the previous player's.
    session.stat.reset();
    session.previousStat.reset();
    Neighbour<IInventory>().ClearInventory();
    Neighbour<ICards>().ClearCardsAndDecks();
}

void ClientHooks::ApplyStat(const Model::UserStat& stat)
{
    auto& known = manager.Session().stat;
    const bool isPromoted = known && stat.league > known->league && Gamedata::CurrentGamedata();
    known = stat;
    if (isPromoted)
        Neighbour<ICards>().CheckAndUnlockTowersAndAbilitiesForLeague(stat.league);
    Trevane::GameEventsManager::Instance().BroadcastMessage(Trevane::GameEventsConstants::USER_STATS_UPDATED);
}

} // namespace Tzor::Client
