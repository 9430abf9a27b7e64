#pragma once
// The random numbers of a match. Both players draw the same sequence from the same seed, so neither the generator nor
// the order in which it is drawn may change. A plain value: a copy continues where the original stood.

#include <array>

namespace Tzor::Simulation {

class SeededRandom
{
public:
    explicit SeededRandom(int seed = 0);

    int Next(int max);          // 0 to max - 1
    int Next(int min, int max); // min to max - 1; min when they are equal

    bool operator==(const SeededRandom&) const = default;
    const std::array<int, 56>& Values() const { return values; } // entry 0 holds nothing
    int Position() const { return position; }
    void Restore(const std::array<int, 56>& values, int position);

private:
    double Sample(); // 0 to below 1

    std::array<int, 56> values{};
    int position = 0; // of the value that was drawn last
};

} // namespace Tzor::Simulation
