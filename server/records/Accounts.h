#pragma once
// The players, guilds and chat channels that the server knows, kept in one file. Accounts never go away, so their
// addresses stay valid as long as the server runs.

#include "server/records/Account.h"
#include "server/records/ChannelRecords.h"
#include "server/records/GuildRecord.h"

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

namespace Tzor::Server {

class Accounts
{
public:
    // Without a path nothing outlives the server. False if there is a file that can't be read: it would be lost, so
    // don't go on.
    bool Open(const std::filesystem::path& path);

    // Writes the file if anything has changed since.
    void Save();

    // A new account with nothing but its id.
    Account& Create();

    // Null if there is none.
    Account* Find(const std::string& id);
    Account* FindByNickname(std::string_view nickname); // an id will do as well
    Account* FindByIdentity(const std::string& service, std::string_view credential);

    struct TokenOwner
    {
        Account* account = nullptr;
        bool expired = false;
    };
    TokenOwner FindByToken(std::string_view token);

    // A new token for the account. Its last few stay valid, since a reply may be lost.
    std::string AddToken(Account& account, double minutes = 0); // 0: for good

    static std::string Digest(std::string_view credential);

    std::map<std::string, Account>& All() { return stored.accounts; }
    std::map<std::string, GuildRecord>& Guilds() { return stored.guilds; }
    ChannelRecords& Channels() { return stored.channels; }

private:
    struct Stored
    {
        std::map<std::string, Account> accounts;   // by id
        std::map<std::string, GuildRecord> guilds; // by id
        ChannelRecords channels;

        template <class F> static void Fields(F& f)
        {
            f("accounts", &Stored::accounts);
            f("guilds", &Stored::guilds);
            f("channels", &Stored::channels);
        }
    };

    std::filesystem::path path;
    Stored stored;
    std::unordered_map<std::string, Account*> byToken; // by digest
    std::string written;                               // what the file holds
};

// A random id that may stand in paths and texts.
std::string NewId();

} // namespace Tzor::Server
