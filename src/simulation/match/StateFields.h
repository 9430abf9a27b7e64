/*
 * Passes a match's state, record by record, to a visitor that alone decides whether a member is
 * hashed, written, read or compared. Control goes back and forth: List calls the visitor for each
 * member it names, the visitor may hand the value to Visit, and Visit picks the visitor's method
 * by the value's type, where a record leads to the next List. Members are passed as mutable
 * references, so the same Lists serve to read a state and to fill one. A member that no List names
 * goes unnoticed by visitors that rely on these Lists, and the order of the calls is the order in
 * which a visitor sees the values.
 */
#pragma once
// The members of a match's state, listed once for its digest, its JSON form and the reader of that form. A visitor is
// called with the name and the value of each member. Some members go to a method of the visitor instead:
// - Local takes members that don't decide the match;
// - Place takes an agent's index in Agents;
// - Cards takes the cards of a deck, which never change.
// For the content of a value, the visitor calls Visit, which passes the value to the visitor's method for its kind.

#include "simulation/match/MatchState.h"

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

namespace Tzor::Simulation {

// A holder has one value or none. Of the shared pointers, only those to const match, so a
// shared_ptr to a mutable object would reach Record instead.
template <class T> constexpr bool isHolder = false;
template <class T> constexpr bool isHolder<std::optional<T>> = true;
template <class T> constexpr bool isHolder<std::shared_ptr<const T>> = true;
template <class T> constexpr bool isList = false;
template <class T> constexpr bool isList<std::vector<T>> = true;
template <class T, size_t N> constexpr bool isList<std::array<T, N>> = true;
// AgentIndexList is a type of its own here, so it has to be named to count as a list. A full
// specialisation is no longer a template, hence the `inline` for a header that several sources
// include.
template <> inline constexpr bool isList<AgentIndexList> = true;

// T is deduced from the argument, so a const value would make T const, and the comparisons with
// exact types and the specialisations above would no longer match. A const std::string, for
// example, would end in Record. Pass mutable values, as the Lists do.
template <class V, class T> auto Visit(V& v, T& value)
{
    // The order goes from special to general: AgentDataPtr is tested before isHolder, so that
    // Stats gets it even if it is a shared_ptr to const. An enum isn't arithmetic and would reach
    // Record. Only the chosen branch is compiled for a T, so a visitor needs just the methods for
    // the kinds it meets, and their return types may differ.
    if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string>)
        return v.Plain(value);
    else if constexpr (std::is_same_v<T, IntVector2>)
        return v.Point(value);
    else if constexpr (std::is_same_v<T, AgentDataPtr>)
        return v.Stats(value);
    else if constexpr (isHolder<T>)
        return v.Holder(value);
    else if constexpr (isList<T>)
        return v.Elements(value);
    else
        return v.Record(value); // a record, for which there is a List below
}

// Both members count: two generators with the same values but another position are different
// states.
template <class V> void List(V& v, SeededRandom& random)
{
    v("values", random.values);
    v("position", random.position);
}

template <class V> void List(V& v, AICardLoadout& loadout)
{
    // Cards gets the whole loadout and no name, so the visitor itself picks what it needs. It is
    // called before the members below, so a visitor can have the cards ready when it comes to the
    // deck and the tray.
    v.Cards(loadout);
    v("Deck", loadout.deck);
    v("Tray", loadout.tray);
    v("NextCard", loadout.nextCard);
    v.Local("SpecialCard", loadout.specialCard);
}

template <class V> void List(V& v, AIBotBehaviourData& bot)
{
    v("Id", bot.id);
    v("ActionFrequency", bot.actionFrequency);
    v("InitialCardWait", bot.initialCardWait);
}

// Everything the bot keeps between its decisions goes through v(), so two runs whose bots differ
// only in a rating or a wait already count as different.
template <class V> void List(V& v, AIBot::BotStateInfo& info)
{
    v("BotState", info.botState);
    v("LeftOffensiveRating", info.leftOffensiveRating);
    v("RightOffensiveRating", info.rightOffensiveRating);
    v("LeftDefensiveRating", info.leftDefensiveRating);
    v("RightDefensiveRating", info.rightDefensiveRating);
    v("ImminentThreat", info.imminentThreat);
    v("ZoneMinY", info.zoneMinY);
    v("ZoneMaxY", info.zoneMaxY);
    v("FriendlyUnits", info.friendlyUnits);
    v("EnemyUnits", info.enemyUnits);
    v("FriendlyBuildings", info.friendlyBuildings);
    v("EnemyBuildings", info.enemyBuildings);
    v("OpponentCardsPlayed", info.opponentCardsPlayed);
    v("TicksSinceLastAction", info.ticksSinceLastAction);
    v("NextCardTickWait", info.nextCardTickWait);
    v("SpecialAvailable", info.specialAvailable);
    v("CardToPlayIndex", info.cardToPlayIndex);
}

