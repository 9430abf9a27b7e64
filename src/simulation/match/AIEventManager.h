#pragma once
// Tells everybody outside the simulation what happens in a match: first those who listen to all events, then those who
// listen to the event's agent, each in the order of registration. Who registers during a delivery isn't called for that
// event, nor is who unregisters. Registering again moves a listener to the end.
//
// Listeners must not tick the match. They are not owned: unregister before you go.

#include "simulation/match/AIEvent.h"

#include <map>
#include <vector>

namespace Tzor::Simulation {

class AIEventManager
{
public:
    void RegisterForAllEvents(IAIEventListener& listener);
    void UnRegisterForAllEvents(IAIEventListener& listener);
    void RegisterAgentEvents(int agentIndex, IAIEventListener& listener);
    void UnregisterAgentEvents(int agentIndex, IAIEventListener& listener);

    bool HasListeners() const { return !allEvents.empty() || !agentEvents.empty(); }
    void Post(const AIEvent& event);

private:
    using Listeners = std::vector<IAIEventListener*>;

    Listeners allEvents;
    std::map<int, Listeners> agentEvents;
};

} // namespace Tzor::Simulation
