#pragma once
// Small functions for the units and levels that a battle shows. Only our other games use them.

#include "arena/levels/LevelInfoList.h"
#include "engine/scene/SceneObject.h"
#include "simulation/agents/AgentView.h"

namespace Krel {

inline bool AgentStunned(const Tzor::Simulation::AgentView& agent)
{
    return agent && agent.StunCount() > 0;
}
inline bool AgentIsFrozen(const Tzor::Simulation::AgentView& agent)
{
    return agent && agent.FreezeCount() > 0;
}

inline glm::vec3 GetUnitUIPosition(const glm::vec3& unit) // the position for texts over a unit
{
    return unit + glm::vec3(0, 4, 0);
}

inline void ToggleChildren(Engine::SceneObject& object, bool active)
{
    for (Engine::SceneObject* child : object.Children())
        child->SetActive(active);
}

// HasRunIntro: whether units run onto the field when a battle of this level begins. HasRunOutro: whether they run off
// it at the end.
inline bool HasRunIntro(const LevelInfoList& levels, std::string_view level)
{
    return levels.GetLevel(level).playerHasRunIntro;
}
inline bool HasRunOutro(const LevelInfoList& levels, std::string_view level)
{
    return levels.GetLevel(level).playerHasRunOutro;
}

} // namespace Krel
