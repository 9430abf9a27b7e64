/*
 * Parses a command's text into a variant of shared pointers and returns a card play or tower
 * command through the base class, sharing its ownership.
 */
#include "extras/simulation/Commands.h"

namespace Tzor::Simulation {

std::shared_ptr<BaseAISystemCommand> GetDeserializedCommand(std::string_view json)
{
    const auto command = Json::Parse<AISystemCommand>(json);
    if (const auto* play = std::get_if<std::shared_ptr<UseCardAISystemCommand>>(&command))
        return *play;
    if (const auto* tower = std::get_if<std::shared_ptr<CreateTowerAISystemCommand>>(&command))
        return *tower;
    return nullptr;
}

} // namespace Tzor::Simulation
