#pragma once
// Stats by name: by the short keys of game data, which programs and growth formulas use, and by the StatTypes that
// screens show.

#include "simulation/data/AgentData.h"

#include <string_view>

namespace Tzor::Simulation {

// Numbered as the server and the screens know them; there is no 83.
enum class StatTypes
{
    NONE,
    VARIABLE,
    HEALTH,
    DAMAGE,
    TOWER_DAMAGE,
    MOVE_SPEED,
    HIT_SPEED,
    ATTACK_RANGE,
    SIGHT,
    SPLASH_DIAMETER,
    DEPLOY_TIME,
    LIFE_TIME,
    SPAWN_ID,
    SPAWN_COUNT,
    SPAWN_FREQUENCY,
    SPAWN_LEVEL,
    TARGET_TYPE,
    MOVEMENT_TYPE,
    MOVEMENT_DELAY,
    PROJECTILE_SPEED,
    HIT_SPEED_START,
    HIT_SPEED_END,
    PROJECTILE_DISTANCE,
    SIZE,
    GRID_SPEED,
    REMOVE_TIME,
    CUSTOM_TIME,
    WEIGHT,
    SHIELD,
    MAX_DAMAGE,
    CHARGE_DAMAGE,
    DEATH_DAMAGE,
    SPAWN_DAMAGE,
    LEVEL_COMMON,
    LEVEL_RARE,
    LEVEL_EPIC,
    LEVEL_LEGENDARY,
    BOOST_DURATION,
    FREEZE_DURATION,
    SLOW_DURATION,
    SPAWN_LAYOUT,
    DEATH_SPAWN_ID,
    DEATH_SPAWN_COUNT,
    DEATH_SPAWN_LEVEL,
    DEATH_SPAWN_LAYOUT,
    STUN_DURATION,
    KNOCKBACK_FORCE,
    SPAWN_FREEZE_DURATION,
    SPAWN_STUN_DURATION,
    SPAWN_SLOW_DURATION,
    SPAWN_KNOCKBACK_FORCE,
    DEATH_FREEZE_DURATION,
    DEATH_STUN_DURATION,
    DEATH_SLOW_DURATION,
    DEATH_KNOCKBACK_FORCE,
    DEATH_DAMAGE_DIAMETER,
    SPAWN_DAMAGE_DIAMETER,
    TRANSFORM_ID,
    TRANSFORM_LEVEL,
    TRANSFORM_DURATION,
    CHARGE_TOWER_DAMAGE,
    CHARGE_MOVE_SPEED,
    SHIELD_RECHARGE_TIME,
    SPAWN_SPAWN_ID,
    SPAWN_SPAWN_COUNT,
    SPAWN_SPAWN_LEVEL,
    SPAWN_SPAWN_LAYOUT,
    AREA_DAMAGE,
    TRANSFORM_DIAMETER,
    SUMMON_COUNT,
    SUMMON_LEVEL_OFFSET,
    KNOCKBACK_DECAY,
    SPAWN_KNOCKBACK_DECAY,
    DEATH_KNOCKBACK_DECAY,
    DAMAGE_PER_SECOND,
    SPAWN_BOOST_DURATION,
    DEATH_BOOST_DURATION,
    IMMUNE_DURATION,
    SPAWN_IMMUNE_DURATION,
    DEATH_IMMUNE_DURATION,
    SPAWN_ACT_DELAY,
    SPAWN_SPAWN_ACT_DELAY,
    DEATH_SPAWN_ACT_DELAY,
    MOVE_DAMAGE = 84,
    SPECIAL_BEHAVIOR_SPAWN,
    SPECIAL_BEHAVIOR_ACT,
    SPECIAL_BEHAVIOR_DEATH,
    STEALTH_DURATION,
    STEALTH_MOVE_SPEED,
    STONE_DURATION,
    SPAWN_STONE_DURATION,
    DEATH_STONE_DURATION,
    STEALTH_DAMAGE,
    PREFAB_CONFIG,
    SPAWN_TIME,
    DRAIN,
    SPAWN_DEPLOY_TIME,
    SPAWN_SPAWN_DEPLOY_TIME,
    SPAWN_DEATH_DEPLOY_TIME,
    DEATH_TURRET_DAMAGE,
    SPAWN_TURRET_DAMAGE,
    PASSIVE_DAMAGE,
    PASSIVE_DAMAGE_TARGET_TYPE,
    PASSIVE_DAMAGE_DIAMETER,
    ACTOR_SIZE,
};

namespace AgentUtility {

// A unit's stat by its key in game data. 0 for a stat that is NONE in AgentData.def; for a list, its length.
int GetAgentAttributeByID(std::string_view key, const AgentData& data);
// Sets the stat to this amount and returns it. If the stat isn't WRITE in AgentData.def, changes nothing and returns 0.
int AdjustAgentAttributeByID(std::string_view key, int amount, AgentData& data);

// Both raise the stats by the unit's growth formula: GetAgentDataForLevel from level 1 to the unit's own level,
// GetDeltaLevelAgentData by `levels` more.
void GetAgentDataForLevel(AgentData& data);
void GetDeltaLevelAgentData(AgentData& data, int levels);

// Rebuilds damageCurveValues from damageCurveString.
void ParseDamageCurve(AgentData& data);
// How much damage a hit does after `count` hits in a row on the same target, in percent of the unit's damage.
int GetDamageAtCurve(const AgentData& data, int count);

// A unit's stats by the StatTypes that screens use.
int GetAgentDataAttribute(StatTypes type, const AgentData& data);
std::vector<std::string> GetAgentDataAttributeStringList(StatTypes type, const AgentData& data);
std::vector<int> GetAgentDataAttributeIntList(StatTypes type, const AgentData& data);

} // namespace AgentUtility

} // namespace Tzor::Simulation