template <class V> void List(V& v, AIBot& bot)
{
    v("Slot", bot.slot);
    v("BotData", bot.botData);
    v("CurrentBotInfo", bot.currentBotInfo);
}

template <class V> void List(V& v, AISystemPlayer& player)
{
    v("slot", player.slot);
    v("objective", player.objective);
    v("score", player.score);
    v("useCount", player.useCount);
    v("cooldown", player.cooldown);
    v("specialCooldown", player.specialCooldown);
    v("specialCooldownFrames", player.specialCooldownFrames);
    v.Local("spentEnergy", player.spentEnergy);
    v("energy", player.energy);
    v("bot", player.bot);
    // The bot has to be visited before this test. A visitor that fills the state sets player.bot
    // in the call above, and the test then reads the new value; in the other order, the hand would
    // be treated by what the player was before. Both branches use the same name, so the hand has
    // one place in the document whoever plays.
    if (player.bot)
        v("cardLoadout", player.cardLoadout);
    else
        v.Local("cardLoadout", player.cardLoadout); // a human's hand is changed from outside, so it isn't compared
}

template <class V> void List(V& v, AISystemState& state)
{
    v("ManaGenerationInterval", state.manaGenerationInterval);
    v("RegularTimerResult", state.regularTimerResult);
    v("OvertimeResult", state.overtimeResult);
    v("MatchEndedTick", state.matchEndedTick);
    v("MatchEndedResult", state.matchEndedResult);
    // If one of these five Local members went through v(), it would enter the digest, which has to
    // be the same for both players.
    v.Local("ShortMana", state.shortMana);
    v.Local("ExecuteUseCardCommands", state.executeUseCardCommands);
    v.Local("RestoreSimTicks", state.restoreSimTicks);
    v.Local("LateUseCardCommandIds", state.lateUseCardCommandIds);
    v.Local("MissedUseCardCommandIds", state.missedUseCardCommandIds);
    v("players", state.players);
}

template <class V> void List(V& v, AIRegisters& unit)
{
    v("AgentID", unit.agentID);
    v("Data", unit.data);
// Each entry of the .def file becomes one call: an entry with the member `speed` and the Name
// `Speed` would give v("Speed", unit.speed). A register added there is thus visited here without a
// change to this List. The kind, the initial value and `copies` are ignored here. The #undef frees
// the name for the next use of the .def file.
#define REGISTER(kind, member, Name, initial, copies) v(#Name, unit.member);
#include "simulation/agents/AIRegisters.def"
#undef REGISTER
    v("OriginalRegisters", unit.originalRegisters);
}

// The agent's id isn't among these members; it is the AgentID inside the nested Registers.
template <class V> void List(V& v, AIAgent& agent)
{
    v("UseCardID", agent.useCardID);
    v("HordeIndex", agent.hordeIndex);
    v("DelayCounter", agent.delayCounter);
    v("ActDelay", agent.actDelay);
    v("Waiting", agent.waiting);
    v("Registers", agent.registers);
}

template <class V> void List(V& v, AIConfig_Damage& config)
{
    v("Damage", config.damage);
    v("TowerDamage", config.towerDamage);
    v("SizeDiameter", config.sizeDiameter);
    v("SplashX", config.splashX);
    v("SplashY", config.splashY);
    v("FreezeDuration", config.freezeDuration);
    v("StunDuration", config.stunDuration);
    v("SlowDuration", config.slowDuration);
    v("BoostDuration", config.boostDuration);
    v("ImmuneDuration", config.immuneDuration);
    v("StoneDuration", config.stoneDuration);
    v("TailwindDuration", config.tailwindDuration);
    v("WebDuration", config.webDuration);
    v("DeathDamage", config.deathDamage);
}

template <class V> void List(V& v, AIConfig_Knockback& config)
{
    v("Team", config.team);
    v("Decay", config.decay);
    v("Force", config.force);
    v("PosX", config.posX);
    v("PosY", config.posY);
    v("DistanceYOnly", config.distanceYOnly);
    v("Diagonal", config.diagonal);
}

template <class V> void List(V& v, AIConfig_Transform& config)
{
    v("TransformRegisters", config.transformRegisters);
    v("Data", config.data);
    v("Duration", config.duration);
}

template <class V> void List(V& v, AIConfig_Agent& config)
{
    v("HealthPercent", config.healthPercent);
}

