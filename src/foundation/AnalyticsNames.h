/*
 * Holds the fixed texts for analytics reports, and the keys of two preferences. The constants are
 * inline, so all sources that include them share one array for each. Outside the program only the
 * text counts: a constant can be renamed freely, while a changed text is a new name to whatever
 * receives or stores it.
 */
#pragma once
// The names that the analytics service knows.

namespace Krel::Constants {

// Events.
inline constexpr char ANALYTICS_APP_LAUNCH[] = "app_launch";
inline constexpr char ANALYTICS_IAP_PURCHASE[] = "iap_purchase";
inline constexpr char ANALYTICS_TUTORIAL_START[] = "tutorial_start";
inline constexpr char ANALYTICS_TUTORIAL_COMPLETE[] = "tutorial_complete";
inline constexpr char ANALYTICS_MORE_GAMES_OPEN[] = "more_games_open";
inline constexpr char ANALYTICS_IAP_STORE_OPEN[] = "iap_store_open";
inline constexpr char ANALYTICS_IAP_STORE_CLOSE[] = "iap_store_close";
inline constexpr char ANALYTICS_AD_CLICK[] = "ad_click";
inline constexpr char ANALYTICS_AD_CANCEL[] = "ad_cancel";
inline constexpr char ANALYTICS_AD_ON_SCREEN[] = "ad_on_screen";
inline constexpr char ANALYTICS_AD_IMPRESSION_SEEN[] = "ad_impression_seen";
inline constexpr char ANALYTICS_AD_REQUESTED[] = "ad_requested";
inline constexpr char ANALYTICS_AD_REWARD_GRANTED[] = "ad_reward_granted";

// Parameters.
inline constexpr char ANALYTICS_PARAMETER_PLATFORM[] = "platform";
inline constexpr char ANALYTICS_PARAMETER_APP_VERSION[] = "app_version";
inline constexpr char ANALYTICS_PARAMETER_IAP_BUNDLE_ID[] = "iap_bundle_id";
inline constexpr char ANALYTICS_PARAMETER_CURRENCY[] = "currency";
inline constexpr char ANALYTICS_PARAMETER_AMOUNT[] = "amount";
inline constexpr char ANALYTICS_PARAMETER_NAVIGATION_SOURCE[] = "navigation_source";
inline constexpr char ANALYTICS_PARAMETER_AD_PLACEMENT[] = "ad_placement";
inline constexpr char ANALYTICS_PARAMETER_AD_TYPE[] = "ad_type";
inline constexpr char ANALYTICS_PARAMETER_PURCHASE_MADE[] = "purchase_made";
// Written in mixed case without underscores, unlike the parameters above, so it can't be derived
// from their pattern.
inline constexpr char FB_IAP_PURCHASE_VALUE_KEY[] = "IAPPurchaseValue"; // for the social network

// Values of parameters.
inline constexpr char ANALYTICS_VALUE_ANDROID[] = "android";
// These values have capitals and spaces, unlike the names of events; in an exact comparison "main
// menu" would be a different value.
inline constexpr char ANALYTICS_VALUE_MAIN_MENU[] = "Main Menu";
inline constexpr char ANALYTICS_VALUE_SETTINGS_MENU[] = "Settings Menu";
inline constexpr char ANALYTICS_VALUE_REWARDED_VIDEO[] = "Rewarded Video";

// Keys of preferences: the number of reported launches, and 1 if the player has paid money since they last left the
// store.
inline constexpr char APP_LAUNCH_FIRST_EVENT_COUNT_KEY[] = "AppLaunchFirstEventCount";
// The same text as ANALYTICS_IAP_PURCHASE, but for another purpose, so keep the two constants
// apart: a new event name mustn't move the stored flag.
inline constexpr char HAS_PAID_KEY[] = "iap_purchase";

} // namespace Krel::Constants
