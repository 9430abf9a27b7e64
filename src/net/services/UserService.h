#pragma once
// The player's account: logging in, making and linking accounts, profiles. A login answers with the player's account,
// which is already the client's current one by then.

#include "engine/events/Listeners.h"
#include "model/player/Login.h"
#include "model/player/Profile.h"
#include "model/player/RenderProfile.h"
#include "model/player/User.h"
#include "net/requests/Service.h"

namespace Tzor::Client {

class UserService : public Service
{
public:
    using Service::Service;
    using LoginAnswer = Answer<std::optional<Model::User>>;

    void OnStart() override;

    int DailyRewards() const { return dailyRewards; } // rewarded battles left today
    // Sets DailyRewards to the count from a reply or a push. A negative count changes nothing.
    void UpdateDailyRewards(int count);
    Engine::Listeners<> onDailyRewards; // called after each change of DailyRewards

    // Login and Register are for accounts with an e-mail address and a password, which this game doesn't have. Only
    // extras/net/services/PasswordAccount.h calls them.
    void Login(const std::string& email, const std::string& password, LoginAnswer callback);
    void Register(const std::string& email, const std::string& password, LoginAnswer callback);
    void LoginWithAccessToken(const std::string& token, LoginAnswer callback);
    void LoginWithGuestToken(const std::string& token, LoginAnswer callback);
    void LoginWithFacebook(const std::string& accessToken, LoginAnswer callback);
    void LoginWithGameCenter(const Model::GameCenterInfo& info, LoginAnswer callback); // on phones that have it
    void LoginWithGooglePlay(LoginAnswer callback);                                    // tries up to four times

    void CreateGuestAccount(Answer<std::string> callback); // answers with the account's token
    void GiveConsent(Done callback);

    void LinkGooglePlay(Done callback);
    void LinkGameCenter(const Model::GameCenterInfo& info, Done callback); // on phones that have it
    void ConnectFacebookAccount(const std::string& token, Done callback);
    // A code with which a second device can log in to this account. No screen of this game offers it.
    void GetLinkAccountCode(Answer<Model::GetLinkAccountResponse> callback);
    void UseLinkAccountCode(const std::string& code, Answer<bool> callback);
    // Answers with a fresh code from the platform's sign-in. If the sign-in fails, the player gets a message.
    void UpdateGoogleToken(std::function<void(bool failed, const std::string& code)> callback);

    void SetNickname(const std::string& nickname, Done callback);
    static std::string SuggestNickname(); // for screens that offer a name; this game lets players think of their own
    void CheckLoginRewards(Answer<Model::CheckLoginRewardResponse> callback);
    void SearchUser(const Model::SearchUserQuery& query, Answer<Model::SearchUserResponse> callback);
    void GetUserProfile(const std::string& nickname, Answer<Model::UserProfileResponse> callback);
    void GetUserStat(Done callback);
    void GetPvpInfo(Done callback); // makes the server check for a new season, as other requests do anyway

    void GetServerProfile(const Model::DeviceConfig& device, Answer<Model::RenderProfile> callback);
    void SetUserAttribution(const std::string& attribution);
    void SetupPushNotifications(Done callback); // answers Aborted if the device has no token for them

private:
    ReplyHandler<Model::UserLoginResponse> LoginHandler(LoginAnswer callback);
    void TryGooglePlay(LoginAnswer callback, int attempt, bool hadCode);

    int dailyRewards = 0;
};

// Whether the viewer's guild has invited the player whose profile this is.
bool HasInviteFromUserGuild(const Model::UserProfileResponse& profile, const Model::UserStat& viewer);

} // namespace Tzor::Client
