/*
 * Reads and changes a unit's stats by name, and raises them with its level. Text keys go through a
 * table built from AgentData.def, which holds a getter, the access and, for plain numbers, the
 * member to write. Growth formulas are split into entries, and each entry reads and writes its
 * stat through that same table, so the access rules hold for them too. StatTypes take another
 * path: a map of plain members first, then a switch for values that are calculated. The damage
 * curve has to be parsed before it can be looked up.
 */
#include "simulation/agents/AgentUtility.h"

#include "simulation/data/ParseNumber.h"
#include "simulation/data/SplitText.h"
#include "simulation/maths/AIMath.h"
#include "simulation/maths/Arithmetic.h"
#include "json/Find.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

namespace Tzor::Simulation::AgentUtility {

namespace {

// NONE hides an attribute as if its key didn't exist, READ lets it be read but not set, and WRITE
// allows both.
enum Access
{
    NONE,
    READ,
    WRITE
};

// These overloads let the table below treat members of different types alike: the compiler picks
// one by the member's type. Text has no number and gives 0, and a list gives its length.
int AsNumber(int value)
{
    return value;
}
int AsNumber(float value)
{
    return ToInteger(value);
}
int AsNumber(const std::string&)
{
    return 0;
}
template <class T> int AsNumber(const std::vector<T>& list)
{
    return static_cast<int>(list.size());
}

struct Attribute
{
    Access access;
    int (*get)(const AgentData& data);
    int AgentData::*number; // null unless the attribute is a plain number
};

// The branch that doesn't fit the type is discarded when compiling, so the same table line works
// for members that aren't int and gives them null.
template <class T> constexpr int AgentData::*NumberMember(T AgentData::*member)
{
    if constexpr (std::is_same_v<T, int>)
        return member;
    else
        return nullptr;
}

const Attribute* FindAttribute(std::string_view key)
{
    // Built once, at the first call, with one entry for each FIELD line of AgentData.def. The keys
    // are views, so their text must outlive the table. Changing a getter afterwards redirects
    // reading only; a write still goes to the entry's own member.
    static const std::unordered_map<std::string_view, Attribute> attributes = [] {
        std::unordered_map<std::string_view, Attribute> table{
#define FIELD(type, member, key, access)                                                                               \
    {key, {access, [](const AgentData& data) { return AsNumber(data.member); }, NumberMember(&AgentData::member)}},
#include "simulation/data/AgentData.def"
#undef FIELD
        };
        // stealthMoveSpeed reads as moveSpeed on purpose: all clients do it, and the game data is balanced for it.
        table["sss"].get = [](const AgentData& data) { return data.moveSpeed; };
        return table;
    }();
    const auto* found = Json::FindValue(attributes, key);
    return found && found->access != NONE ? found : nullptr;
}

// Levels may come from other players, and a huge one must not keep this device busy for long.
constexpr int MOST_LEVELS = 1000;

// With "mult" the growth compounds, since each level takes its percentage of the value reached so
// far: 1000 with 10 over 2 levels gives 1100, then 1210. Otherwise it is added each time, giving
// 1020. With 0 or fewer levels the value stays as it is.
int Grow(int value, int growth, int levels, bool multiply)
{
    for (int i = 0; i < std::min(levels, MOST_LEVELS); ++i)
        value += multiply ? AIMath::IntPercent(value, growth) : growth;
    return value;
}

// Applies one entry of a growth formula, such as "hhp:10:mult" or "dbd:40;44;49:list".
void GrowAttribute(std::string_view entry, int levels, int level, AgentData& data)
{
    const auto parts = SplitText(entry, ":");
    if (parts.size() < 3)
        return;
    const std::string_view key = parts[0], mode = parts[2];
    // A single number is tried first, so "list" matters only for text that isn't one. An unknown
    // key reads as 0 here and is then refused by the setter, so it does no harm to the other
    // stats.
    if (const auto growth = ParseNumber<int>(parts[1])) {
        AdjustAgentAttributeByID(key, Grow(GetAgentAttributeByID(key, data), *growth, levels, mode == "mult"), data);
    } else if (mode == "list" && !parts[1].empty()) {
        const auto list = SplitText(parts[1], ";");
        // A list is picked by the level to be reached, not by the number of levels gained. With
        // "40;44;49", level 2 gives 44, while level 5 takes the last value, 49, and level 0 the
        // first, 40.
        const int place = std::clamp(level, 1, static_cast<int>(list.size())) - 1;
        AdjustAgentAttributeByID(key, ParseNumber<int>(list[place]).value_or(0), data);
    }
}

void Grow(AgentData& data, int levels, int level)
{
    // The entries are views into this copy, which stays unchanged while they alter the data. They
    // apply from left to right, so a later entry for the same key builds on the earlier result.
    const std::string formula = data.growthFormula;
    for (std::string_view entry : SplitText(formula, ","))
        GrowAttribute(entry, levels, level, data);
}

// The stat behind a StatTypes; null if it isn't a plain member.
int AgentData::*StatMember(StatTypes type)
{
    using enum StatTypes;
    static const std::unordered_map<StatTypes, int AgentData::*> members{
        {HEALTH, &AgentData::health},
        {SHIELD, &AgentData::shield},
        {DAMAGE, &AgentData::damage},
        {TARGET_TYPE, &AgentData::targetType},
        {MOVEMENT_TYPE, &AgentData::moveType},
        {SIZE, &AgentData::size},
        {SIGHT, &AgentData::sight},
        {SPLASH_DIAMETER, &AgentData::splashDiameter},
        {DEPLOY_TIME, &AgentData::deployTime},
        {SPAWN_TIME, &AgentData::spawnTime},
        {REMOVE_TIME, &AgentData::removeTime},
        {CUSTOM_TIME, &AgentData::customTime},
        {DRAIN, &AgentData::drain},
        {MOVE_DAMAGE, &AgentData::moveDamage},
        {PREFAB_CONFIG, &AgentData::prefabConfig},
        {PROJECTILE_SPEED, &AgentData::projectileSpeed},
        {PROJECTILE_DISTANCE, &AgentData::projectileSpeed},
        {TOWER_DAMAGE, &AgentData::crownTowerDamage},
        {CHARGE_DAMAGE, &AgentData::chargeDamage},
        {CHARGE_TOWER_DAMAGE, &AgentData::chargeCrownTowerDamage},
        {MOVE_SPEED, &AgentData::moveSpeed},
        {HIT_SPEED, &AgentData::hitSpeed},
        {ATTACK_RANGE, &AgentData::range},
        {LIFE_TIME, &AgentData::lifetime},
        {DEATH_DAMAGE, &AgentData::deathDamage},
        {SPAWN_DAMAGE, &AgentData::spawnDamage},
        {DEATH_TURRET_DAMAGE, &AgentData::deathTurretDamage},
        {SPAWN_TURRET_DAMAGE, &AgentData::spawnTurretDamage},
        {DEATH_DAMAGE_DIAMETER, &AgentData::deathDamageDiameter},
        {SPAWN_DAMAGE_DIAMETER, &AgentData::spawnDamageDiameter},
        {SPAWN_FREQUENCY, &AgentData::spawnFrequency},
        {LEVEL_COMMON, &AgentData::levelCommon},
        {LEVEL_RARE, &AgentData::levelRare},
        {LEVEL_EPIC, &AgentData::levelEpic},
        {LEVEL_LEGENDARY, &AgentData::levelLegendary},
        {BOOST_DURATION, &AgentData::boostDuration},
        {FREEZE_DURATION, &AgentData::freezeDuration},
        {SLOW_DURATION, &AgentData::slowDuration},
        {STUN_DURATION, &AgentData::stunDuration},
        {IMMUNE_DURATION, &AgentData::immuneDuration},
        {SPAWN_FREEZE_DURATION, &AgentData::freezeDurationOnSpawn},
        {SPAWN_STUN_DURATION, &AgentData::stunDurationOnSpawn},
        {SPAWN_SLOW_DURATION, &AgentData::slowDurationOnSpawn},
        {SPAWN_BOOST_DURATION, &AgentData::boostDurationOnSpawn},
        {SPAWN_IMMUNE_DURATION, &AgentData::immuneDurationOnSpawn},
        {DEATH_FREEZE_DURATION, &AgentData::freezeDurationOnDeath},
        {DEATH_STUN_DURATION, &AgentData::stunDurationOnDeath},
        {DEATH_SLOW_DURATION, &AgentData::slowDurationOnDeath},
        {DEATH_BOOST_DURATION, &AgentData::boostDurationOnDeath},
        {DEATH_IMMUNE_DURATION, &AgentData::immuneDurationOnDeath},
        {KNOCKBACK_FORCE, &AgentData::knockbackForce},
        {KNOCKBACK_DECAY, &AgentData::knockbackDecay},
        {SPAWN_KNOCKBACK_FORCE, &AgentData::spawnKnockbackForce},
        {SPAWN_KNOCKBACK_DECAY, &AgentData::spawnKnockbackDecay},
        {DEATH_KNOCKBACK_FORCE, &AgentData::deathKnockbackForce},
        {DEATH_KNOCKBACK_DECAY, &AgentData::deathKnockbackDecay},
        {TRANSFORM_DURATION, &AgentData::transformationDuration},
        {TRANSFORM_DIAMETER, &AgentData::transformationDiameter},
        {SPECIAL_BEHAVIOR_SPAWN, &AgentData::specialBehaviorSpawn},
        {SPECIAL_BEHAVIOR_ACT, &AgentData::specialBehaviorAct},
        {SPECIAL_BEHAVIOR_DEATH, &AgentData::specialBehaviorDeath},
    };
    return Json::ValueOr(members, type);
}

} // namespace

int GetAgentAttributeByID(std::string_view key, const AgentData& data)
{
    const Attribute* attribute = FindAttribute(key);
    return attribute ? attribute->get(data) : 0;
}

int AdjustAgentAttributeByID(std::string_view key, int amount, AgentData& data)
{
    const Attribute* attribute = FindAttribute(key);
    if (!attribute || attribute->access != WRITE)
        return 0;
    // The member pointer isn't tested here, so WRITE may be given only to int members in
    // AgentData.def; for other types it is null.
    data.*attribute->number = amount;
    return amount;
}

void GetAgentDataForLevel(AgentData& data)
{
    // Expects the stats of level 1 and must run once for them, as a second call would grow them
    // again. A unit of level 1 gains 0 levels, but its list entries are still set to their first
    // value.
    Grow(data, data.level - 1, data.level);
}

void GetDeltaLevelAgentData(AgentData& data, int levels)
{
    // From level 3 with 2 more levels, numbers grow twice and lists use their value for level 5.
    Grow(data, levels, data.level + levels);
}

void ParseDamageCurve(AgentData& data)
{
    data.damageCurveValues.clear();
    for (const std::string& text : data.damageCurveString) {
        const auto parts = SplitText(text, ":");
        if (parts.size() < 2)
            continue;
        const int count = ParseNumber<int>(parts[0]).value_or(0);
        // A count that can't be read becomes 0 and so applies from the start, while a negative one
        // drops the entry.
        if (count >= 0)
            data.damageCurveValues.emplace_back(count, ParseNumber<int>(parts[1]).value_or(0));
    }
}

int GetDamageAtCurve(const AgentData& data, int count)
{
    int percentage = 100;
    // The last entry that fits wins, so the entries must be in rising order of count. With 2:150
    // and 5:200, a count of 1 gives 100, 3 gives 150 and 5 gives 200.
    for (const auto& [from, value] : data.damageCurveValues)
        if (from <= count)
            percentage = value;
    return percentage;
}

int GetAgentDataAttribute(StatTypes type, const AgentData& data)
{
    if (const auto member = StatMember(type))
        return data.*member;
    // One half is rounded up to whole ticks and the other down, so that an odd number of ticks
    // isn't lost: a hitSpeed of 99 is 3 ticks, which gives 66 for the start and 33 for the end.
    const double halfCycle = data.hitSpeed / 33.0 * 0.5; // in ticks
    switch (type) {
    case StatTypes::GRID_SPEED:
        return data.gridSpeed;
    case StatTypes::HIT_SPEED_START:
        return ToInteger(std::ceil(halfCycle)) * 33;
    case StatTypes::HIT_SPEED_END:
        return ToInteger(std::floor(halfCycle)) * 33;
    case StatTypes::DAMAGE_PER_SECOND:
        // Multiplied before dividing to keep precision: 150 damage every 1500 gives 100. A unit
        // without a hitSpeed gives 0 instead of a division by zero.
        return data.hitSpeed > 0 ? Divide(data.damage * 1000, data.hitSpeed) : 0;
    case StatTypes::SPAWN_LEVEL:
        return data.level + data.spawnLevelOffset;
    case StatTypes::DEATH_SPAWN_LEVEL:
        return data.level + data.spawnOnDeathLevelOffset;
    case StatTypes::SPAWN_SPAWN_LEVEL:
        return data.level + data.spawnOnSpawnLevelOffset;
    case StatTypes::TRANSFORM_LEVEL:
        return data.level + data.transformationLevelOffset;
    case StatTypes::ACTOR_SIZE:
        return ToInteger(data.actorSize);
    default:
        return 0;
    }
}

std::vector<std::string> GetAgentDataAttributeStringList(StatTypes type, const AgentData& data)
{
    switch (type) {
    case StatTypes::SPAWN_ID:
        return data.spawnUnitID;
    case StatTypes::DEATH_SPAWN_ID:
        return data.spawnOnDeathUnitID;
    case StatTypes::SPAWN_SPAWN_ID:
        return data.spawnOnSpawnUnitID;
    case StatTypes::TRANSFORM_ID:
        return data.transformationIDs;
    default:
        return {};
    }
}

std::vector<int> GetAgentDataAttributeIntList(StatTypes type, const AgentData& data)
{
    // Repeats the one calculated level for each unit ID, so that the list lines up with the IDs:
    // level 5 with an offset of -1 and two IDs gives 4 and 4.
    const auto levels = [&](const std::vector<std::string>& units) {
        return std::vector<int>(units.size(), GetAgentDataAttribute(type, data));
    };
    switch (type) {
    case StatTypes::SPAWN_COUNT:
        return data.spawnCount;
    case StatTypes::DEATH_SPAWN_COUNT:
        return data.spawnOnDeathCount;
    case StatTypes::SPAWN_SPAWN_COUNT:
        return data.spawnOnSpawnCount;
    case StatTypes::SPAWN_LEVEL:
        return levels(data.spawnUnitID);
    case StatTypes::DEATH_SPAWN_LEVEL:
        return levels(data.spawnOnDeathUnitID);
    case StatTypes::SPAWN_SPAWN_LEVEL:
        return levels(data.spawnOnSpawnUnitID);
    default:
        return {};
    }
}

} // namespace Tzor::Simulation::AgentUtility
