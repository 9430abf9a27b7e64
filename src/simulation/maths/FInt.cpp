/*
 * Hashes a number through its raw value as decimal text, so 1 is hashed as "4096".
 */
#include "simulation/maths/FInt.h"

#include "simulation/maths/AIHashCode.h"

#include <stdexcept>

namespace Tzor::Simulation {

std::string FInt::ToString() const
{
    return std::to_string(rawValue);
}

int FInt::GetHashCode() const
{
    return AIHashCode(ToString());
}

void FInt::FailNegativeShift()
{
    throw std::domain_error("Input Error");
}

} // namespace Tzor::Simulation
