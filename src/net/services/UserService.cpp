/*
 * Sends the account requests and turns login replies into a user for the caller. The password,
 * token, Facebook and Game Center logins send the facts from DeviceUser once and finish in
 * LoginHandler, which also takes over the daily reward count. Google Play first needs a code from
 * the platform, so TryGooglePlay asks for one, sends it and starts again after a failure, whereas
 * LinkGooglePlay tries once. Platform codes come through RequestAuthCode, which brings the work
 * back to the main thread.
 */
#include "net/services/UserService.h"

#include "engine/Port.h"
#include "engine/ports/Device.h"
#include "engine/ports/GamePlatform.h"
#include "engine/time/Clock.h"
#include "foundation/FindObject.h"
#include "foundation/Neighbour.h"
#include "foundation/RandomUtility.h"
#include "foundation/Setup.h"
#include "foundation/events/MainThreadManager.h"
#include "net/client/ClientErrorManager.h"
#include "net/client/ClientManager.h"
#include "net/client/ServerClock.h"
#include "net/login/AccountTokens.h"
#include "net/neighbours/IAnalytics.h"
#include "net/neighbours/ICards.h"
#include "net/neighbours/ILanguage.h"
#include "net/requests/Endpoints.h"
#include "net/services/Drops.h"
#include "net/telemetry/TelemetryManager.h"

#include <algorithm>

