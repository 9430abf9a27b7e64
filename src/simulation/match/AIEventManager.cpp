#include "simulation/match/AIEventManager.h"

#include <algorithm>

namespace Tzor::Simulation {

void AIEventManager::RegisterForAllEvents(IAIEventListener& listener)
{
    UnRegisterForAllEvents(listener);
    allEvents.push_back(&listener);
}

void AIEventManager::UnRegisterForAllEvents(IAIEventListener& listener)
{
    std::erase(allEvents, &listener);
}

void AIEventManager::RegisterAgentEvents(int agentIndex, IAIEventListener& listener)
{
    Listeners& listeners = agentEvents[agentIndex];
    std::erase(listeners, &listener);
    listeners.push_back(&listener);
}

void AIEventManager::UnregisterAgentEvents(int agentIndex, IAIEventListener& listener)
{
    const auto found = agentEvents.find(agentIndex);
    if (found == agentEvents.end())
        return;
    std::erase(found->second, &listener);
    if (found->second.empty())
        agentEvents.erase(found);
}

// Each list is copied when its turn comes, so who registers meanwhile has to wait for the next event. Who unregisters
// is left out at once, since he may be gone.
void AIEventManager::Post(const AIEvent& event)
{
    for (IAIEventListener* listener : Listeners(allEvents))
        if (std::ranges::find(allEvents, listener) != allEvents.end())
            listener->OnAIEvent(event);

    const auto ofAgent = [&] {
        const auto found = event.agentIndex == 0 ? agentEvents.end() : agentEvents.find(event.agentIndex);
        return found == agentEvents.end() ? Listeners() : found->second;
    };
    for (IAIEventListener* listener : ofAgent())
        if (const Listeners now = ofAgent(); std::ranges::find(now, listener) != now.end())
            listener->OnAIEvent(event);
}

} // namespace Tzor::Simulation
