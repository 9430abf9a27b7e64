#pragma once
// Shows replays of all players' latest matches, for devices that demonstrate our games by themselves. No screen of this
// game starts one.

#include "engine/scene/Handle.h"

#include <string>
#include <vector>

namespace Krel {

class ReplayDemo : public Engine::Tracked
{
public:
    // Each call starts the next match. After the last one it fetches a new list.
    void LoadIntoNextMatch();

private:
    void Show(size_t match);

    std::vector<std::string> cachedMatches;
    size_t index = 0; // of the match that is shown
};

} // namespace Krel
