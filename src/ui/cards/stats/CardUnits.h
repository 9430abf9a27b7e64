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
    // The card's units, then one of each kind that these bring forth, then what those bring forth, and so on; at the
    // end come the units that their programs send out. Game data names a unit by its place in this list. A unit that
    // brings forth its own kind isn't followed further.
    Units WithChildren(const CardData& data) const;
    // The units that the parent brings forth in the way that the stat is about, such as at its death. The stat must be
    // a level or a duration; any other has none.
    Units GetChildrenAgentDatas(StatTypes type, const AgentData& parent) const;
    AgentData AtNextLevel(const AgentData& unit) const;

    // The ids of the units that the stat is about, if it is a list, a count or a level.
    static const std::vector<std::string>& IdsFor(StatTypes type, const AgentData& parent);

private:
    AgentDataPtr Create(const AgentData& parent, const std::string& unitId, int level) const; // null: unknown unit

    std::shared_ptr<const Tzor::Simulation::IGameDataProvider> provider;
    std::shared_ptr<Tzor::Simulation::GameDataCache> cache;
};

} // namespace Krel::UI
