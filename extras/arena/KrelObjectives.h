#pragma once
// Counts the destroyed objectives of each side, for our other games, whose scenes set up battles by themselves. In this
// game the simulation keeps the score.

#include "battle/game/KrelPlayer.h"
#include "engine/scene/Singleton.h"

namespace Krel {

class KrelGameObjective : public Engine::Component
{
public:
    enum class ObjectivePriority
    {
        PRIMARY,
        SECONDARY,
    };

    PlayerTags owner = PlayerTags::PLAYER;
    ObjectivePriority priority = ObjectivePriority::PRIMARY;

    void Init(PlayerTags newOwner, ObjectivePriority newPriority);

private:
    void OnDestroy() override; // counts the objective as completed
};

// Posted on the battle's bus.
struct GameObjectiveEvent
{
    enum class EventTypes
    {
        START,
        COMPLETE,
    };

    EventTypes eventType;
    const KrelGameObjective& objective;
};

class KrelObjectivesManager : public Engine::Singleton<KrelObjectivesManager>
{
public:
    Engine::Listeners<PlayerTags> onObjectivesComplete; // when a side has lost its primary objective; not in a sandbox
    std::vector<Engine::Handle<KrelGameObjective>> activeObjectives;
    int playerScore = 0; // how many of the player's own towers were destroyed
    int opponentScore = 0;

    // `towers` has the player's king tower and two side towers, then the opponent's. Towers that no longer exist are
    // skipped.
    void Init(const std::vector<Engine::Handle<Engine::SceneObject>>& towers,
              const Engine::Listener<PlayerTags>& onComplete);

private:
    void OnCreate() override { BecomeInstance(); }
    void OnObjectiveEvent(const GameObjectiveEvent& event);
};

} // namespace Krel
