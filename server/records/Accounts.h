#pragma once
// The players that the server knows. Accounts are never deleted, so pointers to them stay valid as long as the server
// runs. The exception is a new account that can't be stored: it is removed within the request that made it.

#include "server/NewId.h"
#include "server/records/Account.h"
#include "server/records/Records.h"

#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

namespace Tzor::Server {

class Accounts
{
public:
    explicit Accounts(WorldFile& file) : records(file, "accounts") {}

    // To be called after the world's file has been read.
    void IndexTokens();

    // A new account with nothing but its id.
    Account& Create(const std::string& id = NewId());

    const std::map<std::string, Account>& All() const { return records.All(); }

    // Null if there is none. An account that is returned as const is for reading only, any other for changes
    // (Records.h).
    const Account* Find(const std::string& id) const { return records.Find(id); }
    Account* Change(const std::string& id);
    const Account* FindByNickname(std::string_view nickname) const; // an id works too
    Account* ChangeByNickname(std::string_view nickname);
    Account* FindByIdentity(std::string_view service, std::string_view credential);
    // Whether the account has an identity with this service and digest. One letter of each may differ, since the disk
    // may have damaged what is stored.
    static bool HasIdentity(const Account& account, std::string_view service, std::string_view digest);

    struct TokenOwner
    {
        Account* account = nullptr;
        bool expired = false;
    };
    TokenOwner FindByToken(std::string_view token);

    // The ids of the accounts that may have changed since the last call.
    std::set<std::string> TakeChanged() { return std::exchange(changed, {}); }

    // Adds a new token. The account's last few tokens stay valid, since the reply with the new one may be lost.
    std::string AddToken(Account& account, double minutes, const std::string& sender); // 0 minutes: never expires

    static std::string Digest(std::string_view credential);

private:
    Records<Account> records;
    std::set<std::string> changed;
    std::unordered_map<std::string, std::string> byToken; // account ids by token digest; may still list dropped tokens
};

} // namespace Tzor::Server
