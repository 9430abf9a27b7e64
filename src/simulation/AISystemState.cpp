/*
 * Turns the state into JSON by handing the whole object to WriteState.
 */
#include "simulation/AISystemState.h"

#include "simulation/StateDocument.h"

namespace Tzor::Simulation {

Json::Value AISystemState::ToJson() const
{
    return WriteState(*this);
}

} // namespace Tzor::Simulation
