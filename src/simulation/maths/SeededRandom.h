#pragma once
// The random numbers of a match. Both players draw the same sequence from the same seed, so neither the generator nor
// the order of the draws may change. A copy continues the sequence where the original was.

#include <array>

namespace Tzor::Simulation {

class SeededRandom
{
public:
    explicit SeededRandom(int seed = 0);

    int Next(int max);          // 0 to max - 1
    int Next(int min, int max); // min to max - 1; min when they are equal

    bool operator==(const SeededRandom&) const = default;
    bool IsPossible() const { return position >= 0 && position < 56; } // false if it was read from a damaged document
    template <class V> friend void List(V& v, SeededRandom& random);   // StateFields.h

private:
    double Sample(); // 0 to below 1

    std::array<int, 56> values{}; // entry 0 is unused
    int position = 0;             // index of the value that was drawn last
};

} // namespace Tzor::Simulation
