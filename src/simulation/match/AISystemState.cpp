/*
 * Turns the match's state into JSON by handing it to WriteState.
 */
#include "simulation/match/AISystemState.h"

#include "simulation/match/StateDocument.h"

namespace Tzor::Simulation {

Json::Value AISystemState::ToJson() const
{
    return WriteState(*this);
}

} // namespace Tzor::Simulation
