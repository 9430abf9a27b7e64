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

// The list is copied, so a listener that registers during the call waits for the next event. A listener that
// unregisters is skipped at once, since it may be gone.
void AIEventManager::Post(const AIEvent& event)
{
    for (IAIEventListener* listener : std::vector(allEvents))
        if (std::ranges::find(allEvents, listener) != allEvents.end())
            listener->OnAIEvent(event);
}

} // namespace Tzor::Simulation
