#pragma once
// Whether the day's reward for logging in is waiting, for the hub and for the reward's own window.

namespace Krel::UI::DailyLogin {

inline constexpr char PATH[] = "Krel/13.0_DailyLogin/13.0_DailyLogin";

int ClaimsThisMonth();
// When the next reward can be claimed, in UTC seconds. Only meaningful if none can be claimed now.
double NextClaimTime();

bool HasClaimableReward();            // a new one comes with every UTC day, by the server's clock
void UpdateDailyLoginNotifications(); // sets or clears the badge DAILY_LOGIN accordingly

} // namespace Krel::UI::DailyLogin
