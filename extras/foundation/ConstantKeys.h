#pragma once
// Keys of constants that only other platforms and our other games read:
//
//     ConstantWrapper().GetStringConstant(ConstantKeys::RMA_URL_IOS_RATE)
//
// The constants that this game reads have getters of their own in foundation/ConstantWrapper.h.

namespace Krel::ConstantKeys {

// The course of a battle.
inline constexpr char DATA_BATTLE_TIMER[] = "battle_timer";
inline constexpr char DATA_OVERTIME_START[] = "overtime_start";
inline constexpr char DATA_SUDDEN_DEATH_TIMER[] = "sudden_death_timer";

// Web pages. Those for Android aren't here: this game opens them on a desktop, so they have getters.
inline constexpr char URL_CUSTOMER_SUPPORT[] = "url_customer_support";
inline constexpr char URL_MOREGAMES_IOS[] = "url_moregames_ios";
inline constexpr char RMA_URL_IOS_RATE[] = "rma_url_ios_rate";
inline constexpr char RMA_URL_IOS_FEEDBACK[] = "rma_url_ios_feedback";

} // namespace Krel::ConstantKeys
