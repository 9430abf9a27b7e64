/*
 * Moves agents through Create, Register, Unregister and Release while keeping the lists in step.
 * An agent's place is either in `order` or in `unregistered`, and Register and Unregister move it
 * across. Its entry in `places` outlasts Unregister, so its AgentIndex stays taken until Release.
 */
#include "simulation/agents/Agents.h"

#include <algorithm>
#include <cassert>

namespace Tzor::Simulation {

AIAgent& Agents::Create()
{
    const int place = records.Take();
    records[place].place = place;
    unregistered.push_back(place);
    return records[place];
}

void Agents::Register(AIAgent& agent, int agentIndex)
{
    assert(!agent.registered && !FindRecord(agentIndex));
    agent.registers.agentIndex = agentIndex;
    Name(agent);
    // With order {4, 7, 9}, unregistering place 7 leaves {4, -1, 9} and free {1}; the next agent
    // gets position 1 and is visited before 9.
    if (free.empty())
        order.push_back(agent.place);
    else {
        order[free.back()] = agent.place;
        free.pop_back();
    }
    agent.registered = true;
    std::erase(unregistered, agent.place);
}

void Agents::Unregister(AIAgent& agent)
{
    assert(agent.registered);
    // The position is blanked, not erased, because erasing would shift the positions held in
    // `free` and in running iterators.
    const auto found = std::ranges::find(order, agent.place);
    *found = -1;
    free.push_back(static_cast<int>(found - order.begin()));
    agent.registered = false;
    unregistered.push_back(agent.place);
}

void Agents::Release(AIAgent& agent)
{
    assert(!agent.registered);
    std::erase(unregistered, agent.place);
    if (agent.registers.agentIndex > 0)
        places[agent.registers.agentIndex] = -1;
    records.GiveBack(agent.place);
}

bool Agents::RestoreRegister(const std::vector<AIAgent*>& agents, const std::vector<int>& freePositions)
{
    // Here 0 marks a position still to be filled. Two agents with free position 1 give {0, -1, 0},
    // so the agents land at 0 and 2. Rejecting duplicate free positions keeps the zeros equal in
    // number to the agents.
    order.assign(agents.size() + freePositions.size(), 0);
    for (int position : freePositions) {
        if (position < 0 || position >= static_cast<int>(order.size()) || order[position] < 0)
            return false;
        order[position] = -1;
    }
    free = freePositions;
    auto next = agents.begin();
    for (int& place : order)
        if (place == 0) {
            (*next)->registered = true;
            std::erase(unregistered, (*next)->place);
            if (!Name(**next))
                return false;
            place = (*next++)->place;
        }
    // Agents outside the register may still have an AgentIndex, which FindRecord must be able to
    // resolve; 0 means there is none to enter.
    return std::ranges::all_of(unregistered,
                               [&](int place) { return At(place).registers.agentIndex == 0 || Name(At(place)); });
}

// Makes the agent known by its AgentIndex. False if that number is impossible or taken.
bool Agents::Name(const AIAgent& agent)
{
    const int agentIndex = agent.registers.agentIndex;
    if (agentIndex <= 0 || agentIndex > HIGHEST_INDEX)
        return false;
    if (agentIndex >= static_cast<int>(places.size()))
        places.resize(agentIndex + 1, -1);
    return std::exchange(places[agentIndex], agent.place) < 0;
}

} // namespace Tzor::Simulation
