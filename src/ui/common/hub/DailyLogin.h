#pragma once
// Whether the day's reward for logging in is waiting, for the hub and for the reward's own window.

namespace Krel::UI::DailyLogin {

inline constexpr char PATH[] = "Krel/13.0_DailyLogin/13.0_DailyLogin";

int ClaimsThisMonth();
double NextClaimTime(); // UTC seconds; for when nothing can be claimed now

bool HasClaimableReward();            // days are those of UTC, on the server's clock
void UpdateDailyLoginNotifications(); // the badge DAILY_LOGIN follows that

} // namespace Krel::UI::DailyLogin
