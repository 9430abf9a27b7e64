#pragma once
// For our other games: messages that are sent over the socket as they are, without a request's envelope, retries and
// hooks (RequestBuilder), and small questions about the player's session. Main thread only.

#include "net/client/ClientManager.h"
#include "net/transport/Client.h"

#include <chrono>
#include <functional>
#include <set>
#include <string>

namespace Tzor::Client {

using Arguments = SocketIoClient::Arguments;

// Without an open socket, the message is lost, and the callback gets null or an empty answer.
void SendMessage(Client& client, const std::string& event, Arguments arguments);
void SendMessageTo(Client& client, const std::string& room, const std::string& event, Arguments arguments);
void SendMessageCB(Client& client, const std::string& event, SocketIoClient::Acknowledgement callback,
                   Arguments arguments);

// The payload is sent as JSON text. The first form answers with the acknowledgement's first argument. The second form
// splits that at its first comma, and removes brackets and quotation marks around both parts.
void Send(Client& client, const std::string& command, const Json::Value& payload,
          std::function<void(const Json::Value& answer)> callback);
void Send(Client& client, const std::string& command, const Json::Value& payload,
          std::function<void(std::string first, std::string second)> callback);

// Callbacks for the socket's events, one for each event's name. Must not outlive its client.
class ClientEventListeners
{
public:
    using Callback = std::function<void(const Arguments& arguments)>;

    explicit ClientEventListeners(Client& client) : client(client) {}

    void RegisterClientEventListener(const std::string& eventId, Callback callback); // a second callback is ignored
    void UnRegisterClientEventListener(const std::string& eventId); // also removes others' listeners to this event

private:
    Client& client;
    std::set<std::string> clientEventList;
};

void Logout(ClientManager& manager); // tells all listeners that another login follows

// A server error (status 500 and above) ends the connection; an error in the request doesn't.
void HandleError(const ResponseError& error);

inline ResponseError SilentSocketIOError()
{
    return {.message = "ID_ERROR_CONNECTION_NOT_AVAIL", .retriable = true, .silent = true};
}

std::chrono::system_clock::time_point GetUTCDateTime(const ClientManager& manager);
double GetLocalTime(const ClientManager& manager); // seconds since 1970 in the account's time zone

// The id that this device stores with the tokens; empty if there is none.
std::string GetUserId();
void SetUserId(const std::string& id);

bool IsUserSignedWithGameCenter(const ClientManager& manager);
bool IsUserSignedWithGooglePlay(const ClientManager& manager);
bool IsUserSignedWithFacebook(const ClientManager& manager);

// Steps of an older login, which fetched more. Each writes a line on the title screen.
void GetOverallProgress(); // shows the loading view SERVER, which the caller must hide
void GetCharacters();      // fetches the inventory

} // namespace Tzor::Client
