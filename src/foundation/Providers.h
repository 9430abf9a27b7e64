#pragma once
// Interfaces by which screens and managers read the signed-in client's data, without knowing who supplies it. Get them
// with ServiceLocator::Get, which returns null until the start-up has registered the supplier.

#include <memory>
#include <string>
#include <string_view>

namespace Tzor::Client::Model {
struct User;
struct UserStat;
} // namespace Tzor::Client::Model

namespace Tzor::Client::Gamedata {
struct GamedataWrapper;
}

namespace Tzor::Trevane::Services {

// The player's statistics. The next reply replaces them, so read them at once and keep no pointer.
class IUserStatProvider
{
public:
    virtual ~IUserStatProvider() = default;

    virtual const Client::Model::UserStat* UserStat() const = 0;         // null before the login
    virtual const Client::Model::UserStat* PreviousUserStat() const = 0; // null until StoreCurrentUserStat
    virtual void StoreCurrentUserStat() = 0;
    virtual bool Initialized() const = 0;
};

class IUserProvider
{
public:
    virtual ~IUserProvider() = default;

    virtual const Client::Model::User* User() const = 0; // null before the login; keep no pointer
};

class ITimeProvider
{
public:
    virtual ~ITimeProvider() = default;

    // Seconds since 1970 on the server's clock, which also sets all expiry times.
    virtual double GetUTCTime() const = 0;
};

class IGamedataProvider
{
public:
    virtual ~IGamedataProvider() = default;

    // Null until a first document was parsed. An update replaces the whole root; code that keeps a row must also keep
    // the root that it came from.
    virtual std::shared_ptr<const Client::Gamedata::GamedataWrapper> Gamedata() const = 0;
    virtual bool Initialized() const = 0;
};

class ILocalizationProvider
{
public:
    virtual ~ILocalizationProvider() = default;

    virtual std::string Localize(std::string_view key) const = 0;
    virtual bool Initialized() const = 0;
};

} // namespace Tzor::Trevane::Services
