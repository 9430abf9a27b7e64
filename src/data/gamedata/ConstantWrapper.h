/*
 * Puts names, types and fallbacks on rows of the table of constants. The general readers at the
 * top take a key and a fallback; below them, named getters fix both, so a key and its default
 * stand in one place. Most of those for numbers go straight to GetIntConstant, others through the
 * private NonZero or Positive. Callers can make a wrapper for a single lookup, as it copies no
 * table.
 */
#pragma once
// The values that the server can change without a new client. Every reader brings the value to go on with when a row is
// missing or holds something else, so nothing here fails. Texts are empty when there is no row.
//
// A view: valid as long as the game data is held.
//
//     ConstantWrapper(*gamedata).GetIntConstant("card_cooldown", 0)

#include "model/gamedata/GamedataWrapper.h"

#include <string>
#include <string_view>
#include <vector>

namespace Tzor::Client::Gamedata {

class ConstantWrapper
{
public:
    // Binds a reference to the table and copies nothing. The game data must therefore outlive the
    // wrapper, and a temporary must not be passed to a wrapper that is kept.
    explicit ConstantWrapper(const GamedataWrapper& gamedata) : table(gamedata.constants) {}

    int GetIntConstant(std::string_view key, int fallback) const;
    float GetFloatConstant(std::string_view key, float fallback) const;
    double GetDoubleConstant(std::string_view key, double fallback) const;
    // Switches that the data stores as 0 or 1 have to be read with GetIntConstant, as chat_enable
    // is.
    bool GetBoolConstant(std::string_view key, bool fallback) const; // "true" or "false" in any case; no digits
    // There is no fallback to pass, so a caller can't tell a missing row from one with an empty
    // text.
    std::string GetStringConstant(std::string_view key) const;
    // Of several rows with the key, the first that holds a number; 0 if there is none.
    int GetConstantIntByID(std::string_view key) const;

    std::vector<std::string> GetSupportedLanguages() const; // "en" first
    std::string GetSupportedLanguageFile(std::string_view language) const;

    int GetHeartbeatTimeout() const { return NonZero("heartbeat_timeout", 90); } // seconds
    int GetPVPMatchSendAsyncTimeoutSeconds() const { return Positive("match_request_max_timeout_seconds", 40); }
    int GetPVPFriendlyBattleTimeout() const { return Positive("friendly_match_request_max_timeout_seconds", 60); }

    std::string GetUsernameRegexExpression() const { return GetStringConstant("nickname_regex_csharp"); }
    int GetUsernameMinLength() const { return GetIntConstant("nickname_min_length", 0); }
    // A maximum of 0 can come from a missing row as well as from the table. Taken literally, it
    // would admit no name but an empty one. The same goes for the guild's name below.
    int GetUsernameMaxLength() const { return GetIntConstant("nickname_max_length", 0); }

    std::string GetGuildNameRegexExpression() const { return GetStringConstant("guild_regex_csharp"); }
    int GetGuildNameMinLength() const { return GetIntConstant("guild_min_name_size", 0); }
    int GetGuildNameMaxLength() const { return GetIntConstant("guild_max_name_size", 0); }
    // Unlike the limits for names, this one has a fallback other than 0.
    int GetGuildDescriptionLength() const { return GetIntConstant("guild_max_description_size", 100); }
    int GetGuildCreationEssenceCost() const { return GetIntConstant("guild_essence_create_cost", 0); }

    // A number and not a bool, like the one for translation. Without a row it is 0.
    int GetChatEnabled() const { return GetIntConstant("chat_enable", 0); }
    int GetTranslationEnabled() const { return GetIntConstant("translation_enable", 0); } // 1: on
    std::string GetChatReportingChannel() const { return GetStringConstant("chat_reporting_channel"); }
    int GetMaxChatMessageLength() const { return GetIntConstant("max_chat_message_length", 0); }
    int GetStickerCooldownTime() const { return GetIntConstant("sticker_cooldown_time", 5000); } // milliseconds

    // The rarity is that of a card: 0 to 3.
    int GetCardOverdraftLimitForRarity(int rarity) const;
    int GetCardOverdraftConversionForRarity(int rarity) const;
    std::string GetCardDonationTimerTokenId() const { return GetStringConstant("DONATION_TIMER_TOKEN_ID"); }
    std::string GetEpicCardDonationTimerTokenId() const { return GetStringConstant("EPIC_DONATION_TIMER_TOKEN_ID"); }
    // The fallback 0 is the number of common cards, the lowest rarity.
    int GetDonationRequestHighestRarity() const { return GetIntConstant("donation_request_highest_rarity", 0); }
    // Without rows, start and end are both 0, which leaves a span of no length.
    int GetEpicDonationTimeStart() const { return GetIntConstant("epic_donation_start_time", 0); }
    int GetEpicDonationTimeEnd() const { return GetIntConstant("epic_donation_end_time", 0); }

