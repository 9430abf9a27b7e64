#pragma once
// Names that several screens and managers share. The paths of single templates stand with the screens that open them;
// each begins with a folder from here.

#include <cstdint>

namespace Krel::Constants {

// Folders of templates.
inline constexpr char CORE_DIR[] = "Core/";
inline constexpr char UI_DIR[] = "Krel/";
inline constexpr char KREL_DIR[] = "Krel/";
inline constexpr char UI_LOADING_DIR[] = "Krel/Loading/";
inline constexpr char GLOBAL_DIR[] = "Krel/0.0_Global/";
inline constexpr char BATTLE_DIR[] = "Krel/1.0_Battle/";
inline constexpr char BATTLE_INDICATORS_DIR[] = "Krel/1.0_Battle/Indicators/";
inline constexpr char EMOTES_DIR[] = "Krel/1.0_Battle/Emotes/";
inline constexpr char MAIN_HUB_DIR[] = "Krel/2.0_MainHub/";
inline constexpr char MAIN_HUB_TABS_DIR[] = "Krel/2.0_MainHub/MainHubTabs/";
inline constexpr char MAIN_HUB_GUILDS_DIR[] = "Krel/2.0_MainHub/Guilds/";
inline constexpr char MAIN_HUB_QUIB_CHAT_DIR[] = "Krel/1.1_QuibChat/";
inline constexpr char CARDS_DIR[] = "Krel/Cards/";
inline constexpr char UI_FX_DIR[] = "Krel/FX/";
inline constexpr char DECK_MANAGEMENT_DIR[] = "Krel/3.0_DeckManagement/";
inline constexpr char STORE_DIR[] = "Krel/4.0_Store/";
inline constexpr char MESSAGING_DIR[] = "Krel/5.0_Messaging/";
inline constexpr char TOOLTIP_DIR[] = "Krel/Tooltips/";
inline constexpr char UI_LEADERBOARDS_DIR[] = "Krel/Leaderboards/";
inline constexpr char UI_TOURNAMENTS_DIR[] = "Krel/10.0_Tournament/";
inline constexpr char UI_DAILY_LOGIN_DIR[] = "Krel/13.0_DailyLogin/";
inline constexpr char UI_LIVE_EVENTS_DIR[] = "Krel/14.0_Events/";
inline constexpr char TREASURE_REVEAL_TOASTERS_DIR[] = "Krel/2.0_MainHub/ChestPrefabs/";
inline constexpr char ARENA_ICON_PREFABS_DIR[] = "Krel/2.0_MainHub/Leagues/";
inline constexpr char STORE_SECTION_DISPLAYS_PREFABS_DIR[] = "Krel/4.0_Store/SectionDisplays/";
inline constexpr char STORE_CELL_LAYOUTS_DIR[] = "Krel/4.0_Store/CellLayouts/";
inline constexpr char STORE_CELL_BG_DIR[] = "Krel/4.0_Store/CellBackgrounds/";
inline constexpr char COMMON_ICONS_DIR[] = "Krel/CommonIcons/";
inline constexpr char CARD_ICONS_DIR[] = "Krel/CommonIcons/CardIcons/";
inline constexpr char GLOBAL_ICONS_DIR[] = "Krel/CommonIcons/Global/";
inline constexpr char STATS_ICONS_DIR[] = "Krel/CommonIcons/StatIcons/";
inline constexpr char LEAGUE_ICONS_DIR[] = "Krel/CommonIcons/Leagues/";
inline constexpr char SPRITES_DIR[] = "Krel/CommonIcons/Sprites/";
inline constexpr char PVP_ICONS_DIR[] = "Krel/CommonIcons/PVP/";
inline constexpr char GUILDS_ICONS_DIR[] = "Krel/CommonIcons/GuildIcons/";
inline constexpr char NEWS_ICONS_DIR[] = "Krel/CommonIcons/News/";
inline constexpr char LEADERBOARD_ICONS_DIR[] = "Krel/CommonIcons/Leaderboards/";
inline constexpr char CURRENCY_ICONS_DIR[] = "Krel/CommonIcons/Currency/";
inline constexpr char TOURNAMENT_ICONS_DIR[] = "Krel/CommonIcons/Tournaments/";
inline constexpr char GUILD_QUEST_ICONS_DIR[] = "Krel/CommonIcons/QuestIcons/";
inline constexpr char MESSAGING_VISUAL_ADS_LAYOUTS_DIR[] = "Krel/5.0_Messaging/VisualLayouts/";
inline constexpr char FTE_DIR[] = "Krel/FTE/";

// Beginnings of asset names, completed with an id, and a few whole names.
inline constexpr char TREASURE_REVEAL_TOASTER_PREFAB_PREFIX[] = "pf_reveal_toaster_";
inline constexpr char STORE_CELL_LAYOUTS_PREFIX[] = "pf_store_cell_layout_";
inline constexpr char STORE_CELL_BG_PREFIX[] = "pf_store_cell_background_";
inline constexpr char STORE_SECTION_DISPLAYS_PREFIX[] = "pf_store_display_";
inline constexpr char BATTLE_SPAWN_RANGE_INDICATOR_PREFIX[] = "pf_ui_indicator_";
inline constexpr char CARD_ICON_PREFIX[] = "pf_icon_card";
inline constexpr char GLOBAL_ICON_PREFIX[] = "pf_icon_global_";
inline constexpr char STAT_ICON_PREFIX[] = "pf_icon_stat_";
inline constexpr char SPRITES_PREFIX[] = "pf_sprite_";
inline constexpr char GUILDS_ICON_PREFIX[] = "pf_guild_icon";
inline constexpr char ICON_LEADERBOARD_PLACE_PREFIX[] = "Krel/CommonIcons/Leaderboards/icon_leaderboard_place_";
inline constexpr char MESSAGING_VISUAL_ADS_LAYOUTS_PREFIX[] = "Krel/5.0_Messaging/VisualLayouts/MOTDVisual_";
inline constexpr char CARD_ITEM_FRAME[] = "card_frame_item";
inline constexpr char CARD_TOWER_FRAME[] = "card_frame_tower";
inline constexpr char CARD_ABILITY_FRAME[] = "card_frame_ability";
inline constexpr char GAME_MANAGERS_PREFAB[] = "pf_core_game_managers";
inline constexpr char DOWNLOAD_MANAGER_PREFAB[] = "download_manager";
inline constexpr char POOL_MANAGER_PREFAB[] = "pool_manager";
inline constexpr char UI_BUNDLE[] = "ui_bundle/";
inline constexpr char MAIN_UI_PREFAB[] = "MainUI";
inline constexpr char LOADOUT_SLOT_PREFAB[] = "LoadoutSlot";
inline constexpr char SPECTATE_CARD_SLOT_PREFAB[] = "SpectateCardSlot";
inline constexpr char CARD_CHARACTER_PREFAB[] = "CharacterCard";
inline constexpr char CARD_STORE_CHARACTER_PREFAB[] = "StoreCharacterCard";
inline constexpr char CARD_CHARACTER_EMPTY_PREFAB[] = "CharacterCardSlotEmpty";
inline constexpr char CARD_ITEM_PREFAB[] = "ItemCard";
inline constexpr char CARD_TOWER_PREFAB[] = "TowerCard";
inline constexpr char CARD_ABILITY_PREFAB[] = "AbilityCard";
inline constexpr char UI_FX_MANAGER_PREFAB[] = "UIFXManager";
inline constexpr char ANIM_CANVAS_FADE_IN[] = "CanvasFadeIn";

// Rich text of labels; those with "{0}" go through FormatText.
inline constexpr char INLINE_POSITIVE_DELTA_FORMAT[] = "<color=green> + {0}</color>";
inline constexpr char INLINE_CURRENCY_TEXT[] = "<sprite=\"currency\" index={0}>";
inline constexpr int INLINE_CURRENCY_SOFT = 0;
inline constexpr int INLINE_CURRENCY_XP = 1;
inline constexpr int INLINE_CURRENCY_HARD = 2;
inline constexpr char INLINE_MONOSPACE_TEXT_FORMAT[] = "<mspace=2.50em>{0}</mspace>";
inline constexpr char INLINE_ICON_TIMER[] = "<sprite=\"currency\" index=14>";
inline constexpr char INLINE_ICON_TICKET[] = "<sprite=\"currency\" index=4>";
inline constexpr char INLINE_ICON_ENERGY[] = "<sprite=\"currency\" index=3>";
inline constexpr char INLINE_ICON_CARDS[] = "<sprite=\"currency\" index=15>";
inline constexpr char INLINE_ICON_TOURNAMENT[] = "<sprite=\"currency\" index=8>";
inline constexpr char INLINE_ICON_GUILD_XP[] = "<sprite=\"currency\" index=13>";
inline constexpr char INLINE_ICON_TROPHY[] = "<sprite=\"currency\" index=5>";

// Beginnings of item ids.
inline constexpr char ID_ITEM_PREFIX_PVP_CHEST[] = "pvp_chest_";
inline constexpr char ID_ITEM_PREFIX_START_CHEST[] = "star_chest_";

inline constexpr char TIME_FORMAT_RELEASE_DATE[] = "yyyyMMddHH";
inline constexpr char HS_MIGRATION_USER_ID_POSTFIX[] = "_jeq"; // on the user id that customer support gets

// Keys of preferences.
inline constexpr char FB_IAP_PURCHASE_VALUE_KEY[] = "IAPPurchaseValue";
inline constexpr char GPG_USER_SIGN_OUT_VALUE_KEY[] = "GPGUserSignOutValue";

// Indexes of the towers among a battle's objectives.
inline constexpr int LEFT_TOWER_OBJECTIVE_INDEX = 2;
inline constexpr int RIGHT_TOWER_OBJECTIVE_INDEX = 1;
inline constexpr int CENTRAL_TOWER_OBJECTIVE_INDEX = 4;

} // namespace Krel::Constants

namespace Krel::Constants::TimeConstants {

inline constexpr int64_t SECONDS_IN_HOUR = 3600;
inline constexpr int64_t SECONDS_IN_DAY = 24 * SECONDS_IN_HOUR;
inline constexpr int64_t DAYS_IN_WEEK = 7;

} // namespace Krel::Constants::TimeConstants
