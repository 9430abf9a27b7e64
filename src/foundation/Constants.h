#pragma once
// Names that several screens and managers share. The path of a single template is in the screen that opens it.
// extras/foundation/Constants.h has the names that only our other games use.

#include <cstdint>

namespace Krel::Constants {

// Folders of templates.
inline constexpr char MAIN_HUB_GUILDS_DIR[] = "Krel/2.0_MainHub/Guilds/";
inline constexpr char STORE_SECTION_DISPLAYS_PREFABS_DIR[] = "Krel/4.0_Store/SectionDisplays/";
inline constexpr char STORE_CELL_LAYOUTS_DIR[] = "Krel/4.0_Store/CellLayouts/";
inline constexpr char STORE_CELL_BG_DIR[] = "Krel/4.0_Store/CellBackgrounds/";
inline constexpr char COMMON_ICONS_DIR[] = "Krel/CommonIcons/";
inline constexpr char STATS_ICONS_DIR[] = "Krel/CommonIcons/StatIcons/";
inline constexpr char LEAGUE_ICONS_DIR[] = "Krel/CommonIcons/Leagues/";
inline constexpr char GUILD_QUEST_ICONS_DIR[] = "Krel/CommonIcons/QuestIcons/";

// Beginnings of asset names, completed with an id, and a few whole names.
inline constexpr char STAT_ICON_PREFIX[] = "pf_icon_stat_";
inline constexpr char GUILDS_ICON_PREFIX[] = "pf_guild_icon";
inline constexpr char CARD_ITEM_FRAME[] = "card_frame_item";
inline constexpr char CARD_TOWER_FRAME[] = "card_frame_tower";
inline constexpr char CARD_ABILITY_FRAME[] = "card_frame_ability";
inline constexpr char UI_BUNDLE[] = "ui_bundle/";

// Rich text of labels; those with "{0}" go through FormatText.
inline constexpr char INLINE_POSITIVE_DELTA_FORMAT[] = "<color=green> + {0}</color>";
inline constexpr char INLINE_CURRENCY_TEXT[] = "<sprite=\"currency\" index={0}>";
inline constexpr int INLINE_CURRENCY_SOFT = 0;
inline constexpr int INLINE_CURRENCY_XP = 1;
inline constexpr int INLINE_CURRENCY_HARD = 2;
inline constexpr char INLINE_ICON_TIMER[] = "<sprite=\"currency\" index=14>";
inline constexpr char INLINE_ICON_TICKET[] = "<sprite=\"currency\" index=4>";
inline constexpr char INLINE_ICON_ENERGY[] = "<sprite=\"currency\" index=3>";
inline constexpr char INLINE_ICON_CARDS[] = "<sprite=\"currency\" index=15>";
inline constexpr char INLINE_ICON_TOURNAMENT[] = "<sprite=\"currency\" index=8>";
inline constexpr char INLINE_ICON_GUILD_XP[] = "<sprite=\"currency\" index=13>";
inline constexpr char INLINE_ICON_TROPHY[] = "<sprite=\"currency\" index=5>";

inline constexpr char ID_ITEM_PREFIX_PVP_CHEST[] = "pvp_chest_";
inline constexpr char ID_ITEM_PREFIX_START_CHEST[] = "star_chest_";

inline constexpr char HS_MIGRATION_USER_ID_POSTFIX[] = "_jeq"; // appended to the user id for customer support

// The preference that is 1 once the player has refused to sign in to the phone's platform, or has signed out.
inline constexpr char GPG_USER_SIGN_OUT_VALUE_KEY[] = "GPGUserSignOutValue";

} // namespace Krel::Constants

namespace Krel::Constants::TimeConstants {

inline constexpr int64_t SECONDS_IN_HOUR = 3600;
inline constexpr int64_t SECONDS_IN_DAY = 24 * SECONDS_IN_HOUR;
inline constexpr int64_t DAYS_IN_WEEK = 7;

} // namespace Krel::Constants::TimeConstants
