/*
 * Turns positions by half a turn around the middle of the arena, and slots into teams, for what
 * passes between the match and the local player. For slot 0 both frames are the same and values
 * stay as they are. Turning a position twice gives it back, so the same methods serve both
 * directions. An order or event is copied before it is turned, so that the caller's own stays as
 * it was.
 */
#include "simulation/match/LocalFrame.h"

#include "simulation/agents/AIAgentFactory.h"
#include "simulation/data/AIConfig.h"

namespace Tzor::Simulation {

IntVector2 LocalFrame::Turn(IntVector2 position) const
{
    return {Turn<RegisterKind::X>(position.x), Turn<RegisterKind::Y>(position.y)};
}

IntVector2 LocalFrame::TurnCell(IntVector2 cell) const
{
    // Cells count from 0, so they mirror around the last index: cell (3, 6) becomes (14, 25).
    return localPriority == 0 ? cell : MirroredCell(cell);
}

void LocalFrame::TurnInPlace(int& x, int& y) const
{
    const IntVector2 turned = Turn(IntVector2{x, y});
    x = turned.x;
    y = turned.y;
}

AIDamageOrder LocalFrame::Turn(AIDamageOrder order) const
{
    TurnInPlace(order.damageConfig.splashX, order.damageConfig.splashY);
    TurnInPlace(order.projectileDestinationX, order.projectileDestinationY);
    for (AIDamageOrder::AIRegConfig* agent : {&order.sourceConfig, &order.targetConfig}) {
        TurnInPlace(agent->posX, agent->posY);
        if (agent->knockbackConfig) {
            TurnInPlace(agent->knockbackConfig->posX, agent->knockbackConfig->posY);
            agent->knockbackConfig->team = SlotToTeam(agent->knockbackConfig->team);
        }
    }
    return order;
}

void LocalFrame::Turn(const AIEvent& event, const std::function<void(const AIEvent&)>& receiver) const
{
    AIEvent turned = event;
    const auto receive = [&](const auto& argument) {
        // Only the argument is replaced; the event's type and agent stay.
        turned.arg = argument;
        receiver(turned);
    };
    // A type without a branch goes out unchanged, so a new argument that holds positions or teams
    // needs its own.
    const auto turn = [&]<class T>(const T& argument) {
        if constexpr (std::is_same_v<T, int>)
            receive(event.eventType == AIEventTypes::CARD_LOAD ? SlotToTeam(argument) : argument);
        else if constexpr (std::is_same_v<T, SpawnedAgentData>) {
            SpawnedAgentData data = argument;
            // A coordinate of 0 means none and stays 0, where plain X would make it 18000.
            data.spawnX = Turn<RegisterKind::X_OR_NONE>(data.spawnX);
            data.spawnY = Turn<RegisterKind::Y_OR_NONE>(data.spawnY);
            receive(data);
        } else if constexpr (std::is_same_v<T, const AIDamageOrder*>) {
            const AIDamageOrder order = Turn(*argument);
            // The pointer leads to the local copy, which ends with this branch.
            receive(&order);
        } else if constexpr (std::is_same_v<T, const AIConfig_UseCard*>) {
            AIConfig_UseCard card = *argument; // the position stays as the card's player sees it
            card.team = SlotToTeam(card.team);
            receive(&card);
        } else if constexpr (std::is_same_v<T, const AIConfig_Splash*>) {
            AIConfig_Splash splash = *argument;
            TurnInPlace(splash.x, splash.y);
            receive(&splash);
        } else if constexpr (std::is_same_v<T, const AgentSpawnRequest*>) {
            AgentSpawnRequest request = *argument;
            request.origin = Turn(request.origin);
            for (IntVector2& position : request.layouts)
                position = Turn(position);
            receive(&request);
        } else
            receive(argument);
    };
    if (localPriority == 0)
        receiver(event);
    else
        std::visit(turn, event.arg);
}

} // namespace Tzor::Simulation
