#pragma once
// Commands and questions about them that only tools and older callers know.

#include "extras/simulation/AIKillOrder.h"
#include "simulation/AISystem.h"

#include <string_view>

namespace Tzor::Simulation {

// Carries a death to whoever applies it. A match has no use for it, and doesn't take it.
struct KillAISystemCommand : BaseAISystemCommand
{
    explicit KillAISystemCommand(AIKillOrder order)
        : BaseAISystemCommand{.slot = order.slot, .tick = order.tick}, killOrder(std::move(order))
    {
    }
    const AIKillOrder& GetKillOrder() const { return killOrder; }

private:
    AIKillOrder killOrder;
};

// Whether the play's player has the mana for it now. The match asks when the play runs.
inline bool HasManaFor(const AISystem& match, const UseCardAISystemCommand& play)
{
    return match.GetEnergy(play.slot) >= play.cost;
}

// One card play or tower as it stands in a record. Null for any other command; throws Json::Error for no command at
// all.
std::shared_ptr<BaseAISystemCommand> GetDeserializedCommand(std::string_view json);

} // namespace Tzor::Simulation
