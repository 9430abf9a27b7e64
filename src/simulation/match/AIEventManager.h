#pragma once
// Tells everybody outside the simulation what happens in a match, in the order of registration. A listener that
// registers during a delivery isn't called for that event; one that unregisters isn't called any more. Registering
// again moves a listener to the end.
//
// Listeners must not tick the match. They are not owned: unregister them before they are destroyed.

#include "simulation/match/AIEvent.h"

#include <vector>

namespace Tzor::Simulation {

class AIEventManager
{
public:
    void RegisterForAllEvents(IAIEventListener& listener);
    void UnRegisterForAllEvents(IAIEventListener& listener);

    bool HasListeners() const { return !allEvents.empty(); }
    void Post(const AIEvent& event);

private:
    std::vector<IAIEventListener*> allEvents;
};

} // namespace Tzor::Simulation
