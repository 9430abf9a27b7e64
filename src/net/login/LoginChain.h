#pragma once
// The way from nothing to a player with all their data: finding the server, signing in at the phone's game platform,
// logging in, consent, billing, downloads. Each step waits for the one before; a new login ends the one that runs,
// whose late answers are lost. Lives as long as ClientManager.
//
// It ends with the client's data downloaded, or with what the player sees of the error: a message that leads back to
// the title screen, or a new login.

#include "engine/time/Routine.h"
#include "net/requests/Answer.h"

#include <string>

namespace Tzor::Client {

class ClientManager;

class LoginChain
{
public:
    explicit LoginChain(ClientManager& manager) : manager(manager) {}

    void Start();
    void Stop();

    // Shows the error that ends a login, unless the hooks have acted on it.
    static void Fail(const ResponseError& error);

    // Logs in with the account of the social network instead, on the connection that there is. Answers with an empty
    // text once the network has agreed, with "Cancel", or with its error.
    void LoginWithFacebook(std::function<void(const std::string& error)> callback);

private:
    Engine::Routine Run();
    Engine::Routine ConnectToServer();
    Engine::Routine SignIn();
    Engine::Routine LoginWithTokens();
    Engine::Routine LoginWithAccessToken(std::string token);
    Engine::Routine GuestAccount();
    Engine::Routine CreateGuestAccount();
    Engine::Routine SocialLogin(std::function<void(const std::string& error)> callback);
    Engine::Routine AfterLogin();
    Engine::Routine AskForConsent();
    Engine::Routine CheckIAB();
    Engine::Routine ListenForAdjust();

    ClientManager& manager;
    Engine::RoutineHandle running;
    Engine::RoutineHandle reportingAttribution;
    bool isLoggedIn = false;
    int tokenFailures = 0; // in a row
};

} // namespace Tzor::Client
