#pragma once
// Accounts with an address and a password, for our other games: in this game a player is a guest, or signs in through
// the platform.

#include "net/services/UserService.h"

namespace Tzor::Client {

// Logs in, and makes the account first if there is none. Answers with the result of the last login, or with the error
// of the registration.
inline void LoginOrRegister(UserService& users, const std::string& email, const std::string& password,
                            UserService::LoginAnswer callback)
{
    users.Login(email, password, [=, &users](const Error& loginError, const std::optional<Model::User>& user) {
        if (!loginError) {
            callback({}, user);
            return;
        }
        users.Register(email, password, [=, &users](const Error& error, const std::optional<Model::User>&) {
            if (error)
                callback(error, {});
            else
                users.Login(email, password, callback);
        });
    });
}

} // namespace Tzor::Client
