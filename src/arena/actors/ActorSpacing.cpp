#include "arena/actors/ActorSpacing.h"

#include "arena/actors/KrelActor.h"

namespace Krel {

using GameplayCommon::MovementTypes;

namespace {

constexpr float MOST = 0.9f;          // tiles by which a unit may be moved
constexpr float MOST_IN_AIR = 1.2f;   // tiles by which a flyer may be moved, since it needs no ground
constexpr float WINGSPAN = 1.35f;     // the breadth of a flyer, as a multiple of its body's
constexpr float DEPTH = 0.55f;        // how much of a tile towards the camera is seen, compared with one to the side
constexpr float FLIGHT = 1.2f;        // tiles by which a flyer seems to be farther away than it is
constexpr float BRIDGE_MIDDLE = 5.5f; // tiles from the middle of the arena to the middle of a bridge
constexpr float BRIDGE_REACH = 1.5f;
constexpr float RIVER_REACH = 2;

// Limits the shift so that nobody is moved from a bridge onto the water.
float KeepOnBridge(const KrelActor& actor, float aside)
{
    const glm::vec3& place = actor.SimulatedPlace();
    if (std::abs(place.z) > RIVER_REACH || actor.Data().GetMoveType() != MovementTypes::GROUND)
        return aside;
    const float middle = std::copysign(BRIDGE_MIDDLE, place.x);
    return std::clamp(place.x + aside, std::min(place.x, middle - BRIDGE_REACH),
                      std::max(place.x, middle + BRIDGE_REACH)) -
           place.x;
}

} // namespace

void ActorSpacing::Update(const std::map<int, Engine::Handle<KrelActor>>& actors)
{
    fighters.clear();
    for (const auto& [index, handle] : actors)
        if (KrelActor* actor = handle.Get(); actor && actor->Radius() > 0) {
            const glm::vec3& place = actor->SimulatedPlace();
            const auto type = actor->Data().GetMoveType();
            fighters.push_back({.actor = actor,
                                .place = {place.x, place.z + (type == MovementTypes::AIR ? FLIGHT : 0)},
                                .radius = actor->Radius() * (type == MovementTypes::AIR ? WINGSPAN : 1),
                                .team = actor->Team(),
                                .moves = type != MovementTypes::BUILDING,
                                .aside = {0, 0}});
        }
    FindNeighbours();
    for (int pass = 0; pass < 2; ++pass) // the second pass separates units that the first has pushed together
        for (const auto& [one, other] : neighbours)
            Part(*one, *other);
    for (const Fighter& fighter : fighters)
        if (fighter.moves) {
            const float most = fighter.actor->Data().GetMoveType() == MovementTypes::AIR ? MOST_IN_AIR : MOST;
            const glm::vec2 aside = fighter.aside * std::min(1.f, most / std::max(glm::length(fighter.aside), most));
            fighter.actor->KeepAside({KeepOnBridge(*fighter.actor, aside.x), 0, aside.y});
        }
}

void ActorSpacing::FindNeighbours()
{
    constexpr float MARGIN = 0.5f; // tiles, for units that the first pass pushes together
    neighbours.clear();
    for (Fighter& one : fighters)
        for (Fighter* other = &one + 1; other != fighters.data() + fighters.size(); ++other) {
            const glm::vec2 way = other->place - one.place;
            const float room = one.radius + other->radius + MARGIN;
            if (std::abs(way.x) < room && std::abs(way.y) * DEPTH < room && NeedsRoom(one, *other, way.y))
                neighbours.emplace_back(&one, other);
        }
}

// A building moves only opponents behind it, since they stay there to attack it. Units of its own side soon walk on.
bool ActorSpacing::NeedsRoom(const Fighter& one, const Fighter& other, float wayBack)
{
    if (one.moves && other.moves)
        return true;
    return one.team != other.team && (one.moves ? wayBack < 0 : other.moves && wayBack > 0);
}

// Moves two units apart. How far depends only on their positions in the simulation, so they don't jitter.
void ActorSpacing::Part(Fighter& one, Fighter& other)
{
    constexpr float GAP = 0.15f; // tiles; lets the lawn show through a swarm
    const float room = one.radius + other.radius + GAP;
    const glm::vec2 way = (other.place + other.aside - one.place - one.aside) * glm::vec2(1, DEPTH);
    if (glm::dot(way, way) >= room * room)
        return;
    const float missing = room - glm::length(way);

    // Units that stand behind one another are moved apart sideways. If they are opponents, the one of team 0 goes
    // towards -x; if they are of one team, the one that comes first in the list does. An attacker behind a building is
    // moved straight away from it instead, until the roof no longer hides the attacker.
    const bool isSiege = !one.moves || !other.moves;
    const float side = one.team == other.team ? 0.25f : one.team == 0 ? 0.6f : -0.6f;
    const glm::vec2 apart = isSiege ? way : glm::vec2(way.x + side, way.y * 0.4f);
    const glm::vec2 step = apart * (missing / std::max(glm::length(apart), 0.1f));
    const float share = !one.moves ? 0 : !other.moves ? 1 : other.radius / (one.radius + other.radius);
    one.aside -= step * share;
    other.aside += step * (1 - share);
}

} // namespace Krel
