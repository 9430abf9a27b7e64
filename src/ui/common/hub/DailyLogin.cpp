#include "ui/common/hub/DailyLogin.h"

#include "data/notifications/NotificationsManager.h"
#include "foundation/CurrentGamedata.h"
#include "model/gamedata/GamedataWrapper.h"
#include "ui/common/LocalPlayer.h"

namespace Krel::UI::DailyLogin {

bool HasClaimableReward()
{
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    const auto& user = LocalPlayer::User();
    return gamedata && user.id && user.monthlyLogins < std::ssize(gamedata->dailyLoginRewards.items) &&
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
