/*
 * Turns an agent's stats into the parameters of its hits, pushes, spawns and transformations. The
 * program state decides which stats count, since a unit has separate values for appearing,
 * attacking and dying; tables of member pointers let one piece of code copy either set. The stats
 * are shared between agents and are only read here, while everything that varies comes from the
 * agent's registers. Most configs are filled in one go, but a transformation config is a queue
 * that repeated calls work off.
 */
#include "simulation/data/AIConfig.h"

#include "simulation/agents/AIAgent.h"
#include "simulation/agents/AgentUtility.h"
#include "simulation/agents/StatusEffects.h"
#include "simulation/match/AICardLoadout.h"
#include "simulation/match/AIWorld.h"
#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"

namespace Tzor::Simulation {

namespace {

constexpr int DEFAULT_KNOCKBACK_DECAY = 10; // percent per tick
constexpr int PERCENT_OF_DECAY_UNIT = 10;   // game data has the decay in tenths of a percent

// A value of the hit that a unit deals when it appears or dies, and the unit's stats that give the value in each case.
struct StateValue
{
    int AIConfig_Damage::*value;
    int AgentData::*onSpawn;
    int AgentData::*onDeath;
};

constexpr StateValue STATE_VALUES[] = {
    {&AIConfig_Damage::damage, &AgentData::spawnDamage, &AgentData::deathDamage},
    {&AIConfig_Damage::towerDamage, &AgentData::spawnTurretDamage, &AgentData::deathTurretDamage},
    {&AIConfig_Damage::sizeDiameter, &AgentData::spawnDamageDiameter, &AgentData::deathDamageDiameter},
};

// Fills the hit of a unit that appears or dies. The fallback for towers needs the damage from the
// table, so the copying comes first.
void TakeStateDamage(AIConfig_Damage& config, const AgentData& data, bool dies, bool splashes)
{
    for (const auto& [value, onSpawn, onDeath] : STATE_VALUES)
        config.*value = data.*(dies ? onDeath : onSpawn);
    // A null member pointer marks an effect that has no stat for this case; its duration in the
    // hit then stays 0.
    for (const StatusEffect& effect : StatusEffects::All())
        if (const auto stat = dies ? effect.durations.onDeath : effect.durations.onSpawn)
            config.*effect.durations.ofHit = data.*stat;
    if (config.towerDamage < 1)
        config.towerDamage = config.damage;
    if (!splashes)
        config.sizeDiameter = 0;
    config.deathDamage = dies;
}

// Fills the hit of an ordinary attack. The base damage is chosen first, then the tower damage, and
// the damage curve scales both at the end.
void TakeAttackDamage(AIConfig_Damage& config, const AIRegisters& source, bool splashes)
{
    const AgentData& data = *source.data;
    config.sizeDiameter = splashes ? data.splashDiameter : 0;
    // An effect joins the hit only from a certain combo on: if it needs 3, hits at combo 0 to 2
    // leave its duration at 0.
    for (const StatusEffect& effect : StatusEffects::All())
        if (effect.durations.onAttack && source.combo >= effect.ComboNeeded(data))
            config.*effect.durations.ofHit = data.*effect.durations.onAttack;

    config.damage = data.damage;
    // Stealth takes precedence over a charge. Towers then take the unit's plain damage, not the
    // stealth damage, and crownTowerDamage isn't consulted.
    if (source.stealth > 0) {
        config.towerDamage = data.damage;
        config.damage = data.stealthDamage;
    } else if (source.charge > 0) {
        // Without charge damage of its own, a charging unit deals its plain damage.
        if (data.chargeDamage > 0)
            config.damage = data.chargeDamage;
        config.towerDamage = std::max(data.chargeCrownTowerDamage, 0);
    } else {
        config.towerDamage = std::max(data.crownTowerDamage, 0);
    }
    // Zero means that towers have no value of their own. With damage 100, chargeDamage 250 and
    // chargeCrownTowerDamage 0, a charge deals 250 to towers too, because the damage has already
    // been replaced here.
    if (config.towerDamage == 0)
        config.towerDamage = config.damage;

    // The curve comes after the fallback so that a tower value taken from the damage is scaled
    // once, like the damage itself: 100 at 150 percent gives 150 for both. With a curve, negative
    // values count as 0; without one, they pass unchanged.
    if (!data.damageCurveString.empty()) {
        const int percentage = AgentUtility::GetDamageAtCurve(data, source.combo);
        config.damage = AIMath::IntPercent(std::max(config.damage, 0), percentage);
        config.towerDamage = AIMath::IntPercent(std::max(config.towerDamage, 0), percentage);
    }
}

// One of the lists of units that an agent spawns.
struct SpawnSet
{
    std::vector<std::string> AgentData::*units;
    std::string AgentData::*layout;
    std::vector<int> AgentData::*counts;
    int AgentData::*levelOffset;
    int AgentData::*actDelay;
    int AgentData::*deployDelay;
};

// Deploying and spawning share a list, and every state without a list of its own uses the acting
// one. The sets are static, so the returned reference stays valid.
const SpawnSet& SpawnSetOf(int state)
{
    static constexpr SpawnSet ON_SPAWN = {&AgentData::spawnOnSpawnUnitID,   &AgentData::spawnOnSpawnLayout,
                                          &AgentData::spawnOnSpawnCount,    &AgentData::spawnOnSpawnLevelOffset,
                                          &AgentData::spawnOnSpawnActDelay, &AgentData::spawnOnSpawnDeployDelay};
    static constexpr SpawnSet ON_DEATH = {&AgentData::spawnOnDeathUnitID,   &AgentData::spawnOnDeathLayout,
                                          &AgentData::spawnOnDeathCount,    &AgentData::spawnOnDeathLevelOffset,
                                          &AgentData::spawnOnDeathActDelay, &AgentData::spawnOnDeathDeployDelay};
    static constexpr SpawnSet CUSTOM = {&AgentData::spawnCustomUnitID,   &AgentData::spawnCustomLayout,
                                        &AgentData::spawnCustomCount,    &AgentData::spawnCustomLevelOffset,
                                        &AgentData::spawnCustomActDelay, &AgentData::spawnCustomDeployDelay};
    static constexpr SpawnSet ACTING = {&AgentData::spawnUnitID,   &AgentData::spawnLayout,
                                        &AgentData::spawnCount,    &AgentData::spawnLevelOffset,
                                        &AgentData::spawnActDelay, &AgentData::spawnDeployDelay};
    switch (state) {
    case AIAgent::DEPLOY:
    case AIAgent::SPAWN:
        return ON_SPAWN;
    case AIAgent::DEATH:
        return ON_DEATH;
    case AIAgent::CUSTOM_STATE:
        return CUSTOM;
    default:
        return ACTING;
    }
}

// The unit's index in Agents; -1 for a unit that isn't in the register.
int PlaceOf(Match& match, const AIRegisters& unit)
{
    const AIAgent* agent = match.GetAgentFromID(unit.agentIndex);
    return agent ? agent->place : -1;
}

} // namespace

AIConfig_Damage::AIConfig_Damage(const Match& match, const AIRegisters& source, const AIRegisters& target, int state)
    : splashX(target.posX), splashY(target.posY)
{
    const AgentData& data = *source.data;
    // A schedule of 0 allows splash in every state, any other number only in the state with that
    // number.
    const bool splashes = data.splashSchedule == 0 || data.splashSchedule == state;
    if (state == AIAgent::DEATH || state == AIAgent::SPAWN)
        TakeStateDamage(*this, data, state == AIAgent::DEATH, splashes);
    else if (state == AIAgent::ACT)
        TakeAttackDamage(*this, source, splashes);
    // Must follow the steps above, which overwrite the damage. The tower damage is already settled
    // and gets no bonus: at a stoneBonus of 150, a hit of 100 and 100 becomes 150 and 100.
    if (target.stoneCount > 0)
        damage = AIMath::IntPercent(damage, match.stoneBonus);
}

std::optional<AIConfig_Knockback> AIConfig_Knockback::CreateConfig(const AIRegisters& registers)
{
    const AgentData& data = *registers.data;
    if (data.knockbackForce == 0 && data.spawnKnockbackForce == 0 && data.deathKnockbackForce == 0)
        return {};
    AIConfig_Knockback config;
    // Reports whether the state has a decay. The decay, not the force, decides if there is a push:
    // a force with decay 0 gives no config.
    const auto take = [&](int force, int decay) {
        config.force = force;
        config.decay = AIMath::IntPercent(decay, PERCENT_OF_DECAY_UNIT);
        return decay != 0;
    };
    // At most one of these states matches. In any other state nothing is taken, so the config is
    // still returned, with force 0.
    if ((registers.programIndex == AIAgent::DEATH && !take(data.deathKnockbackForce, data.deathKnockbackDecay)) ||
        (registers.programIndex == AIAgent::ACT && !take(data.knockbackForce, data.knockbackDecay)) ||
        (registers.programIndex == AIAgent::SPAWN && !take(data.spawnKnockbackForce, data.spawnKnockbackDecay)))
        return {};
    // Catches decays too small to survive the conversion to whole percent, and negative ones.
    if (config.decay < 1)
        config.decay = DEFAULT_KNOCKBACK_DECAY;

    const IntVector2 base = {AIWorld::SIM_HALF_WIDTH, AIWorld::SIM_KING_TOWER_POSITION_Y};
    // The push starts at the unit, or at its own side's king tower if spawnFromBase is 1. The base
    // is given for slot 0 and mirrored for the other side.
    const IntVector2 origin = data.spawnFromBase != 1 ? registers.GetPosition()
                              : registers.slot == 0   ? base
                                                      : Mirrored(base);
    config.posX = origin.x;
    config.posY = origin.y;
    config.team = registers.slot;
    config.distanceYOnly = data.distanceYOnly == 1;
    config.diagonal = data.diagonalKnockback == 1;
    return config;
}

AIConfig_Spawn::AIConfig_Spawn(Match& match, const AIRegisters& unit, int state, bool linkAgents)
    : parent(PlaceOf(match, unit)), spawnInterval(unit.data->spawnFrameOffset), linkAgents(linkAgents)
{
    const AgentData& data = *unit.data;
    const SpawnSet& set = SpawnSetOf(state);
    // An offset of -1 is a marker for level 1, not one level down: at level 7, an offset of 2
    // gives 9, but -1 gives 1.
    const int level = data.*set.levelOffset == -1 ? 1 : data.level + data.*set.levelOffset;
    spawnLayout = match.GetLayout(data.*set.layout, unit.posX, unit.posY, unit.slot);
    actDelay = data.*set.actDelay;
    deployDelay = AIMath::MilisecondsToTicks(data.*set.deployDelay);
    // Units that can't be made shorten this list but not the layout, so the two may differ in
    // length.
    agentDatas =
        match.Cache().CreateMultiplesOfAgents(match.GameData(), data.cardID, level, data.*set.units, data.*set.counts);
}

// The level is used as given, for all of the card's units. Interval and delays keep their default
// of 0.
AIConfig_Spawn::AIConfig_Spawn(Match& match, const AIRegisters& unit, int level, const AICardData& card)
    : parent(PlaceOf(match, unit)), spawnLayout(match.GetLayout(card.model->layout, unit.posX, unit.posY, unit.slot))
{
    agentDatas = match.Cache().CreateMultiplesOfAgents(match.GameData(), card.model->id, level, card.model->unit,
                                                       card.model->summonCount);
}

bool AIConfig_Transform::RunAndValidate(Match& match)
{
    if (transformRegisters.empty())
        return true;
    const int agentIndex = transformRegisters[0];
    // Removed before the lookup, so an agent that has left the match uses up its turn instead of
    // blocking the queue.
    transformRegisters.Remove(agentIndex);
    AIRegisters* unit = match.GetAgentRegFromID(agentIndex);
    if (unit && data)
        unit->ApplyTransformation(match, data, duration);
    // False even after the last agent: with three agents, the fourth call is the first to return
    // true.
    return false;
}

} // namespace Tzor::Simulation
