#pragma once
// A client for tests of the ways to log in.

#include "../ClientFixture.h"
#include "net/services/UserService.h"

class LogInScene : public ClientFixture
{
protected:
    Tzor::Client::UserService& Users() { return client.Get<Tzor::Client::UserService>(); }

    // Logs in, and returns the account's id or the error's message.
    std::string LogInBy(const std::function<void(Tzor::Client::UserService::LoginAnswer)>& way)
    {
        std::string outcome;
        way([&](const Tzor::Client::Error& error, const std::optional<Tzor::Client::Model::User>& user) {
            EXPECT_EQ(outcome, "");
            outcome = error ? error->message : user ? user->id.value_or("no id") : "nobody";
        });
        EXPECT_TRUE(Await([&] { return !outcome.empty(); }));
        return outcome;
    }
};
