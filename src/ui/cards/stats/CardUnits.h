#pragma once
// The units that a card puts on the field, made as a match makes them. It holds the game data of the moment at which it
// was made, so it is for one use; without game data there are no units.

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
    // The card's units, then one of each kind that they bring forth, and so on; after all of these come those that their
    // programs send out. Game data names a unit by its place here. One that descends from its own kind ends its line.
    Units WithChildren(const CardData& data) const;
    // All that the unit brings forth in the way that this level or duration belongs to; none for any other stat.
    Units GetChildrenAgentDatas(StatTypes type, const AgentData& parent) const;
    AgentData AtNextLevel(const AgentData& unit) const;

    // The ids of the units that a list, count or level is about.
    static const std::vector<std::string>& IdsFor(StatTypes type, const AgentData& parent);

private:
    AgentDataPtr Create(const AgentData& parent, const std::string& unitId, int level) const; // null if unknown

    std::shared_ptr<const Tzor::Simulation::IGameDataProvider> provider;
    std::shared_ptr<Tzor::Simulation::GameDataCache> cache;
};

} // namespace Krel::UI