namespace Tzor::Client {

namespace {

// Attempts count from 0, so 0, 1, 2 and 3 are carried out and attempt 4 gives up.
constexpr int LAST_GOOGLE_PLAY_ATTEMPT = 3;
constexpr int DEBUG_TOKEN_MINUTES = 7;

int HoursFromUtc()
{
    const auto now = static_cast<int64_t>(Engine::Clock::Instance().UtcTime());
    // Integer division drops part hours towards zero: UTC+5:30 is 19800 seconds and gives 5,
    // UTC-3:30 is -12600 and gives -3.
    return static_cast<int>(ServerClock::GetLocalTimeByUTCTimestamp(now).tm_gmtoff / 3600);
}

// The facts about the device that every login and every new account sends.
Model::User DeviceUser()
{
    Engine::Device& device = Engine::Port<Engine::Device>::Get();
    Model::User user;
    user.timeZone = HoursFromUtc();
    user.platform = device.Platform();
    user.pushToken = ClientManager::Instance().DeviceToken();
    user.language = Neighbour<ILanguage>().Locale();
    user.country = Neighbour<ILanguage>().GetCountryCode();
    // Sends 7 while the debug setting for a slow and faulty server is on, otherwise 0.
    user.expireTokenMin = Setup::ServerDebugSlowAndErrorsEnabled ? DEBUG_TOKEN_MINUTES : 0;
    user.deviceConfig = Model::DeviceConfig{.model = device.Model(),
                                            .gpu = device.GraphicsDevice(),
                                            .cpu = device.Processor(),
                                            .os = Trevane::Utils::GetOperatingSystem(),
                                            .ram = device.MemoryMb()};
    return user;
}

// Starts from DeviceUser, so Login and Register send the same device facts as the other logins.
Model::User UserWithPassword(const std::string& email, const std::string& password)
{
    Model::User user = DeviceUser();
    user.email = email;
    user.password = password;
    return user;
}

// The codes and tokens of the sign-in must never be part of the text.
void Trace(const std::string& method, const std::string& text)
{
    TelemetryManager::Instance().ReportDebugEvent(TelemetryManager::TELEMETRY_DEBUG_GPG, "UserService", method, text);
}

// Calls back on the main thread; the platform may answer on any. The code is empty if the player isn't signed in.
void RequestAuthCode(std::function<void(const std::string& code)> callback)
{
    Engine::Port<Engine::GamePlatform>::Get().GetServerAuthCode([callback = std::move(callback)](std::string code) {
        // The queued event runs after this lambda may have ended, so it owns its own copy of the
        // callback and the code.
        Trevane::MainThreadManager::Instance().QueueEvent([callback, code = std::move(code)] { callback(code); });
    });
}

void ShowSignInError()
{
    ClientErrorManager::Instance().HandleFatalError("ID_ERROR_COULD_NOT_SIGN_IN_GOOGLE_PLAY");
}

std::string RandomKey(int length)
{
    static constexpr std::string_view LETTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    std::string key;
    // LETTERS has 26 + 26 + 10 = 62 characters, so the bounds passed are 0 and 61, the first and
    // last valid index. A length of 0 gives an empty key.
    for (int i = 0; i < length; ++i)
        key += LETTERS[Trevane::RandomUtility::RandRange(0, static_cast<int>(LETTERS.size()) - 1)];
    return key;
}

} // namespace

void UserService::OnStart()
{
    // Counts that arrive outside a login take the same path as those from a login reply, so the
    // listeners hear of both.
    Listen<Model::UserLoginResponse>(
        "dailyRewards", [this](const Model::UserLoginResponse& today) { UpdateDailyRewards(today.dailyRewards); });
}

void UserService::UpdateDailyRewards(int count)
{
    // The sign is tested first, so a negative count never reaches the exchange. The exchange
    // stores the new count and returns the old one: going from 3 to 2 calls the listeners, another
    // 2 doesn't. By then DailyRewards already returns the new value.
    if (count >= 0 && std::exchange(dailyRewards, count) != count)
        onDailyRewards.Call();
}

// Builds the common ending of the logins that need a single request. The reward count is updated
// before the callback, so the caller can read DailyRewards there. A reply without a result leaves
// the count as it was, and an error yields no user.
Service::ReplyHandler<Model::UserLoginResponse> UserService::LoginHandler(LoginAnswer callback)
{
    return [this, callback = std::move(callback)](const Error& error, const auto& reply) {
        if (!error && reply.result)
            UpdateDailyRewards(reply.result->dailyRewards);
        if (callback)
            callback(error, error ? std::nullopt : reply.user);
    };
}

void UserService::Login(const std::string& email, const std::string& password, LoginAnswer callback)
{
    SendForReply(Endpoints::LOGIN, UserWithPassword(email, password), LoginHandler(std::move(callback)));
}

void UserService::Register(const std::string& email, const std::string& password, LoginAnswer callback)
{
    SendForReply(Endpoints::REGISTER, UserWithPassword(email, password),
                 [callback = std::move(callback)](const Error& error, const auto& reply) {
                     // Unlike LoginHandler, this calls the callback without testing it, so the
                     // caller must pass one.
                     callback(error, error ? std::nullopt : reply.user);
                 });
}

// The token itself goes out with the headers of every request.
void UserService::LoginWithAccessToken(const std::string&, LoginAnswer callback)
{
    // The parameter is unnamed because it isn't used: the token has to be in place for the headers
    // before this call, and passing a different one here has no effect.
    SendForReply(Endpoints::LOGIN_TOKEN, DeviceUser(), LoginHandler(std::move(callback)));
}

void UserService::LoginWithGuestToken(const std::string& token, LoginAnswer callback)
{
    // The guest token travels in a header of this one request, not in the user. The lambda refers
    // to the caller's string, so it has to run before this method returns.
    SendForReply(Endpoints::LOGIN_GUEST, DeviceUser(), LoginHandler(std::move(callback)),
                 [&](RequestBuilder& request) { request.Header("tzor-guest-token", token); });
}

void UserService::LoginWithFacebook(const std::string& accessToken, LoginAnswer callback)
{
    Model::User user = DeviceUser();
    user.facebook = Model::UserAuthService{.token = accessToken};
    SendForReply(Endpoints::LOGIN_FACEBOOK, user, LoginHandler(std::move(callback)));
}

void UserService::LoginWithGameCenter(const Model::GameCenterInfo& info, LoginAnswer callback)
{
    Model::User user = DeviceUser();
    user.gcInfo = info;
    SendForReply(Endpoints::LOGIN_GAME_CENTER, user, LoginHandler(std::move(callback)));
}

void UserService::LoginWithGooglePlay(LoginAnswer callback)
{
    // The last argument says whether the previous attempt got a code. Its starting value doesn't
    // matter, because a failed attempt replaces it before it is read.
    TryGooglePlay(std::move(callback), 0, true);
}

// One round of the login: get a code, send it, and after either step fails call itself with the
// next attempt number. The caller's callback runs once, at success, at the time-out or when the
// login is over.
void UserService::TryGooglePlay(LoginAnswer callback, int attempt, bool hadCode)
{
    // Tested at the start of each attempt, because the wait for a code or a reply can outlast the
    // login.
    if (!CurrentClient()) {
        callback(ResponseError::Aborted(), {}); // this login is over; another attempt would disturb the next one
        return;
    }
    Trace("LoginWithGooglePlay", fmt::format("Attempt {}", attempt));
    if (attempt > LAST_GOOGLE_PLAY_ATTEMPT) {
        Trace("LoginWithGooglePlay", "Max attempts calling it timeout");
        // The sign-in message is shown only if the last attempt got no code. If the server refused
        // a code, the sign-in itself worked, and the caller learns of the failure from the
        // time-out alone.
        if (!hadCode)
            ShowSignInError();
        callback(ResponseError::TimedOut(false), {});
        return;
    }
    // The platform answers later, so self keeps the service alive until then. The callback is
    // copied, not moved, since a further attempt may need it again.
    RequestAuthCode([=, self = shared_from_this(), this](const std::string& code) {
        if (code.empty()) {
            Trace("LoginWithGooglePlay", "UpdateGoogleToken error token is empty");
            TryGooglePlay(callback, attempt + 1, false);
            return;
        }
        Model::User user = DeviceUser();
        user.gpToken = code;
        Trace("LoginWithGooglePlay", "Calling /user/login/play");
        SendForReply(Endpoints::LOGIN_PLAY, user, [=, this](const Error& error, const auto& reply) {
            if (error) {
                Trace("LoginWithGooglePlay", error->message);
                // Starts over with a new code instead of sending this one again, as an
                // authorization code can be redeemed only once.
                TryGooglePlay(callback, attempt + 1, true);
                return;
            }
            Trace("LoginWithGooglePlay", reply.user && reply.user->id ? *reply.user->id : "");
            // The reply's result takes precedence; its user serves when there is no result.
            callback({}, reply.result ? std::optional(*reply.result) : reply.user);
        });
    });
}

void UserService::CreateGuestAccount(Answer<std::string> callback)
{
    Send(Endpoints::CREATE_GUEST, DeviceUser(),
         [callback = std::move(callback)](const Error& error, const Model::GuestTokenResponse& response) {
             // Unpacks the token so that callers needn't know the response type. They must look at
             // the error before they use the token.
             callback(error, response.token);
         });
}

void UserService::GiveConsent(Done callback)
{
    Send(Endpoints::CONSENT, {}, std::move(callback));
}

void UserService::UpdateGoogleToken(std::function<void(bool failed, const std::string& code)> callback)
{
    RequestAuthCode([callback = std::move(callback)](const std::string& code) {
        // An empty code is the only sign of failure. The message is shown here, so callers such as
        // LinkGooglePlay needn't show their own.
        if (code.empty())
            ShowSignInError();
        callback(code.empty(), code);
    });
}

// Gets a fresh code and sends it to the server. Without a code no request goes out and the answer
// is Aborted.
void UserService::LinkGooglePlay(Done callback)
{
    UpdateGoogleToken([=, self = shared_from_this(), this](bool failed, const std::string& code) {
        if (failed) {
            Trace("LinkGooglePlay", "UpdateGoogleToken unable to get token with error true");
            callback(ResponseError::Aborted());
            return;
        }
        Trace("LinkGooglePlay", "Calling /user/link/google");
        Send(Endpoints::LINK_GOOGLE, {{"_gpToken", code}}, [callback](const Error& error) {
            Trace("LinkGooglePlay", error ? error->message : "/user/link/google success");
            // The stored account is upgraded only once the server has confirmed the link, and
            // before the callback, which therefore finds it done. LinkGameCenter keeps the same
            // order.
            if (!error)
                AccountTokens::UpgradeUserAccount();
            callback(error);
        });
    });
}

void UserService::LinkGameCenter(const Model::GameCenterInfo& info, Done callback)
{
    // The whole info goes out as JSON text in one field.
    Send(Endpoints::LINK_GAME_CENTER, {{"_gcInfo", Json::Write(info)}},
         [callback = std::move(callback)](const Error& error) {
             if (!error)
                 AccountTokens::UpgradeUserAccount();
             callback(error);
         });
}

void UserService::ConnectFacebookAccount(const std::string& token, Done callback)
{
    Send(Endpoints::CONNECT_FACEBOOK, {{"token", token}}, std::move(callback));
}

void UserService::GetLinkAccountCode(Answer<Model::GetLinkAccountResponse> callback)
{
    Send(Endpoints::GET_LINK_CODE, {}, std::move(callback));
}

void UserService::UseLinkAccountCode(const std::string& code, Answer<bool> callback)
{
    Send(Endpoints::USE_LINK_CODE, {{"access_code", code}}, std::move(callback));
}

void UserService::SetNickname(const std::string& nickname, Done callback)
{
    SendForUpdate(Endpoints::SET_NICKNAME, {{"nickname", nickname}},
                  [callback = std::move(callback)](const Error& error, const std::optional<Model::User>& renamed) {
                      // Looked up when the reply arrives, not when the request is sent, and held
                      // by reference so that the new name lands in the session itself.
                      std::optional<Model::User>& user = ClientManager::Instance().Session().user;
                      if (!error && user) {
                          // The server's spelling is stored, not the requested one. If the answer
                          // has no nickname, the old one stays and the user event is still
                          // reported.
                          if (renamed && renamed->nickname)
                              user->nickname = renamed->nickname;
                          Neighbour<IAnalytics>().ReportUserEvent(*user);
                      }
                      callback(error);
                  });
}

std::string UserService::SuggestNickname()
{
    const Model::User* user = ClientManager::Instance().User();
    // A guest gets "guest-" and 5 random characters, 11 in all; anyone else, also when nobody is
    // logged in, gets 10. Whether the name is free isn't checked.
    return user && user->guest ? "guest-" + RandomKey(5) : RandomKey(10);
}

void UserService::CheckLoginRewards(Answer<Model::CheckLoginRewardResponse> callback)
{
    // Comes before the request, so that it works on the cards as they were before the rewards.
    Neighbour<ICards>().StorePreviousCardIds();
    Send(Endpoints::CHECK_LOGIN_REWARDS, {},
         [callback = std::move(callback)](const Error& error, const Model::CheckLoginRewardResponse& rewards) {
             // Applied before the callback, so that the caller sees the player's new state.
             UpdateClientWithDrops(rewards.drops);
             callback(error, rewards);
         });
}

void UserService::SearchUser(const Model::SearchUserQuery& query, Answer<Model::SearchUserResponse> callback)
{
    Send(Endpoints::SEARCH_USER, query, std::move(callback));
}

void UserService::GetUserProfile(const std::string& nickname, Answer<Model::UserProfileResponse> callback)
{
    Send(Endpoints::USER_PROFILE, {{"nickname", nickname}}, std::move(callback));
}

void UserService::GetUserStat(Done callback)
{
    // The callback learns only whether the request failed; it doesn't receive the statistics.
    Send(Endpoints::USER_STAT, {}, std::move(callback));
}

void UserService::GetPvpInfo(Done callback)
{
    Send(Endpoints::PVP_INFO, {}, std::move(callback));
}

void UserService::GetServerProfile(const Model::DeviceConfig& device, Answer<Model::RenderProfile> callback)
{
    Send(Endpoints::DEVICE_PROFILE, device, std::move(callback));
}

void UserService::SetUserAttribution(const std::string& attribution)
{
    Send(Endpoints::ATTRIBUTION, {{"attribution", attribution}});
}

void UserService::SetupPushNotifications(Done callback)
{
    const std::string& token = ClientManager::Instance().DeviceToken();
    // Without a token no request is sent, and the callback runs before this method returns. It may
    // be left empty, hence the test.
    if (!token.empty())
        Send(Endpoints::SET_PUSH, {{"push_token", token}}, std::move(callback));
    else if (callback)
        callback(ResponseError::Aborted());
}

bool HasInviteFromUserGuild(const Model::UserProfileResponse& profile, const Model::UserStat& viewer)
{
    // An empty list of invitations gives false, and a guild that is listed twice counts like one
    // listed once.
    return std::ranges::count(profile.guildInvites, viewer.guildId) > 0;
}

} // namespace Tzor::Client
