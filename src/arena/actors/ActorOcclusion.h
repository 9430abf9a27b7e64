#pragma once
// Keeps units and their health bars in sight. A building or flyer fades while it hides a unit from the camera. A health
// bar at a unit's feet moves up while another unit stands in front of it. The simulation isn't affected.

#include "engine/scene/Handle.h"

#include <glm/vec2.hpp>

#include <map>
#include <vector>

namespace Krel {

class KrelActor;

class ActorOcclusion
{
public:
    // To be called after the ticks of a frame.
    void Update(const std::map<int, Engine::Handle<KrelActor>>& actors);

private:
    // The part of the ground that an actor covers, as the camera sees it. y leads away from the player.
    struct Outline
    {
        KrelActor* actor;
        glm::vec2 min, max;
        float distance;
    };

    static Outline OutlineOf(KrelActor& actor);
    static float HiddenShare(const Outline& behind, const Outline& before);
    bool HidesSomebody(const Outline& before) const;
    void PlaceBar(const Outline& owner) const;

    std::vector<Outline> outlines; // only filled during Update
};

} // namespace Krel
