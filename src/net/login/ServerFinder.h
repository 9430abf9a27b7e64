#pragma once
// Asks the content network for the game server of this version and platform. It always finds one: if a source can't be
// read, or names an address that isn't safe for a login token, the next source is asked, and the last address is built
// in. Destroying this object ends the search without an answer.

#include <functional>
#include <memory>
#include <string>

namespace Tzor::Client {

class Client;
class HttpClient;
class NetworkThread;

// The known game servers, for developers who choose one.
struct Servers
{
    static constexpr char DEFAULT_LOCAL[] = "http://127.0.0.1:3000";
    static inline std::string LOCAL = DEFAULT_LOCAL;
    static void ResetLocalAddress() { LOCAL = DEFAULT_LOCAL; }

    static constexpr char DEV_1[] = "https://dev-01.vortiglade.example";
    static constexpr char DEV_2[] = "https://dev-02.vortiglade.example";
    static constexpr char STAGING[] = "https://staging.vortiglade.example";
    static constexpr char LOADTEST[] = "https://loadtest.vortiglade.example";
    static constexpr char PRODUCTION_GREEN[] = "https://green.vortiglade.example";
    static constexpr char PRODUCTION_GREEN_INACTIVE[] = "https://green-inactive.vortiglade.example";
    static constexpr char PRODUCTION_BLUE[] = "https://blue.vortiglade.example";
    static constexpr char PRODUCTION_BLUE_INACTIVE[] = "https://blue-inactive.vortiglade.example";
};

struct ServerAddresses
{
    std::string contentNetwork = "https://content.vortiglade.example/"; // ends in a slash
    std::string defaultServer = Servers::PRODUCTION_GREEN;
    std::string chosenServer; // chosen by a developer; if set, there is no search
};

class ServerFinder
{
public:
    using Found = std::function<void(const std::string& address)>;

    ServerFinder(NetworkThread& network, HttpClient& http);

    void Find(const ServerAddresses& addresses, const std::string& platform, Found found);

private:
    using Fetched = std::function<void(const std::string& text)>; // empty if there is no such file

    void Fetch(const std::string& url, Fetched fetched);

    // A client of its own, since the game server's client would send the player's token to the content network.
    const std::shared_ptr<Client> client;
};

} // namespace Tzor::Client
