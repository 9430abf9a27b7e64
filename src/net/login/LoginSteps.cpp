/*
 * Drives a login as a chain of coroutines. Run connects, signs in at the platform and tries either
 * the stored access token or the guest tokens; only if one of these sets isLoggedIn does
 * AfterLogin go on to consent, billing and downloads. LoginWithFacebook ends that chain and starts
 * SocialLogin, which joins it again at AfterLogin. The handle in running makes sure that one login
 * at a time is under way, while the install's attribution is reported by a second routine beside
 * it.
 */
#include "net/login/LoginSteps.h"

#include "engine/Port.h"
#include "engine/ports/Device.h"
#include "engine/ports/SocialNetwork.h"
#include "engine/time/Awaited.h"
#include "engine/time/Clock.h"
#include "foundation/IClientDisplay.h"
#include "foundation/storage/EncryptedPlayerPrefs.h"
#include "net/client/ClientErrorManager.h"
#include "net/client/ClientHooks.h"
#include "net/client/ClientManager.h"
#include "net/login/AccountTokens.h"
#include "net/login/BootDownloads.h"
#include "net/login/SocialAccount.h"
#include "net/neighbours/IAuthentication.h"
#include "net/neighbours/IGameMode.h"
#include "net/neighbours/IProducts.h"
#include "net/ports/Attribution.h"
#include "net/requests/LoadingScope.h"
#include "net/services/UserService.h"
#include "net/telemetry/TelemetryManager.h"
#include "json/Json.h"

