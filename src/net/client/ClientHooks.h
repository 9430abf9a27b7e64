#pragma once
// The hooks around every request. Before each attempt they add headers that say who asks: player, device, version.
// After the final answer, and before the caller hears of it, they apply the records in the reply's envelope, or show
// the error and do what its status code demands. Lives as long as ClientManager.

#include "net/requests/Answer.h"

#include <string>
#include <unordered_set>

namespace Tzor::Client {

class Client;
class ClientManager;

class ClientHooks
{
public:
    explicit ClientHooks(ClientManager& manager) : manager(manager) {}

    void InstallOn(Client& client);

    // To be called whenever the connection changes: a server that has restarted may count its replies from 1 again.
    void ForgetReplies() { receivedMessages.clear(); }

    // Whether this class handles errors with that status code, so that nobody else needs to.
    static bool ActsOn(int statusCode);

private:
    void AddHeaders(RequestBuilder& request) const;
    void OnResponse(const Error& error, const BaseResponseWrapper& reply);
    void OnError(const ResponseError& error);
    void Apply(const BaseResponseWrapper& reply);
    void ApplyUser(const Model::User& user);
    void ApplyStat(const Model::UserStat& stat);

    ClientManager& manager;
    std::unordered_set<std::string> receivedMessages; // ids of the replies that have been applied
};

} // namespace Tzor::Client
