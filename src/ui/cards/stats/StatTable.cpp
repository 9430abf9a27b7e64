#include "ui/cards/stats/StatTable.h"

#include "json/Find.h"

#include <map>

namespace Krel::UI::StatTable {
namespace {

// clang-format off
#define STAT(type, key, format, icon) StatRow{StatTypes::type, #type, key, StatFormat::format, icon}
// clang-format on
constexpr StatRow ROWS[] = {
    STAT(TARGET_TYPE, "btg", TARGET_WORD, "target_type"),
    STAT(MOVEMENT_TYPE, "bmv", MOVEMENT_WORD, "move_speed"),
    STAT(MOVE_SPEED, "sms", SPEED_WORD, "move_speed"),
    STAT(CHARGE_MOVE_SPEED, "scs", NUMBER, "move_speed"),
    STAT(WEIGHT, "swt", NUMBER, "health"),
    STAT(SIZE, "ssz", NUMBER, "health"),
    STAT(ACTOR_SIZE, "asz", NUMBER, "health"),
    STAT(DEPLOY_TIME, "sdt", SECONDS, "deploy_time"),
    STAT(CUSTOM_TIME, "sct", SECONDS, "deploy_time"),
    STAT(LIFE_TIME, "slt", SECONDS, "life_time"),
    STAT(REMOVE_TIME, "srt", SECONDS, "deploy_time"),
    STAT(HEALTH, "hhp", NUMBER, "health"),
    STAT(SHIELD, "hsh", NUMBER, "shield"),
    STAT(HIT_SPEED, "hhs", SECONDS, "hit_speed"),
    STAT(SIGHT, "hsi", NUMBER, "attack_range"),
    STAT(ATTACK_RANGE, "hrn", RANGE_OR_MELEE, "attack_range"),
    STAT(SPLASH_DIAMETER, "hsd", RADIUS, "splash_diameter"),
    STAT(PROJECTILE_SPEED, "hps", NUMBER, "target_type"),
    STAT(DAMAGE, "dbd", DAMAGE_RANGE, "damage"),
    STAT(MAX_DAMAGE, "dmd", DAMAGE_RANGE, "damage"),
    STAT(TOWER_DAMAGE, "dct", DAMAGE_RANGE, "tower_damage"),
    STAT(CHARGE_DAMAGE, "dcd", DAMAGE_RANGE, "charge_damage"),
    STAT(DEATH_DAMAGE, "ddd", DAMAGE_RANGE, "death_damage"),
    STAT(SPAWN_DAMAGE, "dsd", DAMAGE_RANGE, "spawn_damage"),
    STAT(DEATH_DAMAGE_DIAMETER, "ddi", RADIUS, "death_damage_radius"),
    STAT(SPAWN_DAMAGE_DIAMETER, "dsi", RADIUS, "spawn_damage_radius"),
    STAT(SPAWN_ID, "wpn", UNIT_LIST, "spawn_count"),
    STAT(SPAWN_COUNT, "wpc", UNIT_COUNT, "spawn_count"),
    STAT(SPAWN_FREQUENCY, "wsf", SECONDS, "spawn_frequency"),
    STAT(SPAWN_LEVEL, "wlo", UNIT_LEVEL, "spawn_count"),
    STAT(DEATH_SPAWN_COUNT, "vpc", UNIT_COUNT, "spawn_count"),
    STAT(DEATH_SPAWN_ID, "vpn", UNIT_LIST, "spawn_count"),
    STAT(DEATH_SPAWN_LEVEL, "vlo", UNIT_LEVEL, "spawn_count"),
    STAT(SPAWN_SPAWN_COUNT, "upc", UNIT_COUNT, "spawn_count"),
    STAT(SPAWN_SPAWN_COUNT, "upn", UNIT_COUNT, "spawn_count"), // the same as "upc", though it is the key of the ids
    STAT(SPAWN_SPAWN_LEVEL, "ulo", UNIT_LEVEL, "spawn_count"),
    STAT(LEVEL_COMMON, "lcm", NUMBER, "level_common"),
    STAT(LEVEL_RARE, "lrr", NUMBER, "level_rare"),
    STAT(LEVEL_EPIC, "lep", NUMBER, "level_epic"),
    STAT(LEVEL_LEGENDARY, "lle", NUMBER, "level_legendary"),
    STAT(BOOST_DURATION, "zbo", SECONDS, "boost"),
    STAT(FREEZE_DURATION, "zfd", SECONDS, "freeze_duration"),
    STAT(KNOCKBACK_FORCE, "zkf", NUMBER, "stun"),
    STAT(KNOCKBACK_DECAY, "zkd", NUMBER, "stun"),
    STAT(STUN_DURATION, "zsd", SECONDS, "stun"),
    STAT(SLOW_DURATION, "zsl", SECONDS, "slow"),
    STAT(DEATH_FREEZE_DURATION, "xfd", SECONDS, "freeze_duration"),
    STAT(DEATH_KNOCKBACK_FORCE, "xkf", NUMBER, "stun"),
    STAT(DEATH_KNOCKBACK_DECAY, "xkd", NUMBER, "stun"),
    STAT(DEATH_STUN_DURATION, "xsd", SECONDS, "stun"),
    STAT(DEATH_SLOW_DURATION, "xsl", SECONDS, "slow"),
    STAT(SPAWN_FREEZE_DURATION, "yfd", SECONDS, "freeze_duration"),
    STAT(SPAWN_KNOCKBACK_FORCE, "ykf", NUMBER, "stun"),
    STAT(SPAWN_KNOCKBACK_DECAY, "ykd", NUMBER, "stun"),
    STAT(SPAWN_STUN_DURATION, "ysd", SECONDS, "stun"),
    STAT(SPAWN_SLOW_DURATION, "ysl", SECONDS, "slow"),
    STAT(TRANSFORM_ID, "tpn", NUMBER, "transform"),
    STAT(TRANSFORM_LEVEL, "tlo", UNIT_LEVEL, "transform"),
    STAT(TRANSFORM_DURATION, "tdu", SECONDS, "transform"),
    STAT(IMMUNE_DURATION, "zim", SECONDS, "immune_duration"),
    STAT(SPAWN_IMMUNE_DURATION, "yim", SECONDS, "immune_duration"),
    STAT(DEATH_IMMUNE_DURATION, "xim", SECONDS, "immune_duration"),
    STAT(CHARGE_TOWER_DAMAGE, "dcc", NUMBER, "tower_damage"),
    STAT(SHIELD_RECHARGE_TIME, "ssr", SECONDS, "shield"),
    STAT(TRANSFORM_DIAMETER, "tdi", RADIUS, "transform_radius"),
    STAT(SUMMON_COUNT, "sumct", NUMBER, "spawn_count"),
    STAT(SUMMON_LEVEL_OFFSET, "sumlv", NUMBER, "spawn_count"),
    STAT(DAMAGE_PER_SECOND, "dps", NUMBER, "damage_per_second"),
    STAT(SPAWN_TURRET_DAMAGE, "ytd", NUMBER, "tower_damage"),
    STAT(DEATH_TURRET_DAMAGE, "xtd", NUMBER, "tower_damage"),
    STAT(PASSIVE_DAMAGE, "passdmg", NUMBER, "damage_per_second"),
    STAT(PASSIVE_DAMAGE_DIAMETER, "passdia", NUMBER, "splash_diameter"),
    STAT(PASSIVE_DAMAGE_TARGET_TYPE, "passtarg", NUMBER, "health"),
    STAT(MOVEMENT_DELAY, "", NUMBER, "move_speed"),
    STAT(GRID_SPEED, "", NUMBER, "move_speed"),
    STAT(HIT_SPEED_START, "", NUMBER, "hit_speed"),
    STAT(HIT_SPEED_END, "", NUMBER, "hit_speed"),
    STAT(SPAWN_LAYOUT, "", NUMBER, "spawn_count"),
    STAT(DEATH_SPAWN_LAYOUT, "", NUMBER, "spawn_count"),
    STAT(SPAWN_SPAWN_ID, "", UNIT_LIST, "spawn_count"),
    STAT(SPAWN_SPAWN_LAYOUT, "", NUMBER, "spawn_count"),
    STAT(PROJECTILE_DISTANCE, "", NUMBER, "target_type"),
    STAT(SPAWN_BOOST_DURATION, "", NUMBER, "boost"),
    STAT(DEATH_BOOST_DURATION, "", NUMBER, "boost"),
    STAT(AREA_DAMAGE, "", DAMAGE_RANGE, "area_damage"),
    STAT(DRAIN, "", NUMBER, "drain"),
};
#undef STAT

using NumbersByKey = std::map<std::string_view, int AgentData::*>;

template <class T> void AddIfNumber(NumbersByKey& numbers, std::string_view key, T AgentData::*member)
{
    if constexpr (std::is_same_v<T, int>)
        numbers.emplace(key, member);
}

NumbersByKey ListNumbers()
{
    NumbersByKey numbers;
#define FIELD(type, member, key, access) AddIfNumber(numbers, key, &AgentData::member);
#include "simulation/data/AgentData.def"
#undef FIELD
    return numbers;
}

} // namespace

std::span<const StatRow> Rows()
{
    return ROWS;
}

const StatRow* Find(std::string_view key)
{
    return key.empty() ? nullptr : Json::FindRow(ROWS, key, &StatRow::key);
}

StatRow Of(StatTypes type)
{
    const StatRow* row = Json::FindRow(ROWS, type, &StatRow::type);
    return row ? *row : StatRow{type, "", "", StatFormat::NUMBER, "health"};
}

// Reads the member of AgentData that has the stat's key. GetAgentDataAttribute returns 0 for some stats (the units'
// programs rely on that), so it is only asked for stats that have no member, and for the level, whose member holds just
// an offset.
int ValueOf(StatTypes type, const AgentData& unit)
{
    static const NumbersByKey numbers = ListNumbers();
    const StatRow row = Of(type);
    if (const auto found = numbers.find(row.key); found != numbers.end() && row.format != StatFormat::UNIT_LEVEL)
        return unit.*found->second;
    return Tzor::Simulation::AgentUtility::GetAgentDataAttribute(type, unit);
}

} // namespace Krel::UI::StatTable
