/*
 * Works out from the server's time and the last claim whether a daily reward can be claimed and
 * when the next day for one begins, and sets or clears the badge to match. Both answers compare
 * ClaimsThisMonth with the number of rewards in the gamedata.
 */
#include "ui/common/hub/DailyLogin.h"

#include "data/notifications/NotificationsManager.h"
#include "foundation/CurrentGamedata.h"
#include "model/gamedata/GamedataWrapper.h"
#include "ui/common/LocalPlayer.h"

#include <chrono>

namespace Krel::UI::DailyLogin {

// Reads the time as seconds since the start of 1970 and gives the date in UTC. For example, 90000
// is more than one day of 86400 seconds, so it gives 2 January 1970.
static std::chrono::year_month_day DateAt(double time)
{
    using namespace std::chrono;
    return floor<days>(sys_seconds(seconds(static_cast<int64_t>(time))));
}

// How many rewards were claimed this month. When a month begins, the account keeps the old count until the next claim.
int ClaimsThisMonth()
{
    const auto today = DateAt(LocalPlayer::ServerTime()), last = DateAt(LocalPlayer::User().lastLoginRewardClaimed);
    return today.year() == last.year() && today.month() == last.month() ? LocalPlayer::User().monthlyLogins : 0;
}

double NextClaimTime()
{
    using namespace std::chrono;
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    const bool isFull = gamedata && ClaimsThisMonth() >= std::ssize(gamedata->dailyLoginRewards.items);
    const year_month_day today = DateAt(LocalPlayer::ServerTime());
    // Adding the month to day 1 avoids dates such as 31 February, and carries December into
    // January of the next year. Otherwise the result is the next midnight in UTC, even if today's
    // reward is still open.
    const sys_days next = isFull ? sys_days(today.year() / today.month() / 1 + months(1)) : sys_days(today) + days(1);
    return static_cast<double>(sys_seconds(next).time_since_epoch().count());
}

bool HasClaimableReward()
{
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    const auto& user = LocalPlayer::User();
    return gamedata && user.id && ClaimsThisMonth() < std::ssize(gamedata->dailyLoginRewards.items) &&
           !LocalPlayer::IsToday(user.lastLoginRewardClaimed);
}

void UpdateDailyLoginNotifications()
{
    using Tzor::Events::NotificationType;
    auto& badges = Tzor::Events::NotificationsManager::Instance();
    if (HasClaimableReward())
        badges.StoreNewNotification(NotificationType::DAILY_LOGIN, "DAILY_LOGIN");
    else if (badges.GetNotificationsCountForType(NotificationType::DAILY_LOGIN) > 0)
        badges.RemoveAllNotifications(NotificationType::DAILY_LOGIN);
}

} // namespace Krel::UI::DailyLogin
