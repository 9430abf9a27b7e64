#pragma once
// The simulation lets units stand almost on one spot. On the screen they are moved a little apart, so that each can be
// recognised: mostly to the sides, since a nearer unit hides those behind it. The simulation isn't affected.

#include "engine/scene/Handle.h"

#include <glm/vec2.hpp>

#include <map>
#include <vector>

namespace Krel {

class KrelActor;

class ActorSpacing
{
public:
    // To be called after the ticks of a frame. Tells each troop how far it is moved.
    void Update(const std::map<int, Engine::Handle<KrelActor>>& actors);

private:
    struct Fighter
    {
        KrelActor* actor;
        glm::vec2 place; // where the camera sees it: a flying unit seems farther away
        float radius;
        int team;
        bool moves;
        glm::vec2 aside;
    };

    void FindNeighbours();
    static bool NeedsRoom(const Fighter& one, const Fighter& other, float wayBack);
    static void Part(Fighter& one, Fighter& other);

    // These are only filled during Update.
    std::vector<Fighter> fighters;
    std::vector<std::pair<Fighter*, Fighter*>> neighbours;
};

} // namespace Krel
