/*
 * Sends named messages over the socket and answers small questions about the player's session. The
 * senders are layered: SendMessageTo, SendMessage and the JSON form of Send all end in
 * SendMessageCB, which alone emits, and the two-string form of Send builds on the JSON form. The
 * session functions keep no state of their own but read the ClientManager or the encrypted
 * preferences at each call. ClientEventListeners remembers which events it has subscribed, so that
 * it subscribes to each only once.
 */
#include "extras/net/client/ClientTools.h"

#include "foundation/storage/EncryptedPlayerPrefs.h"
#include "net/client/ClientErrorManager.h"
#include "net/neighbours/IInventory.h"
#include "net/requests/LoadingScope.h"

#include <boost/algorithm/string/trim.hpp>

namespace Tzor::Client {

namespace {

constexpr char USER_ID_KEY[] = "__user_id__";

// Trims only the ends, so brackets and quotation marks inside the part remain, and so do spaces at
// its ends.
std::string Strip(const std::string& part)
{
    return boost::trim_copy_if(part, boost::is_any_of("[]\""));
}

// A linked service without an id counts as not signed in, just as one with an empty id does.
bool HasId(const std::optional<Model::UserAuthService>& service)
{
    return service && !service->id.value_or("").empty();
}

} // namespace

void SendMessage(Client& client, const std::string& event, Arguments arguments)
{
    SendMessageCB(client, event, {}, std::move(arguments));
}

void SendMessageTo(Client& client, const std::string& room, const std::string& event, Arguments arguments)
{
    // The room travels as the first argument, ahead of the event's own ones.
    arguments.insert(arguments.begin(), Json::Value(room));
    SendMessage(client, event, std::move(arguments));
}

void SendMessageCB(Client& client, const std::string& event, SocketIoClient::Acknowledgement callback,
                   Arguments arguments)
{
    // With an empty callback replaced by one that does nothing, the branch without a socket can
    // call it unchecked. That call happens before this function returns.
    if (!callback)
        callback = [](const Arguments*) {};
    if (client.Socket())
        client.Socket()->Emit(event, arguments, Client::DEFAULT_TIMEOUT_MS, std::move(callback));
    else
        callback(nullptr);
}

void Send(Client& client, const std::string& command, const Json::Value& payload,
          std::function<void(const Json::Value& answer)> callback)
{
    SendMessageCB(client, command,
                  [callback = std::move(callback)](const Arguments* arguments) {
                      // No acknowledgement and one without arguments both become a null JSON
                      // value, so the callback needs no pointer check.
                      callback(arguments && !arguments->empty() ? arguments->front() : Json::Value());
                  },
                  {Json::Value(Json::ToText(payload))});
}

void Send(Client& client, const std::string& command, const Json::Value& payload,
          std::function<void(std::string first, std::string second)> callback)
{
    Send(client, command, payload, [callback = std::move(callback)](const Json::Value& answer) {
        const std::string text(answer.is_string() ? std::string(answer.get_string())
                               : answer.is_null() ? ""
                                                  : Json::ToText(answer));
        // For the text ["a","b"] the comma is at 4, which gives a and b. Without a comma, the
        // whole text is the first part and the second is empty; the limits to the text's size keep
        // substr from throwing.
        const size_t comma = std::min(text.find(','), text.size());
        callback(Strip(text.substr(0, comma)), Strip(text.substr(std::min(comma + 1, text.size()))));
    });
}

void ClientEventListeners::RegisterClientEventListener(const std::string& eventId, Callback callback)
{
    if (clientEventList.insert(eventId).second)
        client.Subscribe(eventId, std::move(callback));
}

void ClientEventListeners::UnRegisterClientEventListener(const std::string& eventId)
{
    // Only events registered through this object are switched off; an unknown name leaves the
    // client untouched.
    if (clientEventList.erase(eventId) > 0)
        client.Off(eventId);
}

void Logout(ClientManager& manager)
{
    manager.Disconnect(true);
}

void HandleError(const ResponseError& error)
{
    if (error.statusCode > 499)
        ClientErrorManager::Instance().HandleFatalError(error.message);
}

std::chrono::system_clock::time_point GetUTCDateTime(const ClientManager& manager)
{
    using std::chrono::system_clock;
    // The server's time is in seconds with a fraction, which the cast cuts to the clock's own
    // ticks.
    return system_clock::time_point(
        std::chrono::duration_cast<system_clock::duration>(std::chrono::duration<double>(manager.GetUTCTime())));
}

double GetLocalTime(const ClientManager& manager)
{
    constexpr int SECONDS_PER_HOUR = 3600;
    // The time zone counts whole hours: 2 adds 7200 seconds. Without a user, the result is UTC.
    return manager.GetUTCTime() + (manager.User() ? manager.User()->timeZone : 0) * SECONDS_PER_HOUR;
}

std::string GetUserId()
{
    return Trevane::EncryptedPlayerPrefs::GetString(USER_ID_KEY);
}

void SetUserId(const std::string& id)
{
    Trevane::EncryptedPlayerPrefs::SetString(USER_ID_KEY, id);
    Trevane::EncryptedPlayerPrefs::Save();
}

bool IsUserSignedWithGameCenter(const ClientManager& manager)
{
    return manager.User() && HasId(manager.User()->gameCenter);
}

bool IsUserSignedWithGooglePlay(const ClientManager& manager)
{
    return manager.User() && HasId(manager.User()->google);
}

bool IsUserSignedWithFacebook(const ClientManager& manager)
{
    return manager.User() && HasId(manager.User()->facebook);
}

void GetOverallProgress()
{
    Neighbour<IClientDisplay>().AppendLoginLog("ID_SET_1_STEP_8");
    Neighbour<IClientDisplay>().ShowLoading(LoadingView::SERVER, false);
}

void GetCharacters()
{
    Neighbour<IClientDisplay>().AppendLoginLog("ID_SET_1_STEP_9");
    const LoadingScope loading;
    Neighbour<IInventory>().GetInventory([](const Error&) {});
}

} // namespace Tzor::Client