    int GetMaxPVPChestSlots() const { return Positive("max_pvp_chest_slots", 4); }
    std::string GetPVPChestTokenId() const { return GetStringConstant("PVP_CHEST_TIMER_TOKEN_ID"); }
    std::string GetPVPChestRecipePrefix() const { return GetStringConstant("pvp_chest_recipes_prefix"); }
    std::string GetStarChestTokenId() const { return GetStringConstant("PVP_STAR_TIMER_TOKEN_ID"); }
    std::string GetPVPStarChestRecipe() const { return GetStringConstant("pvp_star_chest_recipe"); }
    // Without a row this is 0, a count that is reached before any star is won.
    int GetStarChestRequiredCount() const { return GetIntConstant("pvp_star_chest_required_count", 0); }

    // A double, so a fraction of a minute is possible. It can be 0, which a caller that divides by
    // it has to rule out first.
    double GetEnergyRecoverMinutes() const { return GetDoubleConstant("energy_recover_minutes", 0); }
    std::string GetPVERefillItemId() const { return GetStringConstant("energy_pve_refill_item_id"); }
    std::string GetPVERefillProductId() const { return GetStringConstant("energy_pve_refill_upsell_product"); }
    // With the fallback 0, multiplying an amount by the rate gives nothing.
    double GetGemToEssencesConversionRate() const { return GetDoubleConstant("essence_conversion", 0); }
    int GetPrismShopBuyMultipleAmount() const { return NonZero("prism_shop_multi_qty", 10); }
    // A percentage: 30 takes 300 off a price of 1000.
    int GetPrismShopBuyMultipleDiscount() const { return NonZero("prism_shop_multi_discount_percentage", 30); }
    std::string GetFreeTreeSub() const { return GetStringConstant("free_tree_subscription_product_id"); }
    std::string GetPaidTreeSub() const { return GetStringConstant("paid_tree_subscription_product_id"); }
    std::string GetRevivePotionProductId() const { return GetStringConstant("revive_product_01"); }
    std::string GetRevivePotionBundleId() const { return GetStringConstant("revive_product_10"); }
    std::string GetRevivePotionItemId() const { return GetStringConstant("revive_item_id"); }
    std::string GetRainbowRoadRevivePotionItemId() const { return GetStringConstant("rainbow_road_revive"); }
    std::string GetReviveUpsellProductId() const { return GetStringConstant("revive_upsell_product"); }

    // The ids from here to GetPVPNameFTEID are empty without a row, and so equal no id that has
    // any text.
    std::string GetFinalFTEID() const { return GetStringConstant("final_fte_id"); }
    std::string GetGachaPullFTEID() const { return GetStringConstant("fte_gacha_pull_id"); }
    std::string GetCompanionUnlockFTEID() const { return GetStringConstant("fte_companion_unlock_id"); }
    std::string GetPVPNameFTEID() const { return GetStringConstant("fte_pvpname_id"); }
    std::string GetGemcraftingFTEGem() const { return GetStringConstant("fte_gemcrafting_gem"); }
    std::string GetPVPBattleLoadingTooltip() const { return GetStringConstant("tooltip_pvp_battle_loading"); }
    std::string GetNormalBattleLoadingTooltip() const { return GetStringConstant("tooltip_normal_battle_loading"); }

    // Asking the player to rate the game.
    bool IsRMAEnabled() const { return GetIntConstant("rma_enabled", 0) > 0; }
    int GetRMATimerAmount() const { return NonZero("rma_timer", 24); } // hours
    int GetRMALevelRequirement() const { return NonZero("rma_lvl_req", 6); }

    // Here the row must hold exactly 1, while IsRMAEnabled accepts any number above 0: a 2 would
    // switch that on but not this.
    bool GetSeasonResetLevelCheck() const { return GetIntConstant("season_reset_level_check", 0) == 1; }

private:
    int NonZero(std::string_view key, int fallback) const;
    int Positive(std::string_view key, int fallback) const;

    // Being a reference, it lets a wrapper be copied but not assigned to.
    const BaseGameData<ConstantData>& table;
};

} // namespace Tzor::Client::Gamedata
