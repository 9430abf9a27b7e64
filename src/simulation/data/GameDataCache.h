#pragma once
// Keeps what matches derive from game data: the stats for each unit, card and level with their behaviour programs, and
// move speeds. Filled as units appear. All matches that one thread starts with the same version of the game data share
// a cache, so the cache must not be used by another thread; the AgentData that it returns may.

#include "simulation/agents/MoveSpeed.h"
#include "simulation/data/AgentData.h"
#include "simulation/data/IGameDataProvider.h"
#include "simulation/programs/AIProgramHelper.h"

#include <map>
#include <memory>
#include <string>
#include <tuple>
#include <vector>

namespace Tzor::Simulation {

// The most agents that a match holds at once; no more are created. An honest match stays below a fifth of it.
inline constexpr int MOST_AGENTS = 600;

class GameDataCache
{
public:
    // The calling thread's cache for the provider's version.
    static std::shared_ptr<GameDataCache> For(const IGameDataProvider& provider);

    explicit GameDataCache(const IGameDataProvider& provider);

    // The unit's stats for a card and level, with all values derived from them. Null if the unit is unknown or its
    // stats can't be read; the caller then leaves that unit out. The provider must be the match's own.
    AgentDataPtr CreateAgent(const IGameDataProvider& provider, const std::string& cardID, int level,
                             const std::string& unitID);

    // The units of a spawn list, each as often as its entry in `counts` says, or once if `counts` is shorter. Units
    // that the game data lacks are skipped; `counts` has entries only for the others.
    std::vector<AgentDataPtr> CreateMultiplesOfAgents(const IGameDataProvider& provider, const std::string& cardID,
                                                      int level, const std::vector<std::string>& unitIDs,
                                                      const std::vector<int>& counts);

private:
    MoveSpeed moveSpeed;
    AIProgramHelper programs;
    std::map<std::string, AgentDataPtr> units; // as parsed, before growth; null: unusable
    std::map<std::tuple<std::string, std::string, int>, AgentDataPtr, std::less<>> grown;
};

} // namespace Tzor::Simulation
