#pragma once
// Tells everybody outside the simulation what happens in a match, in the order of registration. Who registers during a
// delivery isn't called for that event, nor is who unregisters. Registering again moves a listener to the end.
//
// Listeners must not tick the match. They are not owned: unregister before you go.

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
