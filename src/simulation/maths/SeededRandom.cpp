/*
 * Draws a repeatable sequence from a seed by subtracting entries of a table, values[1] to
 * values[55]. The constructor fills and mixes the table; each Sample replaces one entry, and both
 * Next methods scale a Sample. Each call advances the state, so the order of calls decides the
 * results.
 */
#include "simulation/maths/SeededRandom.h"

#include "simulation/maths/Arithmetic.h"

#include <limits>

namespace Tzor::Simulation {

namespace {

constexpr int LARGEST = std::numeric_limits<int>::max();
constexpr int SEED_BASE = 161803398;

// The difference, plus LARGEST if it is negative. Most seeds lead to differences that overflow, and these must wrap.
int Step(int a, int b)
{
    const int difference = WrapSubtract(a, b);
    return difference < 0 ? WrapAdd(difference, LARGEST) : difference;
}

} // namespace

SeededRandom::SeededRandom(int seed)
{
    // The smallest integer has no positive counterpart. Seeds n and -n give the same sequence.
    const int magnitude = seed == std::numeric_limits<int>::min() ? LARGEST : seed < 0 ? -seed : seed;
    int previous = WrapSubtract(SEED_BASE, magnitude);
    values[55] = previous;
    int value = 1;
    for (int i = 1; i < 55; ++i) {
        // 21 and 55 share no factor, so places 1 to 54 are each filled once: 21, 42, 8 and so on.
        const int place = 21 * i % 55;
        values[place] = value;
        value = Step(previous, value);
        previous = values[place];
    }
    for (int round = 0; round < 4; ++round)
        for (int i = 1; i < 56; ++i)
            values[i] = Step(values[i], values[1 + (i + 30) % 55]);
}

double SeededRandom::Sample()
{
    position = position % 55 + 1;
    // The partner is 21 places ahead, wrapping after 55: 1 uses 22, 35 uses 1.
    int value = WrapSubtract(values[position], values[(position + 20) % 55 + 1]);
    // Keeps the result below 1, so that Next can't reach a positive max.
    if (value == LARGEST)
        --value;
    if (value < 0)
        value += LARGEST;
    values[position] = value;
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
