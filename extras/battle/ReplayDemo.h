#pragma once
// Shows replays of all players' latest matches, for devices that demonstrate the house's games by themselves. No screen
// of this game starts one.

#include "engine/scene/Handle.h"

#include <string>
#include <vector>

namespace Krel {

class ReplayDemo : public Engine::Tracked
{
public:
    // Each call starts the next match, and fetches the list anew when it has run out.
    void LoadIntoNextMatch();

private:
    void Show(size_t match);

    std::vector<std::string> cachedMatches;
    size_t index = 0; // of the match that is shown
};

} // namespace Krel
