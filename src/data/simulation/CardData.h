#pragma once
// A card at a level as battle and card screens show it, with the stats of each unit that it puts on the field. Whoever
// shows a card makes it; the stats are shared with the matches of the same game data.

#include "model/gamedata/Cards.h"
#include "simulation/data/AgentData.h"
#include "simulation/data/IGameDataProvider.h"

namespace Tzor::Client::Gamedata {

struct UnitData
{
    std::string cardID;
    int level = 0;
    std::shared_ptr<const Simulation::AIUnitModel> model; // this and the next are never null
    Simulation::AgentDataPtr data;
};

struct CardData
{
    CardData() = default;
    // Units that game data doesn't know, or whose stats it can't tell, are left out. No card gives no units.
    CardData(const Simulation::IGameDataProvider& gamedata, std::shared_ptr<const CardModel> card, int level);

    std::vector<Simulation::AgentDataPtr> GetAgentDatas() const; // of the units, in their order

    std::shared_ptr<const CardModel> model;
    int level = 0;
    std::vector<UnitData> units;
};

} // namespace Tzor::Client::Gamedata
