/*
 * Signs the player in to the platform and then, depending on the accounts found, links, logs in or
 * asks about a switch. Authenticate starts the chain, and each step hands the next one to the
 * platform, the user service or an alert as a callback. The caller's function waits in `callback`
 * meanwhile, and Finish answers it at the end of a path. The sign-out preference and
 * checkSignInDeclined carry the outcome over to later attempts.
 */
#include "phone/AuthenticationManager.h"

#include "engine/device/Preferences.h"
#include "engine/ports/GamePlatform.h"
#include "foundation/Constants.h"
#include "foundation/IClientDisplay.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/ClientErrorManager.h"
#include "net/client/ClientManager.h"
#include "net/login/AccountTokens.h"
#include "net/services/UserService.h"
#include "net/telemetry/TelemetryManager.h"
#include "phone/Phone.h"

namespace {

using Tzor::Client::AccountTokens;
using Tzor::Client::ClientManager;
using Tzor::Client::Error;
using Tzor::Client::TelemetryManager;
using Tzor::Client::UserService;
using Tzor::Client::Model::User;

Engine::GamePlatform& Platform()
{
    return Engine::Port<Engine::GamePlatform>::Get();
}

UserService& Users()
{
    return ClientManager::Instance().Get<UserService>();
}

void Report(const std::string& method, const std::string& text)
{
    TelemetryManager::Instance().ReportDebugEvent(TelemetryManager::TELEMETRY_DEBUG_GPG, "AuthenticateAndroid", method,
                                                  text);
}

const char* Word(bool value)
{
    return value ? "True" : "False";
}

void AnnounceAccount()
{
    using Tzor::Trevane::GameEventsConstants;
    auto& events = Tzor::Trevane::GameEventsManager::Instance();
    events.BroadcastMessage(GameEventsConstants::USER_STATS_UPDATED);
    events.BroadcastMessage(GameEventsConstants::ACCOUNT_UPDATED);
}

// A status above 0 logs nothing; 0 and negative ones count as usable statistics.
void LogPlayerStats(int status, const Engine::PlayerStats& stats)
{
    if (status > 0)
        return;
    const auto log = [](const char* name, const auto& value) {
        Engine::LogInfo("******************* {}: {}", name, value);
    };
    log("AvgSessonLength", stats.averageSessionLength);
    log("ChurnProbability", stats.churnProbability);
    log("DaysSinceLastPlayed", stats.daysSinceLastPlayed);
    log("NumberOfPurchases", stats.numberOfPurchases);
    log("NumberOfSessions", stats.numberOfSessions);
    log("SessPercentile", stats.sessionPercentile);
    log("SpendPercentile", stats.spendPercentile);
    log("SpendProbability", stats.spendProbability);
    log("Valid", Word(stats.valid));
}

} // namespace

void AuthenticationManager::OnCreate()
{
    Tzor::Trevane::Services::ServiceLocator::Register<IAuthentication>(*this);
}

void AuthenticationManager::OnDestroy()
{
    Tzor::Trevane::Services::ServiceLocator::Unregister<IAuthentication>(*this);
}

Engine::Routine AuthenticationManager::KickOffAuthenticate()
{
    co_await Engine::Seconds(0.2);
    Authenticate([](bool) {}, false);
}

// Wraps a method as a callable that keeps its own copy of the listener, so it can outlive the call
// that made it. The return type is deduced, so this definition has to stand above the methods that
// use it.
template <class... Args> auto AuthenticateAndroid::WhileAlive(void (AuthenticateAndroid::*method)(Args...))
{
    return [listener = Engine::Listener<Args...>(this, method)](Args... args) { listener.Call(args...); };
}

bool AuthenticateAndroid::WasSignInDeclined()
{
    return Phone::Get().IsSignInDeclined();
}

// OnSignInResult stores the same 1 after a failed sign-in, so this is true after a failure as well
// as after a sign-out.
bool AuthenticateAndroid::DidUserSignOut()
{
    return Engine::Preferences::Instance().GetInt(Krel::Constants::GPG_USER_SIGN_OUT_VALUE_KEY) == 1;
}

// While the platform hasn't answered, a second caller gets false at once and the first one keeps
// waiting. An empty `done` is allowed.
void AuthenticateAndroid::Authenticate(std::function<void(bool)> done, bool force)
{
    if (AuthState() == AuthenticationState::AUTHENTICATING)
        return done ? done(false) : void();
    Finish(false); // answers an earlier caller that still waits for the server or the player
    callback = std::move(done);
    // OnCancelAccountSwitchCallback restores these tokens, so they are stored before any step that
    // can lead to the question about switching.
    AccountTokens::SwitchAccount_StoreTokens();
    // This holds for a forced sign-in too: `force` only affects `silent` below.
    if (DidUserSignOut()) {
        Report("Authenticate", "User had signed out, skipping the login flow");
        SetAuthenticationState(AuthenticationState::AUTHENTICATION_COMPLETE);
        return Finish(false);
    }
    // Silent takes all three: not forced, the check switched on, and an earlier refusal. With
    // force true, the phone isn't even asked about the refusal.
    const bool silent = !force && checkSignInDeclined && WasSignInDeclined();
    Report("Authenticate", fmt::format("Platform sign-in starting, silent {}", Word(silent)));
    // Set before the call: if the platform answered within SignIn, setting it afterwards would
    // overwrite AUTHENTICATION_COMPLETE and block later attempts.
    SetAuthenticationState(AuthenticationState::AUTHENTICATING);
    Platform().SignIn(silent, WhileAlive(&AuthenticateAndroid::OnSignInResult));
}

