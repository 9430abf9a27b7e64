#pragma once
// The values that the game data can change without a new client. Each has one line here: its key, and the value that
// replaces a missing or unreadable row. So nothing here fails. Missing texts are empty.
//
//     ConstantWrapper().GetHeartbeatTimeout()         // of the game data that this client holds now, if any
//     ConstantWrapper(gamedata).GetHeartbeatTimeout() // of the given game data, as the server needs
//
// A new constant needs its line here, and its row in the table "constant".

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Tzor::Client::Gamedata {

struct GamedataWrapper;

class ConstantWrapper
{
public:
    ConstantWrapper();                                         // main thread only
    explicit ConstantWrapper(const GamedataWrapper& gamedata); // doesn't keep the game data alive

    // The connection.
    int GetHeartbeatTimeout() const { return Positive("heartbeat_timeout", 90); } // seconds
    int GetSocketReconnectWaitCount() const { return GetIntConstant("socket_reconnect_wait_count", 3); }
    bool IsForceStreamCloseEnabled() const { return GetIntConstant("force_stream_close", 0) == 1; }
    bool IsConnectivityTracked() const { return GetBoolConstant("track_connectivity", false); }
    int GetSlowResponseThreshold() const { return GetIntConstant("slow_response_threshold", 0); } // milliseconds
    int GetCriticalSlowResponseThreshold() const { return GetIntConstant("critical_slow_response_threshold", 0); }
    std::string GetAndroidStore() const { return GetStringConstant("android_store"); } // address of the store page

    // Notifications of the phone.
    std::string GetPushGameTitle() const { return GetStringConstant("PUSH_GAME_TITLE"); }
    int GetPushReminderTime() const { return GetIntConstant("push_local_toastr_reminder_time", 0); } // seconds
    int GetPushReward() const { return GetIntConstant("push_enable_hc_reward", 0); }                 // in hard currency

    // Finding, joining and rejoining a match, and sending plays.
    int GetPVPMatchSendAsyncTimeoutSeconds() const { return Positive("match_request_max_timeout_seconds", 40); }
    int GetPVPFriendlyBattleTimeout() const { return Positive("friendly_match_request_max_timeout_seconds", 60); }
    int GetRegularSearchSeconds() const { return GetIntConstant("match_making_regular_wait_seconds", 30); }
    int GetTournamentSearchSeconds() const { return GetIntConstant("match_making_tournament_wait_seconds", 50); }
    int GetSearchCancelRetrySeconds() const { return GetIntConstant("search_opponent_cancel_error_count", 2); }
    int GetPVPWaitForReadySeconds() const { return GetIntConstant("pvp_wait_for_ready_seconds", 10); }
    int GetSendActionMaxAttempts() const { return GetIntConstant("battle_send_action_max_attempts", 1); }
    int GetSendActionTimeoutSeconds() const { return GetIntConstant("battle_send_action_timeout_seconds", 5); }
    bool IsStartTimeSyncedPerAct() const { return GetBoolConstant("PVP_STARTTIME_SYNC_PER_ACT", false); }
    bool IsBattleReconnectEnabled() const { return GetBoolConstant("battle_reconnect", false); }
    // Only matches with this version can be replayed.
    std::string GetGameplayDataVersion() const { return GetStringConstant("gameplay_data_version"); }

    // The battle.
    int GetTicksPerSecond() const { return Positive("battle_game_ticks_per_second", 30); }
    int GetSpawnDelayTicks() const { return GetIntConstant("battle_spawn_delay_ticks", 30); }
    int GetMaxClockAdjustMs() const { return GetIntConstant("actor_manager_max_adjust_ms", 1000); }
    bool IsTickLatencyEnabled() const { return GetBoolConstant("actor_manager_enable_tick_latency", true); }
    bool RestoresOnMissedAction() const { return GetBoolConstant("battle_restore_on_missed_action", false); }
    bool RestoresOnInvalidTick() const { return GetBoolConstant("battle_restore_on_invalid_tick", false); }
    bool ShowsActorsOnResimulation() const { return GetBoolConstant("battle_toggle_show_actors_on_resim", true); }
    int GetShowDesyncSeconds() const { return GetIntConstant("battle_show_desync_interval_seconds", 10); }
    bool ShowsSpawnTimer() const { return GetBoolConstant("battle_show_spawn_timer", false); }
    int GetManaThreshold() const { return GetConstantIntByID("mana_threshold"); } // ticks until the next mana
    int GetCardCooldown() const { return GetConstantIntByID("card_cooldown"); }   // milliseconds
    std::string GetMoveSpeeds() const { return GetStringConstant("ms_json"); }    // JSON: the speeds, with their names
    int GetEmoteLimitPerMatch() const { return GetIntConstant("emote_limit_per_match", 0); }
    int GetSpectatorCheerCooldown() const { return GetIntConstant("spectator_cheer_cooldown", 7); }    // seconds
    int GetPostBattleSpectateDelay() const { return GetIntConstant("post_battle_spectate_delay", 2); } // seconds
    std::string GetDefaultLoadout() const { return GetStringConstant("debug_default_loadout"); } // comma-separated ids
    // How the text ids of loading tips begin.
    std::string GetTooltipPrefix() const { return GetStringConstant("tooltip_id_prefix"); }
    std::string GetNormalBattleLoadingTooltip() const { return GetStringConstant("tooltip_normal_battle_loading"); }

    // Names. The patterns are regular expressions.
    std::string GetUsernameRegexExpression() const { return GetStringConstant("nickname_regex_csharp"); }
    int GetUsernameMinLength() const { return GetIntConstant("nickname_min_length", 0); }
    int GetUsernameMaxLength() const { return GetIntConstant("nickname_max_length", 0); }
    std::string GetGuildNameRegexExpression() const { return GetStringConstant("guild_regex_csharp"); }
    int GetGuildNameMinLength() const { return GetIntConstant("guild_min_name_size", 0); }
    int GetGuildNameMaxLength() const { return GetIntConstant("guild_max_name_size", 0); }
    int GetGuildDescriptionLength() const { return GetIntConstant("guild_max_description_size", 100); }

    // Guilds and chats.
    int GetGuildCreateCost() const { return GetIntConstant("guild_create_cost", 0); } // soft currency
    int GetGuildMaxMembers() const { return GetIntConstant("guild_max_members", 50); }
    int GetGuildMaxRequiredTrophies() const { return GetIntConstant("guild_requirements_max_trophies", 5000); }
    int GetShareReplayCooldownSeconds() const { return GetIntConstant("guild_share_replay_cooldown_seconds", 120); }
    int GetChatEnabled() const { return GetIntConstant("chat_enable", 0); }
    int GetTranslationEnabled() const { return GetIntConstant("translation_enable", 0); } // 1: on
    std::string GetChatReportingChannel() const { return GetStringConstant("chat_reporting_channel"); }
    int GetMaxChatMessageLength() const { return GetIntConstant("max_chat_message_length", 0); }
    int GetStickerCooldownTime() const { return GetIntConstant("sticker_cooldown_time", 5000); } // milliseconds

    // Donations of cards. The token ids are those of inventory timers, which tell when the next request is possible.
    std::string GetCardDonationTimerTokenId() const { return GetStringConstant("DONATION_TIMER_TOKEN_ID"); }
    std::string GetEpicCardDonationTimerTokenId() const { return GetStringConstant("EPIC_DONATION_TIMER_TOKEN_ID"); }
    int GetEpicDonationTimeStart() const { return GetIntConstant("epic_donation_start_time", 0); } // seconds since 1970
    int GetEpicDonationTimeEnd() const { return GetIntConstant("epic_donation_end_time", 0); }     // seconds since 1970
    int GetDonationCooldownHours() const { return GetIntConstant("GUILD_SEND_DONATION_MIN_COOLDOWN_HOURS", 3); }

    // How many copies a card of the highest level still collects, and what each copy beyond that is worth in soft
    // currency. The rarity is that of a card: 0 to 3.
    int GetCardOverdraftLimitForRarity(int rarity) const;
    int GetCardOverdraftConversionForRarity(int rarity) const;

    // Chests. A recipe is the inventory's id for a chest. The token ids are those of inventory timers.
    int GetMaxPVPChestSlots() const { return Positive("max_pvp_chest_slots", 4); }
    std::string GetPVPChestTokenId() const { return GetStringConstant("PVP_CHEST_TIMER_TOKEN_ID"); }
    std::string GetPVPChestRecipePrefix() const { return GetStringConstant("pvp_chest_recipes_prefix"); }
    std::string GetStarChestTokenId() const { return GetStringConstant("PVP_STAR_TIMER_TOKEN_ID"); }
    std::string GetPVPStarChestRecipe() const { return GetStringConstant("pvp_star_chest_recipe"); }
    int GetStarChestRequiredCount() const { return GetIntConstant("pvp_star_chest_required_count", 0); }
    // JSON: ids of chests, each without the league's number ("_1") at its end.
    std::string GetLeagueChests() const { return GetStringConstant("league_info_chest_list"); }

    // The store, and ads that earn something.
    int GetSoftCurrencyRate() const { return GetIntConstant("currency_conversion_soft", 0); } // for one hard currency
    int GetPrismShopBuyMultipleAmount() const { return Positive("prism_shop_multi_qty", 10); }
    int GetPrismShopBuyMultipleDiscount() const { return Positive("prism_shop_multi_discount_percentage", 30); }
    bool IsFyberDisabled() const { return GetIntConstant("fyber_disable", 0) == 1; }
    bool IsFyberPrecachingEnabled() const { return GetIntConstant("fyber_enable_precaching", 0) == 1; }
    bool IsOfferWallEnabled() const { return GetIntConstant("should_show_video_ad_on_store", 0) == 0; }
    std::string GetFyberPrismTokenId() const { return GetStringConstant("fyber_prism_refresh_timer"); }
    std::string GetFyberEmeraldTokenId() const { return GetStringConstant("fyber_store_emeralds_token_id"); }
    int GetFyberMaxAttempts() const { return Positive("fyber_max_attempts", 5); }
    int GetFyberWaitRetries() const { return Positive("fyber_wait_retries", 5); } // seconds
    std::string GetFyberChestTokenId() const { return GetStringConstant("fyber_pvp_chest_timer"); }
    int GetFyberChestHours() const { return GetIntConstant("fyber_pvp_chest_timer_decrease_hours", 0); }
    std::string GetFyberUpgradeProduct() const { return GetStringConstant("fyber_upgrade_product"); }
    int GetFyberUpgradeCount() const { return GetIntConstant("fyber_upgrade_total_used_count", 3); }

    // Events and leagues.
    std::string GetTournamentEntryProductId() const { return GetStringConstant("tournament_entry_product_id"); }
    std::string GetTournamentTokenPrefix() const { return GetStringConstant("tournament_token_format"); }
    int GetDraftCardsCount() const { return GetIntConstant("draft_cards_total_count", 10); } // with tower and ability
    int GetMaxCoinRewardPerDay() const { return GetIntConstant("max_coin_reward_per_day", 0); }
    bool GetSeasonResetLevelCheck() const { return GetIntConstant("season_reset_level_check", 0) == 1; }
    float GetNewsSlideshowInterval() const { return GetFloatConstant("news_slideshow_interval", -1); } // seconds

    // The tutorial. The first two are ids of sequences in the table "fte".
    std::string GetFinalFTEID() const { return GetStringConstant("final_fte_id"); }
    std::string GetPushNotificationsFTEID() const { return GetStringConstant("fte_push_notifications_sequence"); }
    std::string GetFTEChooseCardIds() const { return GetStringConstant("fte_choose_card_ids"); } // separated by commas
    int GetFTEChooseCardAmount() const { return GetIntConstant("fte_choose_card_amount", 0); }
    std::string GetFTEChooseCardChest() const { return GetStringConstant("fte_choose_card_chest_type"); }

    // Asking the player to rate the game.
    bool IsRMAEnabled() const { return GetIntConstant("rma_enabled", 0) > 0; }
    int GetRMATimerAmount() const { return Positive("rma_timer", 24); } // hours
    int GetRMAMinLeague() const { return GetIntConstant("rma_min_league", 0); }
    int GetRMAMinWinStreak() const { return GetIntConstant("rma_min_win_streak", 0); }
    std::string GetRMARateUrl() const { return GetStringConstant("rma_url_android_rate"); }
    std::string GetRMAFeedbackUrl() const { return GetStringConstant("rma_url_android_feedback"); }

    // The address of a page outside of the game, such as "forums".
    std::string GetUrl(std::string_view page) const;
    // The code under which the attribution service counts an event, such as a visit to a social network's page.
    std::string GetAttributionToken(std::string_view name) const;

    std::vector<std::string> GetSupportedLanguages() const; // "en" first

    // Any constant by its key. Only for constants without a line above, such as a key that is put together from parts.
    int GetIntConstant(std::string_view key, int fallback) const;
    float GetFloatConstant(std::string_view key, float fallback) const;
    double GetDoubleConstant(std::string_view key, double fallback) const;
    bool GetBoolConstant(std::string_view key, bool fallback) const; // only "true" or "false", in upper or lower case
    std::string GetStringConstant(std::string_view key) const;
    // If several rows have the key, the first that holds a number counts; 0 if there is none.
    int GetConstantIntByID(std::string_view key) const;

protected:
    int Positive(std::string_view key, int fallback) const; // the fallback also replaces 0 and less

private:
    template <class T> T Read(std::string_view key, T fallback) const;

    std::shared_ptr<const GamedataWrapper> gamedata; // may be null
};

} // namespace Tzor::Client::Gamedata
