#include "arena/actors/ActorSpacing.h"

#include "arena/actors/KrelActor.h"

#include <glm/vec2.hpp>

namespace Krel {

static bool Flies(const KrelActor& troop)
{
    return troop.Data().GetMoveType() == GameplayCommon::MovementTypes::AIR;
}

// Where a troop appears to stand. y leads away from the player.
static glm::vec2 SeenPlace(const KrelActor& troop)
{
    constexpr float FLIGHT = 1.2f; // tiles by which a flyer seems to be farther away than it is
    constexpr float DEPTH = 0.55f; // how much of a tile towards the camera is seen, compared with one to the side
    return {troop.SimulatedPlace().x, (troop.SimulatedPlace().z + (Flies(troop) ? FLIGHT : 0)) * DEPTH};
}

// How far `one` would move to leave `other` room: on the ground mostly to the side, also if they stand behind one
// another. Depends only on positions in the simulation, so that nobody jitters.
static glm::vec2 WayFrom(const KrelActor& one, const KrelActor& other)
{
    constexpr float GAP = 0.15f; // tiles; lets the lawn show through a swarm
    const glm::vec2 way = SeenPlace(one) - SeenPlace(other);
    const float missing = one.Radius() + other.Radius() + GAP - glm::length(way);
    if (missing <= 0)
        return {0, 0};
    const float side = one.AgentIndex() < other.AgentIndex() ? -0.15f : 0.15f;
    const glm::vec2 apart(way.x + side, way.y * (Flies(one) ? 1 : 0.2f));
    return apart * (missing / 2 / std::max(glm::length(apart), 0.1f));
}

void KeepFightersApart(const std::map<int, Engine::Handle<KrelActor>>& actors)
{
    constexpr float MOST = 0.3f;    // tiles; whoever seems to stand within a spell's ring must be hit by it
    constexpr float MOST_UP = 0.8f; // for flyers, which rise above those in front of them
    std::vector<KrelActor*> troops;
    for (const auto& [index, actor] : actors)
        if (actor && actor.Get()->Radius() > 0 && actor.Get()->Data().IsTroop())
            troops.push_back(actor.Get());
    for (KrelActor* one : troops) {
        glm::vec2 aside(0);
        for (const KrelActor* other : troops)
            if (other != one)
                aside += WayFrom(*one, *other);
        // A tile of height looks like little more than half a tile to the side.
        const float up = Flies(*one) ? std::clamp(aside.y * 2, 0.f, MOST_UP) : 0;
        if (const float length = glm::length(aside); length > MOST)
            aside *= MOST / length;
        one->KeepAside({aside.x, up, aside.y});
    }
}

} // namespace Krel
