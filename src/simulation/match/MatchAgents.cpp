// The agents of a match, and the damage orders between them.

#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"

#include <fmt/format.h>

#include <algorithm>
#include <cassert>

namespace Tzor::Simulation {

namespace {

using GameplayCommon::MovementTypes;

// The view borrows from the shared string, so it holds only while something still owns that
// string. A null pointer reads as empty text.
std::string_view TextOf(const SharedText& text)
{
    return text ? std::string_view(*text) : std::string_view();
}

} // namespace

std::string_view Match::GetAgentName(int agentIndex) const
{
    // Agent indices start at 1, so 0 and negative numbers can stand for "no agent" and give an
    // empty name.
    const bool known = agentIndex > 0 && agentIndex < static_cast<int>(state.agentNames.size());
    return known ? TextOf(state.agentNames[agentIndex]) : std::string_view();
}

AIRegisters* Match::GetKingTower(int slot)
{
    // A king tower that has left the register no longer counts, although its place stays in the
    // list. The caller then gets null.
    for (int place : state.towers[slot])
        if (AIAgent& tower = state.agents.At(place);
            tower.registered && tower.registers.objective == KING_TOWER_OBJECTIVE)
            return &tower.registers;
    return nullptr;
}

void Match::RegisterTowerAgents(std::span<const int> places)
{
    // The order of the places matters: Score activates a special ability at the first tower of a
    // side.
    for (int place : places)
        state.towers[state.agents.At(place).registers.slot].push_back(place);
}

void Match::RegisterAgent(AIAgent& agent, const CreateAgentAISystemCommand& command)
{
    // The counter only grows, so an index names one agent for the whole match. Places in the
    // register are something else, and commands use those.
    const int index = state.agentIndex++;
    AIRegisters& unit = agent.registers;
    assert(unit.data && (unit.slot == 0 || unit.slot == 1));
    const std::string_view action = TextOf(command.actionID);
    unit.agentID = std::make_shared<const std::string>(action.empty() ? fmt::format("{}_{}", index, index)
                                                                      : fmt::format("{}_{}", index, action));
    // The names are addressed by index, so the list must reach up to this one. Entry 0 stays null,
    // which TextOf reads as empty.
    if (index >= static_cast<int>(state.agentNames.size()))
        state.agentNames.resize(index + 1);
    state.agentNames[index] = unit.agentID;
    state.agents.Register(agent, index);
    if (unit.data->GetMoveType() == MovementTypes::BUILDING)
        state.world.AddBuildingToOccupied(AIWorld::GridToSnap(unit.GetPosition()));

    // The command names the parent by place, but the links on both sides hold agent indices.
    if (command.parent >= 0) {
        AIRegisters& parent = state.agents.At(command.parent).registers;
        unit.linkedParentAgentID = parent.agentIndex;
        parent.linkedAgentIDs.Add(index);
    }
    // The unit before this one in the horde has the next lower number: unit 2 looks for unit 1 of
    // the same card and side. The search doesn't stop at a hit, so with several matches the last
    // in register order is kept.
    if (unit.data->scanPreviousHordeAgentAttack == 1)
        for (const AIAgent& other : state.agents)
            if (other.registers.slot == unit.slot && other.hordeIndex == agent.hordeIndex - 1 &&
                TextOf(other.useCardID) == TextOf(agent.useCardID))
                unit.previousHordeAgentID = other.registers.agentIndex;
}

// Lists this tick's agents. A destroyed agent leaves the register now, but is in this tick's list for the last time.
void Match::AIAgentSnapshot()
{
    agentBuffer.clear();
    for (AIAgent& agent : state.agents)
        agentBuffer.push_back(&agent);
    const auto byIndex = [](const AIAgent* a, const AIAgent* b) {
        return a->registers.agentIndex < b->registers.agentIndex;
    };
    // Goes through the buffer, not the register, since agents are taken out of the register along
    // the way.
    for (AIAgent* agent : agentBuffer) {
        if (agent->registers.destroy && TotalTicks() < agent->registers.destroyTick + 5 * AIMath::TICKS_PER_SECOND)
            state.agents.Unregister(*agent);
        agent->registers.lastTick = TotalTicks();
    }
    // Whatever walks the buffer meets the agents by ascending index. The sort runs only if the
    // register's order differs from that.
    if (!std::ranges::is_sorted(agentBuffer, byIndex))
        std::ranges::sort(agentBuffer, byIndex);
}

// Frees agents that are out of the register, unless a queued command or a list of towers still names them.
void Match::ReleaseAgents()
{
    // A named place has to stay valid, because the command that names it looks the agent up by
    // that number when it runs. A tower in a list is held for the same reason.
    const auto isNamed = [&](int place) {
        for (const std::vector<int>& towers : state.towers)
            if (std::ranges::find(towers, place) != towers.end())
                return true;
        for (const PendingCommand& pending : state.commands) {
            if (const auto* create = std::get_if<CreateAgentAISystemCommand>(&pending.command))
                if (place == create->agent || place == create->parent || place == create->firstAgent)
                    return true;
            if (const auto* spawn = std::get_if<SpawnUnitsAISystemCommand>(&pending.command))
                if (place == spawn->config.parent)
                    return true;
        }
        return false;
    };
    const std::vector<int>& places = state.agents.Unregistered();
    // Goes backwards, so that the positions still to be visited stay valid when a release shortens
    // the list.
    for (size_t i = places.size(); i-- > 0;)
        if (!isNamed(places[i]))
            state.agents.Release(state.agents.At(places[i]));
}

// The order is copied into the pool, but has no effect until the command runs this tick. Until
// then FindDamageOrder can't see it, since it isn't in damageOrders yet.
AIDamageOrder& Match::QueueDamageOrder(const AIDamageOrder& order)
{
    const int place = state.orders.Take();
    state.orders[place] = order;
    state.commands.push_back({TotalTicks(), DamageAISystemCommand{place}});
    return state.orders[place];
}

// The order is accepted, unless its source or target is gone or the source dies before the hit lands. A strike that
// the source makes by dying is accepted, too.
void Match::Execute(const DamageAISystemCommand& command)
{
    AIDamageOrder& order = state.orders[command.order];
    const AIRegisters* source = order.Source(*this);
    // A killFrame of 0 means that no death is set. With killFrame 90, a hit at tick 100 is
    // dropped. With killFrame 100 it is accepted, as both fall on the same tick.
    const bool sourceDiesFirst = source && source->data->GetMoveType() < MovementTypes::SPELL &&
                                 source->killFrame > 0 && source->killFrame < order.tick &&
                                 order.sourceConfig.programIndex != AIAgent::DEATH;
    if (!source || !order.Target(*this) || sourceDiesFirst) {
        // The order never gets into damageOrders, so RetireOrders wouldn't return its place to the
        // pool.
        state.orders.GiveBack(command.order);
        return;
    }
    assert(order.sourceConfig.data && order.targetConfig.data);
    state.damageOrders.push_back(command.order);
    order.RegisterDamage(*this);
}

AIDamageOrder* Match::FindDamageOrder(int sourceID, int targetID)
{
    // Searches from the newest order to the oldest. A targetID of 0 accepts any target.
    for (size_t i = state.damageOrders.size(); i-- > 0;) {
        AIDamageOrder& order = state.orders[state.damageOrders[i]];
        if (order.sourceID == sourceID && (targetID == 0 || order.targetID == targetID))
            return &order;
    }
    return nullptr;
}

void Match::RemoveDamagerOrdersBy(int sourceID)
{
    ForEachOrderOf(sourceID, [&](AIDamageOrder& order) {
        // An order can be called off only before its last projectileTick ticks. With tick 100 and
        // projectileTick 20, that is possible up to tick 79.
        if (order.wasExecuted || TotalTicks() >= order.tick - order.projectileTick)
            return;
        order.RevertDamage(*this);
        // The order is only marked, and its entry stays in the list until RetireOrders.
        order.forceRemove = true;
    });
}

void Match::ExecuteDamageOrders()
{
    // The size is read again on each pass, so an order that is added meanwhile is still reached.
    for (size_t i = 0; i < state.damageOrders.size(); ++i) {
        AIDamageOrder& order = state.orders[state.damageOrders[i]];
        if (TotalTicks() < order.tick || order.wasExecuted)
            continue;
        // Marked before the damage is applied, so a nested call can't execute the same order
        // again.
        order.wasExecuted = true;
        order.ApplyDamage(*this);
    }
}

void Match::RetireOrders()
{
    // The predicate also returns the place to the pool. It is asked once for each entry, so no
    // place is given back twice.
    std::erase_if(state.damageOrders, [&](int place) {
        const bool retired = state.orders[place].IsRetired();
        if (retired)
            state.orders.GiveBack(place);
        return retired;
    });
}

} // namespace Tzor::Simulation
