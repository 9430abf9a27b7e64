#pragma once
// The simulation lets units stand almost on one spot. On the screen they are moved a little apart, so that each can be
// recognised: mostly to the sides, since a nearer unit hides those behind it, and flyers also upwards. The simulation
// isn't affected.

#include "engine/scene/Handle.h"

#include <map>

namespace Krel {

class KrelActor;

// To be called after the ticks of a frame. Tells each troop how far its figure is moved.
void KeepFightersApart(const std::map<int, Engine::Handle<KrelActor>>& actors);

} // namespace Krel
