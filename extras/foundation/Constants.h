/*
 * Holds folders, asset names, formats and analytics names as compile-time constants. Each folder
 * ends with a slash, so a name can be appended directly. Paths are written out in full instead of
 * being built from one another, so renaming a folder means changing each constant that contains
 * it. The texts are char arrays, so joining two of them with + needs a std::string first.
 */
#pragma once
// The names of Krel::Constants that only our other games use. This game's screens name their templates and icons
// themselves.

namespace Krel::Constants {

// Folders of templates and icons.
inline constexpr char CORE_DIR[] = "Core/";
inline constexpr char UI_DIR[] = "Krel/";
// The same folder as UI_DIR; a change to one has to be made in the other too.
inline constexpr char KREL_DIR[] = "Krel/";
inline constexpr char UI_LOADING_DIR[] = "Krel/Loading/";
inline constexpr char GLOBAL_DIR[] = "Krel/0.0_Global/";
inline constexpr char BATTLE_DIR[] = "Krel/1.0_Battle/";
inline constexpr char BATTLE_INDICATORS_DIR[] = "Krel/1.0_Battle/Indicators/";
inline constexpr char EMOTES_DIR[] = "Krel/1.0_Battle/Emotes/";
inline constexpr char MAIN_HUB_DIR[] = "Krel/2.0_MainHub/";
inline constexpr char MAIN_HUB_TABS_DIR[] = "Krel/2.0_MainHub/MainHubTabs/";
// This folder lies beside 2.0_MainHub and not inside it, so it can't be reached through
// MAIN_HUB_DIR.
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
// This folder and the next lie inside MAIN_HUB_DIR, although their names don't show it.
inline constexpr char TREASURE_REVEAL_TOASTERS_DIR[] = "Krel/2.0_MainHub/ChestPrefabs/";
inline constexpr char ARENA_ICON_PREFABS_DIR[] = "Krel/2.0_MainHub/Leagues/";
inline constexpr char CARD_ICONS_DIR[] = "Krel/CommonIcons/CardIcons/";
inline constexpr char GLOBAL_ICONS_DIR[] = "Krel/CommonIcons/Global/";
inline constexpr char SPRITES_DIR[] = "Krel/CommonIcons/Sprites/";
inline constexpr char PVP_ICONS_DIR[] = "Krel/CommonIcons/PVP/";
inline constexpr char GUILDS_ICONS_DIR[] = "Krel/CommonIcons/GuildIcons/";
inline constexpr char NEWS_ICONS_DIR[] = "Krel/CommonIcons/News/";
inline constexpr char LEADERBOARD_ICONS_DIR[] = "Krel/CommonIcons/Leaderboards/";
inline constexpr char CURRENCY_ICONS_DIR[] = "Krel/CommonIcons/Currency/";
inline constexpr char TOURNAMENT_ICONS_DIR[] = "Krel/CommonIcons/Tournaments/";
inline constexpr char MESSAGING_VISUAL_ADS_LAYOUTS_DIR[] = "Krel/5.0_Messaging/VisualLayouts/";
inline constexpr char FTE_DIR[] = "Krel/FTE/";

// Beginnings of asset names, completed with an id.
inline constexpr char TREASURE_REVEAL_TOASTER_PREFAB_PREFIX[] = "pf_reveal_toaster_";
inline constexpr char STORE_CELL_LAYOUTS_PREFIX[] = "pf_store_cell_layout_";
inline constexpr char STORE_CELL_BG_PREFIX[] = "pf_store_cell_background_";
inline constexpr char STORE_SECTION_DISPLAYS_PREFIX[] = "pf_store_display_";
inline constexpr char BATTLE_SPAWN_RANGE_INDICATOR_PREFIX[] = "pf_ui_indicator_";
// Unlike its neighbours, this one doesn't end with an underscore, so the part that is appended has
// to bring any separator itself.
inline constexpr char CARD_ICON_PREFIX[] = "pf_icon_card";
inline constexpr char GLOBAL_ICON_PREFIX[] = "pf_icon_global_";
inline constexpr char SPRITES_PREFIX[] = "pf_sprite_";
// This prefix and the next already contain their folders, LEADERBOARD_ICONS_DIR and
// MESSAGING_VISUAL_ADS_LAYOUTS_DIR. Putting the folder in front again would double the path.
inline constexpr char ICON_LEADERBOARD_PLACE_PREFIX[] = "Krel/CommonIcons/Leaderboards/icon_leaderboard_place_";
inline constexpr char MESSAGING_VISUAL_ADS_LAYOUTS_PREFIX[] = "Krel/5.0_Messaging/VisualLayouts/MOTDVisual_";

// Templates and objects.
inline constexpr char GAME_MANAGERS_PREFAB[] = "pf_core_game_managers";
inline constexpr char DOWNLOAD_MANAGER_PREFAB[] = "download_manager";
inline constexpr char POOL_MANAGER_PREFAB[] = "pool_manager";
inline constexpr char MAIN_UI_PREFAB[] = "MainUI";
inline constexpr char LOADOUT_SLOT_PREFAB[] = "LoadoutSlot";
inline constexpr char SPECTATE_CARD_SLOT_PREFAB[] = "SpectateCardSlot";
// The words stand in a different order in the constant and in its text, so one can't be derived
// from the other.
inline constexpr char CARD_CHARACTER_PREFAB[] = "CharacterCard";
inline constexpr char CARD_STORE_CHARACTER_PREFAB[] = "StoreCharacterCard";
inline constexpr char CARD_CHARACTER_EMPTY_PREFAB[] = "CharacterCardSlotEmpty";
inline constexpr char CARD_ITEM_PREFAB[] = "ItemCard";
inline constexpr char CARD_TOWER_PREFAB[] = "TowerCard";
inline constexpr char CARD_ABILITY_PREFAB[] = "AbilityCard";
inline constexpr char UI_FX_MANAGER_PREFAB[] = "UIFXManager";

// Indexes of the towers among a battle's objectives.
inline constexpr int LEFT_TOWER_OBJECTIVE_INDEX = 2;
// The right tower comes before the left one, and the central tower is at 4 and not at 3, so a loop
// over neighbouring indexes doesn't cover the three.
inline constexpr int RIGHT_TOWER_OBJECTIVE_INDEX = 1;
inline constexpr int CENTRAL_TOWER_OBJECTIVE_INDEX = 4;

inline constexpr char ANIM_CANVAS_FADE_IN[] = "CanvasFadeIn";
// The mspace tag gives each character the same width, so a changing number such as a countdown
// doesn't make the text jitter. The text to show replaces {0}.
inline constexpr char INLINE_MONOSPACE_TEXT_FORMAT[] = "<mspace=2.50em>{0}</mspace>";
// Year, month, day and hour on the 24-hour clock: 3 pm on 7 March 2024 is 2024030715. The fixed
// width makes the order as text the same as the order in time. MM is the month; mm would be
// minutes.
inline constexpr char TIME_FORMAT_RELEASE_DATE[] = "yyyyMMddHH";

inline constexpr char ANALYTICS_APP_INSTALL[] = "app_install";
inline constexpr char ANALYTICS_OFFERWALL_OPEN[] = "offerwall_open";
inline constexpr char ANALYTICS_OFFERWALL_CLOSE[] = "offerwall_close";
inline constexpr char ANALYTICS_SOCIAL_FACEBOOK[] = "social_facebook";
inline constexpr char ANALYTICS_SOCIAL_TWITTER[] = "social_twitter";
inline constexpr char ANALYTICS_SOCIAL_YOUTUBE[] = "social_youtube";
// The values have no common spelling: this one is in lower case, while the next two begin with a
// capital. A comparison has to match the case exactly.
inline constexpr char ANALYTICS_VALUE_IOS[] = "ios";
inline constexpr char ANALYTICS_VALUE_INTERSTITIAL[] = "Interstitial";
inline constexpr char ANALYTICS_VALUE_OFFERWALL[] = "Offerwall";

} // namespace Krel::Constants
