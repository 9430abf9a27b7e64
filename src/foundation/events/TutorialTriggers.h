/*
 * Supplies string constants and nothing that runs, so including it needs no set-up. Code that
 * reports an event and data that waits for it meet in the text of the constant, not in its C++
 * name. A constant can therefore be renamed freely, while a changed string needs the same change
 * in the data.
 */
#pragma once
// The game events for which steps of the tutorial can wait. content/gamedata/fte.json names them by these strings.

namespace Tzor::Trevane {

// Static constexpr members are implicitly inline, so many source files can include them without a
// definition elsewhere. Compare them as text: == between two of these arrays would compare
// addresses.
struct TutorialTriggers
{
    static constexpr char ALLOW_NOTIFICATIONS_POPUP_CLOSED[] = "ALLOW_NOTIFICATIONS_POPUP_CLOSED";
    static constexpr char FTE_PVP_USERNAME_CONFIRMED[] = "FTE_PVP_USERNAME_CONFIRMED";
    static constexpr char ON_ARENA_LIST_POPUP_DESTROYED[] = "ON_ARENA_LIST_POPUP_DESTROYED";
    static constexpr char ON_CARD_LEVEL_UP_DESTROYED[] = "ON_CARD_LEVEL_UP_DESTROYED";
    static constexpr char ON_MESSAGING_POPUP_INTRO_COMPLETE[] = "ON_MESSAGING_POPUP_INTRO_COMPLETE";
    static constexpr char ON_PLAYER_LEVEL_UP_DESTROYED[] = "ON_PLAYER_LEVEL_UP_DESTROYED";

    static constexpr char BATTLE_CAMERA_INTRO_COMPLETE[] = "battle_camera_intro_complete";
    static constexpr char BATTLE_CARD_PLAYED[] = "battle_card_played";
    static constexpr char BATTLE_END_WON[] = "battle_end_won";

    static constexpr char CARD_MANAGER_CARD_UPGRADED[] = "card_manager_card_upgraded";
    static constexpr char CARD_MENU_UPGRADE_CLICKED[] = "card_menu_upgrade_clicked";
    static constexpr char LOADOUT_SLOT_CHARACTER_CARD_CLICKED[] = "loadout_slot_character_card_clicked";
    static constexpr char LOADOUT_SLOT_TOWER_CARD_CLICKED[] = "loadout_slot_tower_card_clicked";
    static constexpr char FTE_CHOOSE_CARD_REVEAL_COMPLETE[] = "fte_choose_card_reveal_complete";
    static constexpr char FTE_CHOOSE_CARD_COMPLETE[] = "fte_choose_card_complete";

    // A prefix, not a whole event name. The last underscore separates the id, so a page with the
    // id shop would give hub_tab_selected_shop.
    static constexpr char HUB_TAB_SELECTED[] = "hub_tab_selected_"; // followed by the page's id
    static constexpr char HUB_CHEST_SLOT_CLICKED[] = "hub_chest_slot_clicked";
    static constexpr char HUB_CHEST_START_UNLOCK[] = "hub_chest_start_unlock";
    static constexpr char HUB_CHEST_DROPS_RECEIVED[] = "hub_chest_drops_received";
    static constexpr char HUB_CHEST_REVEAL_COMPLETE[] = "hub_chest_reveal_complete";
};

} // namespace Tzor::Trevane
