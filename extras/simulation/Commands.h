#pragma once
// A command, and functions for commands, that only tools and older callers use.

#include "extras/simulation/AIKillOrder.h"
#include "simulation/AISystem.h"

#include <string_view>

namespace Tzor::Simulation {

// Carries a kill order to the tool that applies it. A match doesn't accept this command.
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

// Whether the player has enough mana for the play now. The match itself checks this when the play runs.
inline bool HasManaFor(const AISystem& match, const UseCardAISystemCommand& play)
{
    return match.GetEnergy(play.slot) >= play.cost;
}

// Reads a card play or a tower's command from its record. Null for any other command; throws Json::Error if the text
// isn't a command.
std::shared_ptr<BaseAISystemCommand> GetDeserializedCommand(std::string_view json);

} // namespace Tzor::Simulation
