#pragma once
// The steps of a login, one after the other: finding the server, signing in at the phone's game platform, logging in,
// consent, billing, downloads. A new login ends the one that is running, whose late answers are ignored. Lives as long
// as ClientManager.
//
// A login ends with the client's data downloaded or with an error. An error leads back to the title screen, mostly
// after a message, and from there to a new login.

#include "engine/time/Routine.h"
#include "net/requests/Answer.h"

#include <string>

namespace Tzor::Client {

class ClientManager;

class LoginSteps
{
public:
    explicit LoginSteps(ClientManager& manager) : manager(manager) {}

    void Start();
    void Stop();

    // Shows the error that ends a login, unless ClientHooks has handled it.
    static void Fail(const ResponseError& error);

    // Stops the running login and logs in with the social network's account, over the same connection. Answers
    // with an empty text once the network has signed the player in, with "Cancel" if the player has declined, or with
    // the network's error.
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
