#pragma once
// All agents of a match, and the register that finds them by their AgentIndex.
//
// An agent keeps its place (its index in `records`) and its address from Create to Release. Find returns it only while
// it is in the register. Before and after that, queued commands and the tower lists refer to it by its place.
//
// A loop visits the agents in the order in which they entered the register, but a new agent takes the position of the
// agent that left last. Some rules depend on that order.

#include "simulation/agents/AIAgent.h"
#include "simulation/maths/Pool.h"

#include <vector>

namespace Tzor::Simulation {

class Agents
{
public:
    static constexpr int HIGHEST_INDEX = 1'000'000; // the largest valid AgentIndex; no match comes near it

    AIAgent& Create();
    void Register(AIAgent& agent, int agentIndex);
    void Unregister(AIAgent& agent);
    void Release(AIAgent& agent);

    // Null for 0 and for agents outside the register.
    AIAgent* Find(int agentIndex)
    {
        AIAgent* agent = FindRecord(agentIndex);
        return agent && agent->registered ? agent : nullptr;
    }
    const AIAgent* Find(int agentIndex) const { return const_cast<Agents*>(this)->Find(agentIndex); }
    // Also finds agents that have left the register but not the match.
    AIAgent* FindRecord(int agentIndex)
    {
        const bool known = agentIndex > 0 && agentIndex < static_cast<int>(places.size()) && places[agentIndex] >= 0;
        return known ? &records[places[agentIndex]] : nullptr;
    }
    const AIAgent* FindRecord(int agentIndex) const { return const_cast<Agents*>(this)->FindRecord(agentIndex); }

    AIAgent& At(int place) { return records[place]; }
    const AIAgent& At(int place) const { return records[place]; }

    // The places of agents that aren't in the register yet, or have left it.
    const std::vector<int>& Unregistered() const { return unregistered; }
    // Free positions in the register, the last freed one last.
    const std::vector<int>& FreePositions() const { return free; }
    // Fills the register with agents that already have an AgentIndex, in this order, around the free positions. False
    // if an AgentIndex or a position is impossible or taken.
    bool RestoreRegister(const std::vector<AIAgent*>& agents, const std::vector<int>& freePositions);
    // Includes agents outside the register.
    int Count() const { return static_cast<int>(order.size() - free.size() + unregistered.size()); }
    bool Empty() const { return order.size() == free.size(); }

    template <class Parent, class Agent> class Iterator
    {
    public:
        Iterator(Parent& agents, size_t position) : agents(agents), position(position) { SkipFree(); }
        Agent& operator*() const { return agents.records[agents.order[position]]; }
        Iterator& operator++()
        {
            ++position;
            SkipFree();
            return *this;
        }
        bool operator!=(const Iterator& other) const { return position != other.position; }

    private:
        void SkipFree()
        {
            while (position < agents.order.size() && agents.order[position] < 0)
                ++position;
        }
        Parent& agents;
        size_t position;
    };
    // Nothing may enter the register during a loop.
    auto begin() { return Iterator<Agents, AIAgent>(*this, 0); }
    auto end() { return Iterator<Agents, AIAgent>(*this, order.size()); }
    auto begin() const { return Iterator<const Agents, const AIAgent>(*this, 0); }
    auto end() const { return Iterator<const Agents, const AIAgent>(*this, order.size()); }

private:
    bool Name(const AIAgent& agent);

    Pool<AIAgent> records;
    std::vector<int> order;        // the register: places of agents; -1: free position
    std::vector<int> free;         // free positions in `order`, the last freed one last
    std::vector<int> places;       // places by AgentIndex; -1: not in the match
    std::vector<int> unregistered; // places of agents outside the register
};

} // namespace Tzor::Simulation
