/*
 * Keeps a tiny game database as JSON text and hands it out in loaded form. SmallData passes the
 * constant to the game data loader and pairs the result with the label "small".
 */
#pragma once
// Game data with a strong troop and a weak one.

#include "data/gamedata/Gamedata.h"
#include "devtools/ToolData.h"

namespace Krel {

// Rows refer to one another by id: the card "ox" lists the unit "ox" under "un" and the text ID_ox
// under "ln", so a renamed row must change in both places. The raw literal leaves backslashes
// alone, as "stats" is JSON text inside a JSON string.
inline constexpr const char* SMALL_DATA = R"({
  "battlemodes": {"pk": "id", "items": [
    {"id": "REGULAR", "im": 5, "rt": 60, "et": 30, "mif": 30, "eif": 15, "ol": 30},
    {"id": "TOURNAMENT", "clm": [9, 3, 3, 3, 3]}]},
  "constant": {"pk": "id", "items": [
    {"id": "ms_json", "value": "{\"ms_json\":[{\"id\":1,\"ms\":60,\"lc\":\"Fast\"}]}"}]},
  "localization": {"pk": "id", "items": [{"id": "ID_ox", "desc": "Ox, the \"strong\""}]},
  "cards": {"pk": "id", "items": [
    {"id": "ox", "t": "TROOP", "c": 5, "rarity": 1, "ln": "ID_ox", "un": ["ox"], "aiact": ["play_bridge"]},
    {"id": "mouse", "t": "TROOP", "c": 2, "ln": "mouse", "un": ["mouse"], "aiact": ["play_bridge"]},
    {"id": "card_tower_king", "t": "TOWER", "d": -2, "un": ["tower"]},
    {"id": "card_tower_arena", "t": "TOWER", "un": ["tower"]}]},
  "units": {"pk": "id", "items": [
    {"id": "ox", "stats": "{\"bmv\":1,\"btg\":1,\"hhp\":3100,\"dbd\":300,\"hhs\":1000,\"hrn\":2,\"hsi\":11,\"ssz\":3,\"sms\":1}"},
    {"id": "mouse", "stats": "{\"bmv\":1,\"btg\":1,\"hhp\":100,\"dbd\":10,\"hhs\":1000,\"hrn\":2,\"hsi\":11,\"ssz\":1,\"sms\":1}"},
    {"id": "tower", "stats": "{\"bmv\":0,\"btg\":1,\"gro\":\"hhp:10:mult\",\"hhp\":1000,\"dbd\":20,\"hhs\":1000,\"hrn\":6,\"hsi\":8,\"ssz\":4}"}]}
})";

inline ToolData SmallData()
{
    return {Tzor::Client::Gamedata::LoadGamedata(SMALL_DATA), "small"};
}

} // namespace Krel