namespace Tzor::Client {

namespace {

using AwaitedUser = Engine::Awaited<Error, std::optional<Model::User>>;

// A failed login by access token is repeated in silence. Only every third failure in a row is shown to the player.
constexpr int MAX_TOKEN_FAILURES = 3;
constexpr double BACK_OFF_SECONDS = 5; // times the number of failures in a row
constexpr double BILLING_SECONDS = 5;  // how long a login waits for the store's billing

// With these codes the server has turned the token itself down, so sending it again wouldn't help.
// Others, such as 500, may pass, and LoginWithAccessToken repeats the login after them.
bool IsRefusal(int statusCode)
{
    return statusCode == 401 || statusCode == 403 || statusCode == 404;
}

// A reply without the player's record counts as an error, since there is nobody to play as.
Error OutcomeOf(const Error& error, const std::optional<Model::User>& user)
{
    return error || user ? error : Error(ResponseError::ParsingError());
}

// The next sign-in compares the stored id with that of the platform's player.
void RememberPlatformId(const Model::User* user)
{
    // A player without a platform account gives an empty text here, which is stored as "G".
    AccountTokens::SetLastPlatformId(user && user->google ? user->google->id.value_or("") : "");
}

void Trace(const std::string& text)
{
    TelemetryManager::Instance().ReportDebugEvent(TelemetryManager::TELEMETRY_DEBUG_GPG, "ClientManager", "LoginFlow",
                                                  text);
}

} // namespace

void LoginSteps::Start()
{
    // Stops the attribution routine too. The count in tokenFailures is left alone, because it has
    // to add up over several logins.
    Stop();
    running = manager.StartRoutine(Run());
}

void LoginSteps::Stop()
{
    running.Stop();
    reportingAttribution.Stop();
}

void LoginSteps::Fail(const ResponseError& error)
{
    if (!ClientHooks::ActsOn(error.statusCode))
        ClientErrorManager::Instance().HandleFatalError(error.message);
}

void LoginSteps::LoginWithFacebook(std::function<void(const std::string& error)> callback)
{
    Stop();
    running = manager.StartRoutine(SocialLogin(std::move(callback)));
}

Engine::Routine LoginSteps::Run()
{
    co_await ConnectToServer();
    ClientErrorManager::Instance().AllowFatalErrors();
    Neighbour<IClientDisplay>().AppendLoginLog("ID_SET_1_STEP_1");
    // Only a device without any token reports its attribution. This must be decided before SignIn
    // and LoginWithTokens, since both may store a token.
    if (AccountTokens::GetAccessToken().empty() && AccountTokens::GetUserGuestAccessToken().empty())
        reportingAttribution = manager.StartRoutine(ListenForAdjust());

    co_await SignIn();
    // This object serves many logins: a true left by an earlier one would let AfterLogin run after
    // a failure.
    isLoggedIn = false;
    co_await LoginWithTokens();
    if (isLoggedIn)
        co_await AfterLogin();
}

Engine::Routine LoginSteps::ConnectToServer()
{
    std::optional<LoadingScope> loading(std::in_place);
    Engine::Awaited<std::string> found;
    ServerFinder finder(manager.Network(), manager.Http());
    finder.Find(manager.addresses, Engine::Port<Engine::Device>::Get().Platform(), found);
    const auto [address] = co_await found;
    loading.reset();
    manager.SetupClient(address);
    // The steps that follow send requests to the server, so they have to wait for the connection
    // that SetupClient prepares.
    co_await Engine::Wait::IfNot([this] { return manager.IsConnected(); });
}

// The platform's sign-in may log in at the game server by itself. Then LoginWithTokens finds an access token.
Engine::Routine LoginSteps::SignIn()
{
    Trace("AuthenticationManager.Instance.Authenticate Starting");
    const LoadingScope loading;
    Engine::Awaited<bool> answer;
    Neighbour<IAuthentication>().Authenticate(answer, false);
    const auto [isSignedIn] = co_await answer;
    Trace(fmt::format("AuthenticationManager.Instance.Authenticate Callback with result {}",
                      isSignedIn ? "True" : "False"));
}

Engine::Routine LoginSteps::LoginWithTokens()
{
    Neighbour<IClientDisplay>().AppendLoginLog("ID_SET_1_STEP_2");
    const std::string token = AccountTokens::GetAccessToken();
    return token.empty() || AccountTokens::IsStandInGuest() ? GuestAccount() : LoginWithAccessToken(token);
}

// The token is taken by value, so the routine has its own copy while it is suspended.
Engine::Routine LoginSteps::LoginWithAccessToken(std::string token)
{
    std::optional<LoadingScope> loading(std::in_place);
    AwaitedUser login;
    manager.Get<UserService>().LoginWithAccessToken(token, login);
    const auto [answer, user] = co_await login;
    const Error error = OutcomeOf(answer, user);
    isLoggedIn = !error;
    if (isLoggedIn) {
        tokenFailures = 0;
        co_return;
    }
    if (ClientHooks::ActsOn(error->statusCode))
        co_return;

    // A refusal isn't counted in tokenFailures and brings no pause, as waiting wouldn't make the
    // token valid.
    if (IsRefusal(error->statusCode)) {
        loading.reset();
        co_return manager.RenewToken();
    }
    // The first failure leads to a pause of 5 s and the second to one of 10 s. The third is shown
    // to the player, and the count starts again at 0.
    if (++tokenFailures == MAX_TOKEN_FAILURES) {
        tokenFailures = 0;
        co_return Fail(*error);
    }
    // The loading scope lasts through the pause and ends just before the way back to the title
    // screen.
    co_await Engine::Seconds(BACK_OFF_SECONDS * tokenFailures);
    loading.reset();
    ClientErrorManager::Instance().OnConfirmQuit();
}

// Logs in as the first guest of this device that the server knows, or else as a new one.
Engine::Routine LoginSteps::GuestAccount()
{
    const std::vector<std::string> guests = AccountTokens::GetGuests();
    // Written before the loop, which overwrites the current token and deletes it after a 404. The
    // list still has every guest it started with, so a later login can try them again.
    AccountTokens::KeepGuests(guests);
    // One round more than there are guests: with two guests, rounds 0 and 1 try them and round 2
    // creates a new one.
    for (size_t number = 0; number <= guests.size(); ++number) {
        if (number < guests.size())
            AccountTokens::SetUserGuestAccessToken(guests[number]);
        else
            co_await CreateGuestAccount();
        // Reached with an empty token only if CreateGuestAccount has failed, which has already
        // reported its error. No old token can be left at this point, since each unknown one was
        // deleted in its round.
        if (AccountTokens::GetUserGuestAccessToken().empty())
            co_return;

        const LoadingScope loading;
        AwaitedUser login;
        manager.Get<UserService>().LoginWithGuestToken(AccountTokens::GetUserGuestAccessToken(), login);
        const auto [answer, user] = co_await login;
        const Error error = OutcomeOf(answer, user);
        isLoggedIn = !error;
        if (isLoggedIn)
            co_return;
        // Only a 404 leads on to the next guest. After any other error, such as a 500, the login
        // ends and the token stays; going on would give the player a new, empty account whenever
        // the server has trouble.
        const bool isUnknown = error->statusCode == 404;
        if (isUnknown)
            AccountTokens::DeleteUserGuestAccessToken();
        // A new guest that the server doesn't know either ends the login too, as there is nothing
        // left to try.
        if (!isUnknown || number == guests.size())
            co_return Fail(*error);
    }
}

Engine::Routine LoginSteps::CreateGuestAccount()
{
    const LoadingScope loading;
    Engine::Awaited<Error, std::string> guest;
    manager.Get<UserService>().CreateGuestAccount(guest);
    const auto [error, token] = co_await guest;
    // An empty token without an error counts as a failure, because there would be no account to
    // log in with.
    if (error || token.empty())
        Fail(error.value_or(ResponseError::ParsingError()));
    else
        AccountTokens::SetUserGuestAccessToken(token);
}

Engine::Routine LoginSteps::SocialLogin(std::function<void(const std::string& error)> callback)
{
    std::optional<LoadingScope> loading(std::in_place);
    Engine::Awaited<std::string, std::string> credentials;
    SocialAccount::GetFacebookCredentials([=](const std::string& error, const std::string& token) {
        // Any text that contains "Cancel" is cut down to exactly that word, so "User Cancelled"
        // becomes "Cancel". The callback and the test below rely on this.
        const std::string failure = error.find("Cancel") == std::string::npos ? error : "Cancel";
        callback(failure); // called even if another login has begun meanwhile
        credentials(failure, token);
    });
    const auto [failure, token] = co_await credentials;
    loading.reset();
    // The earlier login was stopped before this one began, so after a cancellation nothing goes on
    // by itself.
    if (!failure.empty()) {
        Neighbour<IClientDisplay>().AppendLoginLog("Error logging in with facebook");
        if (failure != "Cancel")
            ClientErrorManager::Instance().HandleFatalError(failure);
        co_return;
    }
    Neighbour<IClientDisplay>().AppendLoginLog("Facebook Ok!");

    AwaitedUser login;
    manager.Get<UserService>().LoginWithFacebook(
        token, [login, living = Engine::Handle(&manager)](const Error& error, const std::optional<Model::User>& user) {
            // Done here and not after the co_await, since a failure may have ended this routine by then.
            if (living)
                RememberPlatformId(living.Get()->User());
            login(error, user);
        });
    const auto [error, user] = co_await login;
    if (!OutcomeOf(error, user))
        co_await AfterLogin();
}

Engine::Routine LoginSteps::AfterLogin()
{
    // Set before Save, so that the id reaches the disk together with the tokens.
    RememberPlatformId(manager.User());
    // If saving fails, the player is told, but the login goes on with the tokens in memory.
    if (!Trevane::EncryptedPlayerPrefs::Save())
        ClientErrorManager::Instance().ShowErrorMessage("ID_ERROR_ACCOUNT_NOT_KEPT");
    Neighbour<IClientDisplay>().AppendLoginLog("ID_SET_1_STEP_4");
    Engine::Port<Engine::SocialNetwork>::Get().Activate();
    co_await AskForConsent();
    co_await CheckIAB();
    // A new object for each login, so that its hasFailed begins as false.
    BootDownloads downloads(manager);
    co_await downloads.Run();
}

Engine::Routine LoginSteps::AskForConsent()
{
    // Consent that the game already has is sent at once. Otherwise the player is asked only if the
    // server's record requires it, and without that nothing is sent.
    if (!Neighbour<IGameMode>().HasConsent()) {
        if (!manager.User() || !manager.User()->requireConsent)
            co_return;
        Engine::Awaited<> accepted;
        Neighbour<IClientDisplay>().AskForConsent(accepted);
        // Nothing but the player's acceptance leads on from here; until then the login stays
        // suspended.
        co_await accepted;
    }
    Engine::Awaited<Error> given;
    manager.Get<UserService>().GiveConsent(given);
    co_await given; // the login goes on even if this request fails
}

// Waits for the store's billing, which may still be starting. If it doesn't start, the login goes on after a while.
Engine::Routine LoginSteps::CheckIAB()
{
    // RealTime counts in seconds: at 100 the wait ends at 105 at the latest.
    const double deadline = Engine::Clock::Instance().RealTime() + BILLING_SECONDS;
    // Without a key the store's billing hasn't been set going, so there is nothing to wait for.
    if (manager.Session().hasBillingKey)
        co_await Engine::Wait::IfNot([deadline] {
            return Neighbour<IBilling>().IsBillingInitialized() || Engine::Clock::Instance().RealTime() >= deadline;
        });
}

Engine::Routine LoginSteps::ListenForAdjust()
{
    // This routine starts before the player is logged in, so it has to hold its request back until
    // the client is ready.
    co_await Engine::Until([this] { return manager.IsClientReady(); });
    Engine::Awaited<std::optional<Model::InstallAttribution>> answer;
    Engine::Port<Attribution>::Get().Get(answer);
    const auto [attribution] = co_await answer;
    if (attribution)
        manager.Get<UserService>().SetUserAttribution(Json::WriteText(*attribution));
}

} // namespace Tzor::Client
