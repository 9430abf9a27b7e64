#pragma once
// Replays the latest matches of all players, for devices that show our games unattended. This game doesn't use it.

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
