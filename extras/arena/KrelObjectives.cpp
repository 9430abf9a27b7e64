/*
 * Turns the destruction of towers into scores. The manager's Init attaches an objective to each
 * tower; when that is destroyed, it posts a COMPLETE event, which the manager counts for the side
 * that lost it. A lost primary objective is also reported to the manager's listeners.
 */
#include "extras/arena/KrelObjectives.h"

#include "battle/events/EventManager.h"
#include "battle/game/KrelGame.h"
#include "engine/scene/ComponentClass.h"

namespace Krel {

static const Engine::ComponentClasses<KrelObjectivesManager> objectivesClass;

void KrelGameObjective::Init(PlayerTags newOwner, ObjectivePriority newPriority)
{
    owner = newOwner;
    priority = newPriority;
    EventManager::Instance().Post(GameObjectiveEvent{GameObjectiveEvent::EventTypes::START, *this});
}

void KrelGameObjective::OnDestroy()
{
    // The bus may already be gone when a scene is torn down. The event refers to this dying
    // object, so listeners mustn't keep it.
    if (EventManager* bus = EventManager::Existing())
        bus->Post(GameObjectiveEvent{GameObjectiveEvent::EventTypes::COMPLETE, *this});
}

void KrelObjectivesManager::Init(const std::vector<Engine::Handle<Engine::SceneObject>>& towers,
                                 const Engine::Listener<PlayerTags>& onComplete)
{
    using enum KrelGameObjective::ObjectivePriority;
    constexpr size_t TOWERS_OF_A_SIDE = 3;
    onObjectivesComplete.Add(onComplete);
    activeObjectives.clear();
    playerScore = opponentScore = 0;
    for (size_t i = 0; i < towers.size(); ++i)
        if (Engine::SceneObject* tower = towers[i].Get()) {
            auto& objective = tower->Add<KrelGameObjective>();
            // Indices 0 to 2 are the player's and 3 to 5 the opponent's; 0 and 3 are primary. A
            // missing tower still uses up its index, so the others keep their roles.
            objective.Init(i < TOWERS_OF_A_SIDE ? PlayerTags::PLAYER : PlayerTags::OPPONENT,
                           i % TOWERS_OF_A_SIDE == 0 ? PRIMARY : SECONDARY);
            activeObjectives.emplace_back(&objective);
        }
    EventManager::Instance().RegisterListener<GameObjectiveEvent>({this, &KrelObjectivesManager::OnObjectiveEvent});
}

void KrelObjectivesManager::OnObjectiveEvent(const GameObjectiveEvent& event)
{
    if (event.eventType != GameObjectiveEvent::EventTypes::COMPLETE)
        return;
    ++(event.objective.owner == PlayerTags::OPPONENT ? opponentScore : playerScore);
    // Without a game, the battle doesn't count as a sandbox.
    const bool isSandbox = KrelGame::Existing() && KrelGame::Existing()->GameData().sandboxMode;
    if (event.objective.priority == KrelGameObjective::ObjectivePriority::PRIMARY && !isSandbox)
        onObjectivesComplete.Call(event.objective.owner);
}

} // namespace Krel
