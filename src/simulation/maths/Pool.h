#pragma once
// A list of records. Each keeps its place (index) and its address from Take to GiveBack, whatever is added or removed
// meanwhile. A copy has the same records at the same places. Assigning reuses existing memory, so restoring a match
// doesn't move its records.

#include <cassert>
#include <memory>
#include <vector>

namespace Tzor::Simulation {

template <class T> class Pool
{
public:
    Pool() = default;
    Pool(const Pool& other) { *this = other; }
    Pool(Pool&&) = default;
    Pool& operator=(Pool&&) = default;
    Pool& operator=(const Pool& other)
    {
        if (this == &other)
            return *this;
        used = other.used;
        free = other.free;
        MakeRoom();
        for (int place = 0; place < static_cast<int>(used.size()); ++place)
            if (used[place])
                (*this)[place] = other[place];
        return *this;
    }

    // Returns the place of a new record.
    int Take()
    {
        int place = static_cast<int>(used.size());
        if (free.empty()) {
            used.push_back(true);
            MakeRoom();
        } else {
            place = free.back();
            free.pop_back();
            used[place] = true;
        }
        (*this)[place] = fresh;
        return place;
    }
    void GiveBack(int place)
    {
        assert(used[place]);
        used[place] = false;
        free.push_back(place);
    }

    T& operator[](int place) { return chunks[place / CHUNK][place % CHUNK]; }
    const T& operator[](int place) const { return chunks[place / CHUNK][place % CHUNK]; }

private:
    static constexpr unsigned CHUNK = 16;
    static inline const T fresh{};

    void MakeRoom()
    {
        while (chunks.size() * CHUNK < used.size())
            chunks.push_back(std::make_unique<T[]>(CHUNK));
    }

    std::vector<std::unique_ptr<T[]>> chunks;
    std::vector<char> used;
    std::vector<int> free;
};

} // namespace Tzor::Simulation
