#pragma once
// The units that a card puts on the field, made as a match makes them. A CardUnits keeps the game data with which it
// was made, so make a new one for each use. Without game data there are no units.

#include "data/simulation/CardData.h"
#include "ui/cards/CardRules.h"
#include "ui/cards/stats/StatTable.h"

namespace Tzor::Simulation {
class GameDataCache;
}

namespace Krel::UI {

class CardUnits
{
public:
    using CardData = Tzor::Client::Gamedata::CardData;
    using Units = std::vector<AgentDataPtr>;

    CardUnits();

    CardData Of(const CardModelPtr& card, int level) const;
    // The card's units, then one of each kind that they spawn, then the units spawned by these, and so on. At the end
    // come units that a program sends out, such as thrown stones. The game data names a unit by its index in this list.
    // If a unit descends from its own kind, its children are left out.
    Units WithChildren(const CardData& data) const;
    // The units whose level the stat `type` gives: for DEATH_SPAWN_LEVEL, those that the parent makes when it dies. For
    // TRANSFORM_DURATION, those into which it turns its targets. Empty for other stats.
    Units GetChildrenAgentDatas(StatTypes type, const AgentData& parent) const;
    AgentData AtNextLevel(const AgentData& unit) const;

    // The ids of the units that a stat such as DEATH_SPAWN_COUNT is about. Empty for a stat of the parent itself.
    static const std::vector<std::string>& IdsFor(StatTypes type, const AgentData& parent);

private:
    AgentDataPtr Create(const AgentData& parent, const std::string& unitId, int level) const; // null: unknown unit

    std::shared_ptr<const Tzor::Simulation::IGameDataProvider> provider;
    std::shared_ptr<Tzor::Simulation::GameDataCache> cache;
};

} // namespace Krel::UI
