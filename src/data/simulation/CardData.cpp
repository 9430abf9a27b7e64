/*
 * Expands a card into a flat list with one entry for each unit it summons, at that unit's own
 * level. The stats come from the cache that belongs to the game data, so copies of a unit point to
 * the same stats.
 */
#include "data/simulation/CardData.h"

#include "engine/Log.h"
#include "simulation/data/GameDataCache.h"

namespace Tzor::Client::Gamedata {

CardData::CardData(const Simulation::IGameDataProvider& gamedata, std::shared_ptr<const CardModel> card, int cardLevel)
    : model(std::move(card)), level(cardLevel)
{
    if (!model)
        return;
    const auto cache = Simulation::GameDataCache::For(gamedata);
    for (size_t i = 0; i < model->unit.size(); ++i) {
        const auto unit = gamedata.GetUnitModel(model->unit[i]);
        if (!unit)
            continue;
        // A list shorter than the units gives count 1 and offset 0. At level 5, units {a, b} with
        // counts {3} and offsets {0, 2} become three a at level 5 and one b at level 7.
        const int count = i < model->summonCount.size() ? model->summonCount[i] : 1;
        const int unitLevel = i < model->levelOffset.size() ? level + model->levelOffset[i] : level;
        // insert takes an unsigned count, so a negative one must be raised to 0 or it would become
        // huge.
        if (const auto data = cache->CreateAgent(gamedata, model->id, unitLevel, unit->id))
            units.insert(units.end(), std::max(count, 0), UnitData{model->id, unitLevel, unit, data});
        else
            Engine::LogError("{} has invalid stats json", unit->id);
    }
}

std::vector<Simulation::AgentDataPtr> CardData::GetAgentDatas() const
{
    std::vector<Simulation::AgentDataPtr> datas;
    for (const UnitData& unit : units)
        datas.push_back(unit.data);
    return datas;
}

} // namespace Tzor::Client::Gamedata
