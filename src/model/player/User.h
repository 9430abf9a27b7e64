#pragma once
// The account. The client sends this record with its device's details to log in or to make an account; every login
// reply brings it back filled.
//
// Texts that a login leaves unset aren't sent at all, which is why they are optional.

#include "json/Fields.h"

#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

struct UserAuthService
{
    std::optional<std::string> id;
    std::optional<std::string> token;

    template <class F> static void Fields(F& f)
    {
        f("id", &UserAuthService::id);
        f("token", &UserAuthService::token);
    }
};

struct DeviceConfig
{
    std::string model;
    std::string gpu;
    std::string cpu;
    std::string os;
    int ram = 0; // MB
    int pixels = 0;

    template <class F> static void Fields(F& f)
    {
        f("model", &DeviceConfig::model);
        f("gpu", &DeviceConfig::gpu);
        f("cpu", &DeviceConfig::cpu);
        f("os", &DeviceConfig::os);
        f("ram", &DeviceConfig::ram);
        f("pixels", &DeviceConfig::pixels);
    }
};

// Proof of a game-centre sign-in, passed through as the platform gave it.
struct GameCenterInfo
{
    std::string publicKeyUrl;
    std::string timestamp;
    std::string signature;
    std::string salt;
    std::string playerId;
    std::string alias;
    std::string bundleId;

    template <class F> static void Fields(F& f)
    {
        f("publicKeyUrl", &GameCenterInfo::publicKeyUrl);
        f("timestamp", &GameCenterInfo::timestamp);
        f("signature", &GameCenterInfo::signature);
        f("salt", &GameCenterInfo::salt);
        f("playerID", &GameCenterInfo::playerId);
        f("alias", &GameCenterInfo::alias);
        f("bundleID", &GameCenterInfo::bundleId);
    }
};

struct User
{
    std::optional<std::string> id;
    std::optional<std::string> name;
    std::optional<std::string> nickname; // may end in '#' and a discriminator
    std::optional<std::string> selectedCharacter;
    std::optional<std::string> email;
    std::optional<std::string> password;
    int timeZone = 0; // whole hours from UTC
    std::string platform;
    std::string pushToken;
    bool requireConsent = false;
    std::string language;
    std::string country;
    std::optional<std::vector<std::string>> tags;
    std::optional<UserAuthService> facebook;
    std::optional<UserAuthService> gameCenter;
    std::optional<UserAuthService> google;
    std::optional<DeviceConfig> deviceConfig;
    bool guest = false;
    int createdAt = 0; // UTC seconds, like all times here
    std::optional<std::string> fyId;
    int lastLoginRewardClaimed = 0;
    int monthlyLogins = 0;
    std::optional<std::string> shortHash; // names the player in donor lists
    bool pushRewarded = false;
    int lastLogin = 0;
    std::optional<std::string> guestToken;
    int expireTokenMin = 0; // debugging: minutes until the server's tokens expire; 0: never
    std::optional<GameCenterInfo> gcInfo;
    std::optional<std::string> gpToken;

    template <class F> static void Fields(F& f)
    {
        f("_id", &User::id);
        f("name", &User::name);
        f("nickname", &User::nickname);
        f("sel_chr", &User::selectedCharacter);
        f("email", &User::email);
        f("password", &User::password);
        f("tz", &User::timeZone);
        f("platform", &User::platform);
        f("push_token", &User::pushToken);
        f("require_consent", &User::requireConsent);
        f("lang", &User::language);
        f("country", &User::country);
        f("tags", &User::tags);
        f("facebook", &User::facebook);
        f("gamecenter", &User::gameCenter);
        f("google", &User::google);
        f("device_config", &User::deviceConfig);
        f("guest", &User::guest);
        f("created_at", &User::createdAt);
        f("fy_id", &User::fyId);
        f("last_login_claimed", &User::lastLoginRewardClaimed);
        f("monthly_logins", &User::monthlyLogins);
        f("shash", &User::shortHash);
        f("push_reward", &User::pushRewarded);
        f("last_login", &User::lastLogin);
        f("GuestToken", &User::guestToken);
        f("_expireTokenMin", &User::expireTokenMin);
        f("_gcInfo", &User::gcInfo);
        f("_gpToken", &User::gpToken);
    }
};

} // namespace Tzor::Client::Model
