/*
 * Keeps the shared event ids in a single macro table and expands it twice: once into string
 * constants, once into a list of their names. The table takes another macro as its parameter and
 * applies it to each pair of name and text, so a new entry appears in both places without further
 * edits. Each entry but the last needs a backslash at the end of its line. Notes inside the table
 * must be block comments, because a line comment would swallow the entries joined on behind it.
 * The table macro is undefined at the end, so files that include this header see just the struct.
 */
#pragma once
// The ids of the game event bus that more than one place needs. The bus takes any other id as well: tutorial steps and
// animations bring their own.

#include <string>
#include <vector>

// The name and the text of each event. Two texts differ from their names.
#define TZOR_GAME_EVENTS(EVENT)                                                                                        \
    EVENT(PLAYER_LEVEL_UP, "PLAYER_LEVEL_UP")                                                                          \
    EVENT(USER_STATS_UPDATED, "USER_STATS_UPDATED")                                                                    \
    EVENT(BACK_BUTTON_PRESSED, "BACK_BUTTON_PRESSED")                                                                  \
    EVENT(NOTIFICATIONS_UPDATED, "NOTIFICATIONS_UPDATED")                                                              \
    EVENT(ACCOUNT_UPDATED, "ACCOUNT_UPDATED")                                                                          \
    EVENT(PRISM_SHOP_PREFIX, "PRISM_SHOP_")                                                                            \
    EVENT(GUILD_MESSAGE_RECEIVED, "GUILD_MESSAGE_RECEIVED")                                                            \
    EVENT(QUEST_RECEIVED, "QUEST_RECEIVED")                                                                            \
    EVENT(QUEST_UPDATED, "QUEST_UPDATED")                                                                              \
    EVENT(ON_CHAT_CONNECTED, "ON_CHAT_CONNECTED")                                                                      \
    EVENT(ON_CARD_DONATED, "ON_CARD_DONATED") /* std::string, the card's id or empty */                                \
    EVENT(ON_GUILD_FRIENDLY_BATTLE_MESSAGE, "ON_GUILD_FRIENDLY_BATTLE_MESSAGE")                                        \
    EVENT(ON_GUILD_PLAYER_GUILD_CHANGE, "ON_GUILD_PLAYER_GUILD_CHANGE")                                                \
    EVENT(ON_CURRENT_GUILD_UPDATED, "ON_CURRENT_GUILD_UPDATED")                                                        \
    EVENT(ON_GUILD_TAB_BECAME_ACTIVE, "ON_GUILD_TAB_BECAME_ACTIVE")                                                    \
    EVENT(ON_GUILD_XP_UPDATE, "ON_GUILD_XP_UPDATE")                                                                    \
    EVENT(ON_GUILD_LEVEL_UP, "ON_GUILD_LEVEL_UP") /* int, the previous level */                                        \
    EVENT(ON_GUILD_CHECK_ICON, "ON_GUILD_CHECK_ICON")                                                                  \
    EVENT(ON_GUILD_SHOULD_CALL_SERVER, "ON_GUILD_SHOULD_CALL_SERVER")                                                  \
    EVENT(ON_GUILD_MEMBER_MATCH_STATUS, "ON_GUILD_MEMBER_MATCH_STATUS")                                                \
    EVENT(ON_GUILD_XP_UPDATED_WHILE_AWAY, "ON_GUILD_XP_UPDATED_WHILE_AWAY") /* GuildExperienceBarTooltip::Config */    \
    EVENT(PRODUCT_PURCHASE_SUCCESSFUL, "PRODUCT_PURCHASE_SUCCESSFUL")                                                  \
    EVENT(PRODUCT_PURCHASE_FAILED, "PRODUCT_PURCHASE_FAILED")                                                          \
    EVENT(PRODUCT_REACHED_MAX_STACK, "PRODUCT_REACHED_MAX_STACK") /* std::string, the card's id */                     \
    EVENT(FTE_EVENT, "FTE_EVENT")                                                                                      \
    EVENT(CLICKABLE_CHEST_READY, "CLICKABLE_CHEST_READY")                                                              \
    EVENT(REFRESH_CHEST_SLOTS, "REFRESH_CHEST_SLOTS")                                                                  \
    EVENT(ON_MAIN_MODE_FADE_IN, "ON_MAIN_MODE_FADE_IN")                                                                \
    EVENT(ON_MANA_CHANGED, "ON_MANA_CHANGED")                                                                          \
    EVENT(ANDROID_VIDEO_CAPTURE_OVERLAY_STATE_CHANGED, "ANDROID_VIDEO_CAPTURE_OVERLAY_STATE_CHANGED")                  \
    EVENT(ON_CARD_COLLECTION_UPDATED, "ON_CARD_COLLECTION_UPDATED")                                                    \
    EVENT(ON_DECKS_UPDATED, "ON_DECKS_UPDATED")                                                                        \
    EVENT(ON_CARD_UPGRADED, "ON_CARD_UPGRADED")                                                                        \
    EVENT(ON_GAME_MODE_READY, "ON_GAME_MODE_READY") /* GameModeType, the new mode */                                   \
    EVENT(ON_KREL_MENU_FADE_IN_COMPLETE, "ON_KREL_MENU_FADE_IN_COMPLETE")                                              \
    EVENT(ON_KREL_MENU_FADE_OUT_COMPLETE, "ON_KREL_MENU_FADE_OUT_COMPLETE")                                            \
    EVENT(ON_MESSAGING_UPDATE, "ON_MESSAGING_UPDATE")                                                                  \
    EVENT(ON_SPECTATOR_CHEER, "ON_SPECTATOR_CHEER") /* int, the team that is cheered */                                \
    EVENT(ON_REFRESH_UIFX, "ON_REFRESH_UIFX")                                                                          \
    EVENT(ON_SOCKET_CONNECTED, "ON_SOCKET_CONNECTED")                                                                  \
    EVENT(ON_SOCKET_DISCONNECTED, "ON_SOCKET_DISCONNECTED")                                                            \
    EVENT(ON_CURRENT_TOURNAMENT_TIMER_ENDED, "ON_CURRENT_TOURNAMENT_TIMER_ENDED")                                      \
    EVENT(ON_STAMP_EVENT_UPDATED, "ON_STAMP_EVENTS_UPDATED")                                                           \
    EVENT(ON_STAMP_EVENTS_ENDED, "ON_STAMP_EVENTS_ENDED")                                                              \
    EVENT(ON_SEASON_RESET, "ON_SEASON_RESET")                                                                          \
    EVENT(ON_SEND_GLOBAL_NOTIFICATION, "ON_SEND_GLOBAL_NOTIFICATION") /* NotificationInfo */

