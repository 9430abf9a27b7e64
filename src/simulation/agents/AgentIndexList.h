#pragma once
// A list of agents, by AgentIndex. Short lists are stored inside the record that holds them. A longer one moves to the
// heap and stays there. Assigning copies into the existing storage, so records that are used again and again stop
// allocating. A move would give that storage away, so lists are always copied.

#include <algorithm>
#include <initializer_list>

namespace Tzor::Simulation {

class AgentIndexList
{
public:
    AgentIndexList() {}
    AgentIndexList(std::initializer_list<int> agents) { Assign(agents.begin(), static_cast<int>(agents.size())); }
    AgentIndexList(const AgentIndexList& other) { Assign(other.begin(), other.count); }
    AgentIndexList& operator=(const AgentIndexList& other)
    {
        if (this != &other)
            Assign(other.begin(), other.count);
        return *this;
    }
    ~AgentIndexList()
    {
        if (capacity > INLINE)
            delete[] heap;
    }

    int size() const { return count; }
    bool empty() const { return count == 0; }
    const int* begin() const { return capacity > INLINE ? heap : inside; }
    const int* end() const { return begin() + count; }
    int operator[](int position) const { return begin()[position]; }

    bool Contains(int agentIndex) const { return std::find(begin(), end(), agentIndex) != end(); }
    void Clear() { count = 0; }
    void Add(int agentIndex)
    {
        Reserve(count + 1);
        Data()[count++] = agentIndex;
    }
    // Removes the agent's first entry, if there is one; the rest move up.
    void Remove(int agentIndex)
    {
        int* found = std::find(Data(), Data() + count, agentIndex);
        if (found == Data() + count)
            return;
        std::copy(found + 1, Data() + count, found);
        --count;
    }

    friend bool operator==(const AgentIndexList& a, const AgentIndexList& b)
    {
        return std::equal(a.begin(), a.end(), b.begin(), b.end());
    }

private:
    static constexpr int INLINE = 6;

    int* Data() { return capacity > INLINE ? heap : inside; }
    void Assign(const int* agents, int size)
    {
        if (size > capacity)
            count = 0; // so that Reserve doesn't copy the old entries
        Reserve(size);
        std::copy(agents, agents + size, Data());
        count = size;
    }
    void Reserve(int size)
    {
        if (size <= capacity)
            return;
        const int larger = std::max(size, capacity * 2);
        int* room = new int[larger];
        std::copy(begin(), end(), room);
        if (capacity > INLINE)
            delete[] heap;
        heap = room;
        capacity = larger;
    }

    int count = 0;
    int capacity = INLINE;
    union {
        int inside[INLINE];
        int* heap;
    };
};

} // namespace Tzor::Simulation
