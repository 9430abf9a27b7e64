#pragma once
// The kinds of cards and units, for game data, simulation and screens. BotAIActions are spelt as in game data.

#include "json/Fields.h"

namespace GameplayCommon {

enum class CardTypes
{
    TROOP,
    BUILDING,
    SPELL,
    TOWER,
    SPECIAL, // an ability
    SPANWED, // put on the field by another card
};
JSON_ENUM(CardTypes, TROOP, BUILDING, SPELL, TOWER, SPECIAL, SPANWED)

enum class MovementTypes
{
    BUILDING,
    GROUND,
    AIR,
    SPELL,
};
JSON_ENUM(MovementTypes, BUILDING, GROUND, AIR, SPELL)

enum class TargetTypes
{
    BUILDING,
    GROUND,
    GROUND_AIR,
    SPELL,
};
JSON_ENUM(TargetTypes, BUILDING, GROUND, GROUND_AIR, SPELL)

enum class TargetTeamTypes
{
    ENEMY,
    FRIENDLY,
};
JSON_ENUM(TargetTeamTypes, ENEMY, FRIENDLY)

enum class RarityTypes
{
    COMMON,
    RARE,
    EPIC,
    LEGENDARY,
};
JSON_ENUM(RarityTypes, COMMON, RARE, EPIC, LEGENDARY)

enum class PlayerTypes
{
    PLAYER,
    OPPONENT,
};
JSON_ENUM(PlayerTypes, PLAYER, OPPONENT)

enum class BotAIRoles
{
    OFFENSIVE,
    DEFENSIVE,
    SUPPORT,
    TANK,
    SPAWNER,
    BUILDING,
};
JSON_ENUM(BotAIRoles, OFFENSIVE, DEFENSIVE, SUPPORT, TANK, SPAWNER, BUILDING)

enum class BotAIActions
{
    play_next_f_unit,
    play_next_f_tower,
    play_next_e_unit,
    play_next_e_tower,
    play_bridge,
    target_e_tower,
    target_e_unit,
};
JSON_ENUM(BotAIActions, play_next_f_unit, play_next_f_tower, play_next_e_unit, play_next_e_tower, play_bridge,
          target_e_tower, target_e_unit)

} // namespace GameplayCommon