namespace Tzor::Trevane {

// Callers pass these constants to the event bus, which compares texts and not names. Two entries
// with the same name would not compile, but two with the same text would, and their listeners
// would then share one id. Where a table entry notes a type, that is the payload its listeners
// should expect; the compiler does not check it, since payloads travel as std::any.
struct GameEventsConstants
{
// Turns an entry into a member, so EVENT(QUEST_UPDATED, "QUEST_UPDATED") becomes static constexpr
// char QUEST_UPDATED[] = "QUEST_UPDATED"; with the array sized by its literal. Static constexpr
// members are implicitly inline, so the header can be included in many places without a separate
// definition.
#define DECLARE_EVENT(name, text) static constexpr char name[] = text;
    // No semicolon follows here, because each expanded entry already ends with its own.
    TZOR_GAME_EVENTS(DECLARE_EVENT)
#undef DECLARE_EVENT

    // The names of all constants, not their texts, in their order.
    static std::vector<std::string> GetAllConstants()
    {
// The # operator quotes the name as it is written and ignores the text. For most entries both are
// equal, but PRISM_SHOP_PREFIX is listed under that name while its constant holds "PRISM_SHOP_",
// and ON_STAMP_EVENT_UPDATED is listed without the S that its text has after EVENT. For these two
// a listed name is therefore not the id that the bus knows.
#define NAME_EVENT(name, text) #name,
        // The comma after the last name is allowed in a braced list. Each call builds a new
        // vector, which the caller owns, starting with "PLAYER_LEVEL_UP" and ending with
        // "ON_SEND_GLOBAL_NOTIFICATION".
        return {TZOR_GAME_EVENTS(NAME_EVENT)};
#undef NAME_EVENT
    }
};

} // namespace Tzor::Trevane

#undef TZOR_GAME_EVENTS
