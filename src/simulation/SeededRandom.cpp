/*
 * Produces a repeatable sequence of numbers from a seed by a subtractive method. The constructor
 * fills slots 1 to 55; each draw subtracts two slots 21 apart, stores the result back and scales
 * it to a fraction below 1. Restore resumes from saved slots and a position.
 */
#include "simulation/SeededRandom.h"

#include "simulation/Arithmetic.h"

#include <limits>

namespace Tzor::Simulation {

namespace {

constexpr int LARGEST = std::numeric_limits<int>::max();
constexpr int SEED_BASE = 161803398;

// Knuth's subtractive step. Differences below 0 are lifted, and for most seeds some wrap first.
int Step(int a, int b)
{
    const int difference = WrapSubtract(a, b);
    return difference < 0 ? WrapAdd(difference, LARGEST) : difference;
}

} // namespace

SeededRandom::SeededRandom(int seed)
{
    // The smallest int has no positive counterpart, so negating it would overflow.
    const int magnitude = seed == std::numeric_limits<int>::min() ? LARGEST : seed < 0 ? -seed : seed;
    int previous = WrapSubtract(SEED_BASE, magnitude);
    values[55] = previous;
    int value = 1;
    for (int i = 1; i < 55; ++i) {
        // 21 and 55 share no factor, so the slots 1 to 54 are each filled once: 21, 42, 8 and so
        // on.
        const int position = 21 * i % 55;
        values[position] = value;
        value = Step(previous, value);
        previous = values[position];
    }
    for (int round = 0; round < 4; ++round)
        for (int i = 1; i < 56; ++i)
            values[i] = Step(values[i], values[1 + (i + 30) % 55]);
}

void SeededRandom::Restore(const std::array<int, 56>& newValues, int position)
{
    values = newValues;
    next = position;
    // Stays 21 slots ahead in the ring: position 0 gives 21, position 40 gives 6.
    nextBehind = (position + 20) % 55 + 1;
}

double SeededRandom::Sample()
{
    next = next % 55 + 1;
    nextBehind = nextBehind % 55 + 1;
    int value = WrapSubtract(values[next], values[nextBehind]);
    // LARGEST would scale to 1, outside the range.
    if (value == LARGEST)
        --value;
    if (value < 0)
        value += LARGEST;
    values[next] = value;
    return value * (1.0 / LARGEST);
}

int SeededRandom::Next(int max)
{
    return ToInteger(Sample() * max);
}

int SeededRandom::Next(int min, int max)
{
    return WrapAdd(ToInteger(Sample() * WrapSubtract(max, min)), min);
}

} // namespace Tzor::Simulation
