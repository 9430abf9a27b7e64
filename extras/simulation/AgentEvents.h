#pragma once
// Lets a listener hear the events of one agent only. For games whose actors listen for themselves; in this game
// ActorRegistry hands each actor its events. Create it after all other listeners of the match, so that its own
// listeners are called last.

#include "simulation/match/AIEventManager.h"

#include <map>

namespace Tzor::Simulation {

class AgentEvents : public IAIEventListener
{
public:
    explicit AgentEvents(AIEventManager& events) : events(events) { events.RegisterForAllEvents(*this); }
    ~AgentEvents() override { events.UnRegisterForAllEvents(*this); }
    AgentEvents(const AgentEvents&) = delete;

    void RegisterAgentEvents(int agentIndex, IAIEventListener& listener)
    {
        listeners[agentIndex].RegisterForAllEvents(listener);
    }
    void UnregisterAgentEvents(int agentIndex, IAIEventListener& listener)
    {
        listeners[agentIndex].UnRegisterForAllEvents(listener);
    }

private:
    void OnAIEvent(const AIEvent& event) override
    {
        if (const auto found = listeners.find(event.agentIndex); found != listeners.end())
            found->second.Post(event);
    }

    AIEventManager& events;
    std::map<int, AIEventManager> listeners; // by AgentIndex
};

} // namespace Tzor::Simulation
