#pragma once
// Names that the game data and its users share, beside those in foundation/Constants.h. Keys of constants that have a
// getter in ConstantWrapper stand only there.

#include "foundation/Constants.h"

#include <string_view>

namespace ConstantsManager {

// Paths of art, and how a currency's icon stands in a text.
namespace CM {
inline constexpr std::string_view CURRENCY_DIR = "UI/CommonIcons/Currency/";
inline constexpr std::string_view ICON_PREFIX = "icon_";
inline constexpr std::string_view PROPERTY_ICONS_BUNDLE = "UI_Bundle/PropertyIcons/";
inline constexpr std::string_view DIALOG_PORTRAITS_DIR = "Dialog_Bundle/Portraits/";
using Krel::Constants::INLINE_CURRENCY_HARD;
using Krel::Constants::INLINE_CURRENCY_SOFT;
using Krel::Constants::INLINE_CURRENCY_TEXT;
} // namespace CM

// Keys for ConstantWrapper.
namespace DataConstants {
inline constexpr std::string_view ANDROID_STORE = "android_store";
inline constexpr std::string_view RMA_URL_IOS_RATE = "rma_url_ios_rate";
inline constexpr std::string_view RMA_URL_IOS_FEEDBACK = "rma_url_ios_feedback";
inline constexpr std::string_view RMA_URL_ANDROID_RATE = "rma_url_android_rate";
inline constexpr std::string_view RMA_URL_ANDROID_FEEDBACK = "rma_url_android_feedback";
using Krel::Constants::URL_FORUMS;
using Krel::Constants::URL_PRIVACY_POLICY;
inline constexpr std::string_view FYBER_STORE_EMERALDS_TOKEN = "fyber_store_emeralds_token_id";
inline constexpr std::string_view FYBER_PRISM_REFRESH_TOKEN = "fyber_prism_refresh_timer";
inline constexpr std::string_view FYBER_PVP_CHEST_TIMER_TOKEN = "fyber_pvp_chest_timer";
inline constexpr std::string_view FYBER_DISABLE = "fyber_disable";
inline constexpr std::string_view FYBER_ENABLE_PRECACHING = "fyber_enable_precaching";
inline constexpr std::string_view FYBER_PVP_CHEST_TIMER_DECREASE_HOURS = "fyber_pvp_chest_timer_decrease_hours";
inline constexpr std::string_view FYBER_SHOW_VIDEO_AD_IN_STORE = "should_show_video_ad_on_store";
inline constexpr std::string_view FYBER_MAX_ATTEMPTS = "fyber_max_attempts";
inline constexpr std::string_view FYBER_WAIT_RETRIES = "fyber_wait_retries";
inline constexpr std::string_view GROWTH_LEVEL_CAP = "grow_lvl_cap";
inline constexpr std::string_view GROWTH_CHARACTER_POW = "grow_chr_pow";
} // namespace DataConstants

namespace TimeConstants = Krel::Constants::TimeConstants;

} // namespace ConstantsManager
