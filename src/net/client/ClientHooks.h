#pragma once
// What runs around every request. Before each attempt it adds who asks: player, device, version. After the final
// answer, and before the caller hears of it, it takes over what the envelope brings, or shows the error and does what
// its status code demands. Lives as long as ClientManager.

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

    // Whether the status code has made this class act, so that nobody else needs to.
    static bool ActsOn(int statusCode);

private:
    void AddHeaders(RequestBuilder& request) const;
    void OnResponse(const Error& error, const BaseResponseWrapper& reply);
    void OnError(const ResponseError& error);
    void Apply(const BaseResponseWrapper& reply);
    void ApplyUser(const Model::User& user);
    void ApplyStat(const Model::UserStat& stat);

    ClientManager& manager;
    std::unordered_set<std::string> receivedMessages; // ids of replies
};

} // namespace Tzor::Client