void AuthenticateAndroid::OnSignInResult(bool signedIn)
{
    Report("Authenticate", fmt::format("Platform sign-in result {}", Word(signedIn)));
    // From here on only the server or the player is awaited. A new Authenticate is no longer
    // turned away; it answers the waiting caller with false and takes its place.
    SetAuthenticationState(AuthenticationState::AUTHENTICATION_COMPLETE);
    if (!signedIn) {
        Engine::Preferences::Instance().SetInt(Krel::Constants::GPG_USER_SIGN_OUT_VALUE_KEY, 1);
        return Finish(false);
    }

    // A user who is already logged in, but has no Google account attached, gets this one linked
    // instead of a new login.
    if (const User* user = ClientManager::Instance().User(); user && !user->google) {
        checkSignInDeclined = false;
        Report("Authenticate", "LinkGooglePlay Starting");
        return Users().LinkGooglePlay(WhileAlive(&AuthenticateAndroid::LinkAccountCallback));
    }
    // With last "A" and current "B" the player is asked first; with an empty last, or "B" again,
    // the login goes ahead. checkSignInDeclined stays as it is while the question is open.
    const std::string last = AccountTokens::GetLastPlatformId(), current = Platform().PlayerId();
    if (!last.empty() && last != current) {
        Report("Authenticate", fmt::format("ShowSwitchAccount lastGoogleId {} current {}", last, current));
        return ShowSwitchAccount();
    }
    checkSignInDeclined = false;
    Report("Authenticate", "LoginWithGooglePlay Starting");
    Users().LoginWithGooglePlay(WhileAlive(&AuthenticateAndroid::OnLoggedIn));
}

// The player is signed in to the platform even if the server refused; the login goes on with their stored tokens.
void AuthenticateAndroid::OnLoggedIn(const Error& error, const std::optional<User>& user)
{
    Report("Authenticate", error ? "LoginWithGooglePlay Callback with error " + error->message
                                 : "LoginWithGooglePlay Callback with user " + (user ? user->id.value_or("") : ""));
    // The statistics are requested whether or not the achievements loaded, and Finish doesn't wait
    // for either.
    Platform().LoadAchievements([](bool) { Platform().GetPlayerStats(LogPlayerStats); });
    Finish(true);
}

// On a conflict the caller isn't answered yet: `callback` stays set until the player has decided
// about the switch. Other outcomes end here.
void AuthenticateAndroid::LinkAccountCallback(const Error& error)
{
    if (error && error->statusCode == Tzor::Client::ClientErrorCodes::CONFLICT) {
        Report("LinkAccountCallback", "callback failed with error 409 Switch Account" + error->message);
        return ShowSwitchAccount();
    }
    if (error) {
        Report("LinkAccountCallback", "callback failed with error " + error->message);
        Tzor::Client::ClientErrorManager::Instance().HandleFatalError(error->message);
    } else {
        Report("LinkAccountCallback", "Success");
        AnnounceAccount();
    }
    Finish(!error);
}

void AuthenticateAndroid::ShowSwitchAccount()
{
    Tzor::Client::Neighbour<Tzor::Client::IClientDisplay>().ShowAlert(
        {.title = "ID_GLOBAL_GOOGLE_PLAY",
         .message = "ID_GLOBAL_GOOGLE_PLAY_SWITCH_ACCOUNT",
         .button = "ID_GLOBAL_YES",
         .action = WhileAlive(&AuthenticateAndroid::SwitchAccountCallback),
         .secondButton = "ID_GLOBAL_NO",
         .secondAction = WhileAlive(&AuthenticateAndroid::OnCancelAccountSwitchCallback)});
}

// Makes the same request as the normal login, but answers to OnSwitched, where an error means
// failure. OnLoggedIn would report true despite an error.
void AuthenticateAndroid::SwitchAccountCallback()
{
    Report("SwitchAccountCallback", "switch account");
    Users().LoginWithGooglePlay(WhileAlive(&AuthenticateAndroid::OnSwitched));
}

void AuthenticateAndroid::OnSwitched(const Error& error, const std::optional<User>&)
{
    if (error) {
        Report("SwitchAccountCallback", "LoginWithGooglePlay failed with error " + error->message);
        return Finish(false);
    }
    Report("SwitchAccountCallback", "LoginWithGooglePlay Success Force Quit");
    checkSignInDeclined = false;
    // Emptied before the switch, so that a later Finish has no one to answer.
    callback = nullptr;
    AccountTokens::SwitchAccount();
}

void AuthenticateAndroid::OnCancelAccountSwitchCallback()
{
    Report("OnCancelAccountSwitchCallback", "dont switch account");
    // Without a waiting caller, the choice restores nothing and doesn't sign out.
    if (!callback)
        return;
    // The restore comes before AnnounceAccount, so that listeners who look up the tokens find the
    // earlier ones.
    AccountTokens::SwitchAccount_RestoreTokens();
    Platform().SignOut();
    AnnounceAccount();
    Finish(false);
}

// Empties `callback` before calling it. The called function may therefore start a new Authenticate
// without its callback being wiped, and a second Finish does nothing.
void AuthenticateAndroid::Finish(bool signedIn)
{
    if (const auto waiting = std::exchange(callback, nullptr))
        waiting(signedIn);
}
