/*
 * Looks for a game server address in up to three places, each asked only if the one before gave
 * none: the file for this platform and version, the shared list in production.json, and the
 * built-in default. Fetch turns a failed request into empty text, and ParseObject and AddressOf
 * turn unusable content into an empty result, so every failure takes the same path to the next
 * source.
 */
#include "net/login/ServerFinder.h"

#include "engine/Log.h"
#include "net/client/BuildInfo.h"
#include "net/requests/Answer.h"
#include "net/transport/Client.h"
#include "net/transport/Url.h"
#include "json/Json.h"

namespace Tzor::Client {

namespace {

boost::json::object ParseObject(const std::string& text)
{
    // Broken JSON and JSON that isn't an object both end as an empty object, so the lookups that
    // follow find nothing and the search goes on.
    try {
        const auto document = Json::ParseText(text);
        return document.is_object() ? document.get_object() : boost::json::object();
    } catch (const Json::Error&) {
        return {};
    }
}

// Empty if the member isn't there or is no address that may get a login token.
std::string AddressOf(const boost::json::object& object, std::string_view member)
{
    const auto* value = object.if_contains(member);
    if (!value || !value->is_string() || value->get_string().empty())
        return {};
    const std::string address(value->get_string());
    if (IsTrustedAddress(address))
        return address;
    Engine::LogWarning("not a safe server address: {}", address);
    return {};
}

std::string ChooseDefault(const boost::json::object& servers, const std::string& platform, const std::string& builtIn)
{
    // An entry for exactly this version wins over "default". If it is missing or refused by
    // AddressOf, the platform's other versions aren't tried.
    if (const auto* versions = servers.if_contains(platform); versions && versions->is_object())
        if (const auto address = AddressOf(versions->get_object(), BuildInfo::APP_VERSION); !address.empty())
            return address;
    const auto address = AddressOf(servers, "default");
    return address.empty() ? builtIn : address;
}

} // namespace

ServerFinder::ServerFinder(NetworkThread& network, HttpClient& http) : client(std::make_shared<Client>(network, http))
{
}

void ServerFinder::Find(const ServerAddresses& addresses, const std::string& platform, Found found)
{
    // Here the callback runs before Find returns, so the caller must be ready for its answer by
    // then.
    if (!addresses.chosenServer.empty())
        return found(addresses.chosenServer);
    const std::string own =
        fmt::format("{}servers/{}/{}.json", addresses.contentNetwork, platform, BuildInfo::APP_VERSION);
    Fetch(own, [this, addresses, platform, found = std::move(found)](const std::string& text) {
        if (const auto address = AddressOf(ParseObject(text), "server"); !address.empty())
            return found(address);
        // Copies everything it needs, since the handler around it may be gone when the second
        // reply comes.
        Fetch(addresses.contentNetwork + "production.json", [=](const std::string& servers) {
            found(ChooseDefault(ParseObject(servers), platform, addresses.defaultServer));
        });
    });
}

void ServerFinder::Fetch(const std::string& url, Fetched fetched)
{
    client->At(url)->RawResponse().Get<BaseResponseWrapper>(
        [living = std::weak_ptr(client), fetched = std::move(fetched)](const Error& error,
                                                                       const BaseResponseWrapper& reply) {
            // The callback may use the finder through its captured pointer. The finder owns the
            // client, so once the client is gone, the callback must not run.
            if (living.expired())
                return;
            // Integer division accepts the whole 2xx range: 204 gives 2, while 404 gives 4 and
            // counts as no file.
            const bool exists = !error && reply.httpResponse && reply.httpResponse->statusCode / 100 == 2;
            fetched(exists ? reply.httpResponse->body : std::string());
        });
}

} // namespace Tzor::Client
