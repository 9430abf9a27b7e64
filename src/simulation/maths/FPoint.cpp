/*
 * Finds square roots in fixed point by repeated averaging, with more steps for larger numbers.
 */
#include "simulation/maths/FPoint.h"

#include <stdexcept>

namespace Tzor::Simulation {

FInt FPoint::Sqrt(FInt f)
{
    const int64_t raw = f.rawValue;
    return Sqrt(f, raw <= 100 * FInt::One ? 8 : raw <= 1000 * FInt::One ? 12 : 16);
}

FInt FPoint::Sqrt(FInt f, int numberOfIterations)
{
    if (f.rawValue <= 0)
        return FInt::ZeroF;
    // Starts at or above the root and never at 0, which the division needs: for 4, 2.5 and then
    // about 2.05.
    FInt root = (f + FInt::OneF) >> 1;
    for (int i = 0; i < numberOfIterations; ++i) {
        const FInt next = (f / root + root) >> 1;
        if (next == root) // all further steps would give the same
            break;
        root = next;
    }
    if (root.rawValue < 0)
        throw std::overflow_error("Overflow");
    return root;
}

} // namespace Tzor::Simulation
