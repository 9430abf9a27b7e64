#pragma once
// What the picture of a battle hides, since it is seen from above: whoever stands behind a building or under a flyer,
// and the health bar at the feet of one who has somebody standing before them. Buildings and flyers fade meanwhile, and
// the bar moves up. Nothing in the match knows of it.

#include "engine/scene/Handle.h"

#include <glm/vec2.hpp>

#include <map>
#include <vector>

namespace Krel {

class KrelActor;

class ActorOverlaps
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
