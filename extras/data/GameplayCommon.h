/*
 * Defines scoped enums for sorting characters, abilities and effects, and makes the global
 * PlayerTypes available in the same namespace. No enumerator has an explicit number, so each is
 * numbered by its position from 0, and a new one placed in the middle shifts those after it.
 */
#pragma once
// The kinds of characters, abilities and their effects that game data and screens tell apart. The kinds that are
// columns of a table are in model/gamedata/Characters.h.

#include "model/gamedata/Characters.h"
#include "simulation/data/GameplayCommon.h"

namespace Quax::GameplayCommon {

enum class TargetOrder
{
    DEFAULT,
    LEFT_TO_RIGHT,
    RIGHT_TO_LEFT,
};

// NONE comes last and is 3, so a value-initialised AbilityTypes is ATTACK, not NONE.
enum class AbilityTypes
{
    ATTACK,
    HEAL,
    SHIELD,
    NONE,
};

// Here NONE is 0. HEAL and SHIELD are also in AbilityTypes, but with other numbers (HEAL is 5 here
// and 1 there), so a cast between the two enums gives the wrong kind.
enum class AffinityTypes
{
    NONE,
    STR,
    DEX,
    INT,
    ARM,
    HEAL,
    SHIELD,
};

enum class RangeTypes
{
    RANGED,
    MELEE,
};

enum class ElementTypes
{
    NONE,
    FIRE,
    ICE,
    LIGHTNING,
    EARTH,
    WIND,
    SHADOW,
};

enum class RigTypes
{
    UNDEFINED,
    HUMANOID_FEMALE,
    HUMANOID_MALE,
    HUMANOID_STOUT,
    QUADRAPED,
    QUADRAPED_STOUT,
    ARACHNID,
    BIRD,
    SERPENT,
};

enum class AITypes
{
    OFFENSIVE,
    DEFENSIVE,
};

enum class ClassTypes
{
    NONE,
    RANGER,
    KEEPER,
    SEER,
    SMITH,
    ENEMY,
    COMPANION,
    FTE, // an enemy of the tutorial
    TRICKSTER,
};

enum class ActivationTypes
{
    ACTIVE,
    PASSIVE,
    HIDDEN,
    INNATE,
    UNRELEASED,
};

// The three kinds for the dead repeat the order of the first three, each 3 higher.
enum class FactionTypes
{
    FRIENDLY,
    ENEMY,
    ALL,
    FRIENDLY_DEAD,
    ENEMY_DEAD,
    ALL_DEAD,
};

// Whom an ability hits.
enum class TargetTypes
{
    SINGLE,
    DOUBLE,
    TRIPLE,
    ADJACENT,
    RANDOM,
    AOE,
    ADJACENT_ALL,
};

enum class LocationTypes
{
    ACTOR_EXACT,
    STAGE_CENTER_AIR,
    STAGE_CENTER_GROUND,
    ACTOR_AVERAGE,
};

enum class OutputTypes
{
    PHYSICAL,
    MAGICAL,
    DUAL,
};

enum class MovementTypes
{
    GRD,
    AIR,
};

enum class IntensityTypes
{
    LIGHT,
    HEAVY,
    NONE,
};

enum class CoreTypes
{
    ACTOR,
    ABILITY,
    PROPERTY,
    NONE,
};

enum class FocusTypes
{
    SOURCE,
    TARGET,
    PARENT,
    ANY,
    NONE,
};

enum class CoreStateKeys
{
    ACTIVE_PROPERTY_ID,
    ACTIVE_PROPERTY_FAMILY,
    NONE,
};

enum class AIAttributes
{
    HEALTH,
};

using ::GameplayCommon::PlayerTypes;

} // namespace Quax::GameplayCommon
