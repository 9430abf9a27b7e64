#pragma once
// The sign-in to the phone's game platform, which comes before the login at the game server and which the settings
// screen can force. Core adds AuthenticateAndroid to its object for the whole run. Main thread only.

#include "engine/scene/Singleton.h"
#include "model/player/User.h"
#include "net/neighbours/IAuthentication.h"
#include "net/requests/Answer.h"

class AuthenticationManager : public Engine::Singleton<AuthenticationManager>, public Tzor::Client::IAuthentication
{
public:
    enum class AuthenticationState
    {
        UNKNOWN,
        AUTHENTICATING, // until the platform has answered
        AUTHENTICATION_COMPLETE,
    };

    AuthenticationState AuthState() const { return authState; }
    void SetAuthenticationState(AuthenticationState state) { authState = state; }

    // Calls Authenticate after 0.2 seconds. Not used in this game, where LoginSteps calls Authenticate itself.
    Engine::Routine KickOffAuthenticate();

private:
    void OnCreate() override;
    void OnDestroy() override;

    AuthenticationState authState = AuthenticationState::UNKNOWN;
};

// After the sign-in, logs in with the platform's account, links it to the player's account, or asks whether to switch.
class AuthenticateAndroid : public AuthenticationManager
{
public:
    // While set, a player who has declined the sign-in before is signed in only silently. Start-up sets it before the
    // login.
    static inline bool checkSignInDeclined = false;

    // Answers true once the player is signed in and the server has answered; false at once while another sign-in is
    // under way. After a failure or a sign-out, Authenticate doesn't try again until the player signs in from the
    // settings. A completed switch of accounts ends the program without an answer.
    void Authenticate(std::function<void(bool signedIn)> done, bool force) override;
    void OfferAgain() override { checkSignInDeclined = false; }

    static bool WasSignInDeclined();
    static bool DidUserSignOut();
    void ShowSwitchAccount();

private:
    template <class... Args> auto WhileAlive(void (AuthenticateAndroid::*method)(Args...));

    void OnSignInResult(bool signedIn);
    void OnLoggedIn(const Tzor::Client::Error& error, const std::optional<Tzor::Client::Model::User>& user);
    void LinkAccountCallback(const Tzor::Client::Error& error);
    void SwitchAccountCallback();
    void OnSwitched(const Tzor::Client::Error& error, const std::optional<Tzor::Client::Model::User>& user);
    void OnCancelAccountSwitchCallback();
    void Finish(bool signedIn);

    std::function<void(bool)> callback; // empty once it has been called
};
