#pragma once
// A card at a level as battle and card screens show it, with the stats of each unit that it puts on the field. Made by
// the code that shows the card; the stats are shared with the matches of the same game data.

#include "model/gamedata/Cards.h"
#include "simulation/data/AgentData.h"
#include "simulation/data/IGameDataProvider.h"

namespace Tzor::Client::Gamedata {

struct UnitData
{
    std::string cardID;
    int level = 0;
    std::shared_ptr<const Simulation::AIUnitModel> model; // model and data are never null
    Simulation::AgentDataPtr data;
};

struct CardData
{
    CardData() = default;
    // Units that game data doesn't know, or for which it has no stats, are left out. Without a card there are no units.
    CardData(const Simulation::IGameDataProvider& gamedata, std::shared_ptr<const CardModel> card, int level);

    std::vector<Simulation::AgentDataPtr> GetAgentDatas() const; // the stats of the units, in the same order

    std::shared_ptr<const CardModel> model;
    int level = 0;
    std::vector<UnitData> units;
};

} // namespace Tzor::Client::Gamedata
