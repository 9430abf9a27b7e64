#pragma once
// The game server and its content network on one port, for play and tests on this machine. It runs on a thread of its
// own; every method may be called on any other thread, and has taken effect when it returns.
//
//     GameServer server({.contentFolder = folder});
//     if (const std::string failure = server.Start(); !failure.empty()) ...
//     fmt::print("clients find it at {}\n", server.Address());
//
// The server follows the program's clock. If a test replaces the clock, delays, the wait for opponents and the like
// pass only as the test moves the clock on. The clock must outlive the server.

#include "server/ContentNetwork.h"
#include "server/matches/Match.h"
#include "server/records/Account.h"
#include "server/records/ChannelRecords.h"
#include "server/records/GuildRecord.h"
#include "server/transport/SimulatedFaults.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

namespace Tzor::Server {

class GameServer
{
public:
    struct Settings
    {
        std::string address = "127.0.0.1"; // an address that other machines can reach needs a certificate
        uint16_t port = 0;                 // 0: any free one
        std::string certificateFile;       // PEM, with its chain
        std::string keyFile;
        std::string publicAddress;           // the address that clients are told; empty: `address` and port
        std::filesystem::path storeFile;     // empty: the players are forgotten at the end
        double saveSeconds = 1;              // until changes that can wait are stored; Stop stores them too
        std::filesystem::path contentFolder; // has the game data, unless `content` is set
        std::optional<Client::Gamedata::Content> content; // replaces contentFolder
        std::filesystem::path downloadsFolder;            // offered as downloadable content; empty: there is none
        double secondsUntilBot = 5;                       // a search that finds no opponent ends with the bot
        double secondsUntilOpponent = 1;                  // a search finds no other player before
        std::function<void(Account&)> onNewAccount;       // may change what a new player has
        bool inhabited = false; // a new world begins with the players and guilds of sample/SampleWorld.h
    };

    explicit GameServer(Settings settings);
    ~GameServer(); // calls Stop

    // Returns an error text, or an empty one once the server answers requests. When started again, it keeps its port.
    std::string Start();
    // Returns why the last changes couldn't be stored, or an empty text.
    std::string Stop();

    const std::string& Address() const { return address; } // "http://127.0.0.1:1234"; known after Start

    // Adds a veteran (server/sample/Veteran.h) who logs in as a guest with this token. Returns their name, or an empty
    // text if there already is such a guest.
    std::string AddVeteran(const std::string& guestToken, bool withPresents = false);

    // -- For tests

    // Answers requests that have arrived and runs actions that are due, so that a replaced clock doesn't get ahead of
    // the server.
    void CatchUp();
    void SetHostility(const Hostility& hostility);
    // The next `times` requests of this path get this error and aren't carried out.
    void FailNext(const std::string& path, const Client::ResponseError& error, int times = 1);
    void CutSockets();
    // Pushes the event to all players that are online.
    void Push(const std::string& event, const Json::Value& payload);
    // Lets a test read and change a player, by nickname or id. False if there is none.
    bool Edit(const std::string& player, const std::function<void(Account&)>& change);
    // Lets a test change the replay of the player's last match. False if there is none.
    bool EditReplay(const std::string& player, const std::function<void(Model::GetMatchReplayResponse&)>& change);
    // Lets a test change a guild, by name. False if there is none.
    bool EditGuild(const std::string& name, const std::function<void(GuildRecord&)>& change);
    // Lets a test change what was said and reported in the chat's channels.
    void EditChannels(const std::function<void(ChannelRecords&)>& change);
    // Makes the player a member who joined the guild a week ago, without telling anybody. False if there is no such
    // player or guild.
    bool AddToGuild(const std::string& player, const std::string& guildName,
                    Model::GuildUserStatus status = Model::GuildUserStatus::MEMBER);
    // Tells for each of the last thousand matches whether the players reported the result that the server has computed.
    std::vector<Verdict> Verdicts() const;
    // Replaces the game data. Returns an error text if the new data can't be read; then the old stays.
    std::string Publish(const Client::Gamedata::Content& content);

private:
    struct Running;

    void Run(const std::function<void()>& action) const; // on the server's thread

    Settings settings;
    std::string address;
    std::unique_ptr<Running> running;
};

} // namespace Tzor::Server