template <class V> void List(V& v, AIConfig_Spawn& config)
{
    // An index in Agents needn't equal the agent's number in the document, so it can't go through
    // v() as a plain integer. The agent at index 5, if it comes third in the register, has the
    // number 2 in the document. Place lets the visitor translate between the two.
    v.Place("Parent", config.parent);
    v("AgentDatas", config.agentDatas);
    v("SpawnLayout", config.spawnLayout);
    v("SpawnInterval", config.spawnInterval);
    v("ActDelay", config.actDelay);
    v("DeployDelay", config.deployDelay);
    v("LinkAgents", config.linkAgents);
}

// ShowTimer goes through v() like the rest, so a difference in it counts as a difference in the
// match. Spawned is listed too, so a request that is partly carried out is told from a fresh one.
template <class V> void List(V& v, AgentSpawnRequest& request)
{
    v("Tick", request.tick);
    v("Slot", request.slot);
    v("AgentDatas", request.agentDatas);
    v("Origin", request.origin);
    v("Layouts", request.layouts);
    v("ShowTimer", request.showTimer);
    v("Spawned", request.spawned);
    v("SpawnInterval", request.spawnInterval);
    v("ActInterval", request.actInterval);
    v("DeployTime", request.deployTime);
    v("ActDelay", request.actDelay);
    v("LinkAgents", request.linkAgents);
    v("AgentConfig", request.agentConfig);
}

template <class V> void List(V& v, AIDamageOrder::AIRegConfig& agent)
{
    v("ID", agent.id);
    v("Slot", agent.slot);
    v("ProgramIndex", agent.programIndex);
    v("PosX", agent.posX);
    v("PosY", agent.posY);
    v("TargetFriendly", agent.targetFriendly);
    v("TargetType", agent.targetType);
    v("Data", agent.data);
    v("KnockbackConfig", agent.knockbackConfig);
}

template <class V> void List(V& v, AIDamageOrder& order)
{
    v("Number", order.number);
    // The target, the source and the secondary targets are given by id, not by index in Agents, so
    // they go through v() and need no translation by Place.
    v("TargetID", order.targetID);
    v("SourceID", order.sourceID);
    v("TargetCount", order.targetCount);
    v("Tick", order.tick);
    v("CreatedTick", order.createdTick);
    v("AttackSpeedTick", order.attackSpeedTick);
    v("ProjectileTick", order.projectileTick);
    v("DamageConfig", order.damageConfig);
    v("CanHitSelf", order.canHitSelf);
    v("TargetIsImmune", order.targetIsImmune);
    v("SecondaryTargetIDs", order.secondaryTargetIDs);
    v("OverrideDamage", order.overrideDamage);
    v("ProjectileDestinationX", order.projectileDestinationX);
    v("ProjectileDestinationY", order.projectileDestinationY);
    v("TransformConfig", order.transformConfig);
    v("SourceConfig", order.sourceConfig);
    v("TargetConfig", order.targetConfig);
    v("SpawnsAtImpact", order.spawnsAtImpact);
    v("IsBoosted", order.isBoosted);
    v("IsSlowed", order.isSlowed);
    v("ShowSplash", order.showSplash);
}

// All three agents are indices in Agents. A new member that holds such an index has to use Place
// as well, or it would point to another agent once the document has renumbered them.
template <class V> void List(V& v, CreateAgentAISystemCommand& command)
{
    v.Place("Agent", command.agent);
    v.Place("Parent", command.parent);
    v("ActionID", command.actionID);
    v.Place("FirstAgent", command.firstAgent);
    v("Deployed", command.deployed);
}

template <class V> void List(V& v, SpawnUnitsAISystemCommand& command)
{
    v("Config", command.config);
    v("ActionID", command.actionID);
    v("AgentConfig", command.agentConfig);
}

// Agents, orders, towers and commands are missing here: StateDocument.cpp hands them to the visitors one by one.
template <class V> void List(V& v, MatchState& state)
{
    // The names needn't match the members: "totalFixedUpdateCount" stands for totalTicks and
    // "state" for standing. Renaming a member in C++ therefore leaves the document as it is, while
    // changing the text in quotes changes its form.
    v("agentIndex", state.agentIndex);
    v("totalFixedUpdateCount", state.totalTicks);
    v("orderNumber", state.orderNumber);
    v.Local("manaChanged", state.manaChanged);
    v("isOverTime", state.isOverTime);
    v("matchOver", state.matchOver);
    v("state", state.standing);
    v("random", state.random);
    // The coordinates belong to state.world, but are named at the top level, without a "world"
    // around them.
    v("occupiedCoords", state.world.occupiedCoords);
    v("transforms", state.transforms);
    v.Local("agentNames", state.agentNames);
}

} // namespace Tzor::Simulation
