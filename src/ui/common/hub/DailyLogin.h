#pragma once
// Tells the hub and the reward's own window whether today's reward for logging in can be claimed.

namespace Krel::UI::DailyLogin {

inline constexpr char PATH[] = "Krel/13.0_DailyLogin/13.0_DailyLogin";

int ClaimsThisMonth();
// When the next reward can be claimed, in UTC seconds. Only meaningful if none can be claimed now.
double NextClaimTime();

bool HasClaimableReward();            // a new one comes with every UTC day, by the server's clock
void UpdateDailyLoginNotifications(); // sets or clears the badge DAILY_LOGIN accordingly

} // namespace Krel::UI::DailyLogin
