#pragma once
// An event that the simulation reports: the agent, the type, and an argument that depends on the type
// (AIEventTypes.def). Events are delivered within the step that posts them. Pointers in the argument hold only during
// the call; copy what you keep.
//
// AISystem passes events on as the local player sees the arena. Within the simulation, they are as the player in slot 0
// sees it.

#include <string_view>
#include <utility>
#include <variant>

namespace Tzor::Simulation {

struct AIConfig_Splash;
struct AIConfig_UseCard;
struct AIDamageOrder;
struct AISystemState;
struct AgentSpawnRequest;
struct PlayEmoteAISystemCommand;
struct AgentData;

enum class AIEventTypes : int
{
#define EVENT(name, number) name = number,
#include "simulation/match/AIEventTypes.def"
#undef EVENT
};

// The events' names, as templates and logs write them.
inline constexpr std::pair<std::string_view, AIEventTypes> EVENT_NAMES[] = {
#define EVENT(name, number) {#name, AIEventTypes::name},
#include "simulation/match/AIEventTypes.def"
#undef EVENT
};

// The stats, slot and spawn position of a unit that enters the field or changes.
struct SpawnedAgentData
{
    const AgentData* data = nullptr;
    int slot = 0;
    int spawnX = 0; // 0 and 0: no position
    int spawnY = 0;
};

// An event's argument that is an AgentIndex, not a plain number.
struct AgentArg
{
    int agentIndex = 0;
    bool operator==(const AgentArg&) const = default;
};

using AIEventArg = std::variant<std::monostate, int, AgentArg, SpawnedAgentData, const AIDamageOrder*,
                                const AIConfig_UseCard*, const AIConfig_Splash*, const AgentSpawnRequest*,
                                const AISystemState*, const PlayEmoteAISystemCommand*>;

struct AIEvent
{
    int agentIndex = 0; // 0: no agent. AISystem::GetAgentFromID looks agents up.
    AIEventTypes eventType{};
    AIEventArg arg;

    // The event's argument if it is a number, otherwise 0.
    int Number() const
    {
        const int* number = std::get_if<int>(&arg);
        return number ? *number : 0;
    }
};

class IAIEventListener
{
public:
    virtual ~IAIEventListener() = default;
    virtual void OnAIEvent(const AIEvent& event) = 0;
};

} // namespace Tzor::Simulation
