#pragma once
// Results of logging in and of making and linking accounts. The account itself comes in the reply's envelope.

#include "model/store/ProductDrop.h"
#include "json/Fields.h"

#include <string>
#include <vector>

namespace Tzor::Client::Model {

// The server also pushes this record at the beginning of each day, as "dailyRewards".
struct UserLoginResponse
{
    int dailyRewards = -1; // battle rewards left today; negative: no change

    template <class F> static void Fields(F& f) { f("daily_rewards", &UserLoginResponse::dailyRewards); }
};

struct GuestTokenResponse
{
    std::string token; // the guest's account: whoever loses this token loses the account

    template <class F> static void Fields(F& f) { f("token", &GuestTokenResponse::token); }
};

struct GetLinkAccountResponse
{
    std::string accessCode;
    int expiresIn = 0;

    template <class F> static void Fields(F& f)
    {
        f("access_code", &GetLinkAccountResponse::accessCode);
        f("expires_in", &GetLinkAccountResponse::expiresIn);
    }
};

// Where an installation came from, as the attribution service says.
struct InstallAttribution
{
    std::string adid;
    std::string network;
    std::string adgroup;
    std::string campaign;
    std::string creative;
    std::string clickLabel;
    std::string trackerName;
    std::string trackerToken;

    template <class F> static void Fields(F& f)
    {
        f("adid", &InstallAttribution::adid);
        f("network", &InstallAttribution::network);
        f("adgroup", &InstallAttribution::adgroup);
        f("campaign", &InstallAttribution::campaign);
        f("creative", &InstallAttribution::creative);
        f("clickLabel", &InstallAttribution::clickLabel);
        f("trackerName", &InstallAttribution::trackerName);
        f("trackerToken", &InstallAttribution::trackerToken);
    }
};

struct CheckLoginRewardResponse
{
    std::vector<ProductDrop> drops;

    template <class F> static void Fields(F& f) { f("drops", &CheckLoginRewardResponse::drops); }
};

} // namespace Tzor::Client::Model
