#include "simulation/data/GameDataCache.h"

#include "simulation/agents/AgentUtility.h"
#include "json/Json.h"

namespace Tzor::Simulation {

std::shared_ptr<GameDataCache> GameDataCache::For(const IGameDataProvider& provider)
{
    // Only the newest cache is kept here. A match that still runs with older game data holds its own.
    thread_local std::string version;
    thread_local std::shared_ptr<GameDataCache> cache;
    const std::string current = provider.GetVersion();
    if (!cache || current.empty() || current != version) {
        cache = std::make_shared<GameDataCache>(provider);
        version = current;
    }
    return cache;
}

GameDataCache::GameDataCache(const IGameDataProvider& provider)
    : moveSpeed(provider.GetConstant("ms_json")), programs(provider.GetAIPrograms())
{
}

AgentDataPtr GameDataCache::CreateAgent(const IGameDataProvider& provider, const std::string& cardID, int level,
                                        const std::string& unitID)
{
    // Called for every strike that transforms its target, so the search for a known agent mustn't allocate.
    if (const auto known = grown.find(std::tie(cardID, unitID, level)); known != grown.end())
        return known->second;
    AgentDataPtr& result = grown[{cardID, unitID, level}];

    const auto [unit, isNewUnit] = units.try_emplace(unitID);
    if (isNewUnit) {
        if (const auto model = provider.GetUnitModel(unitID)) {
            try {
                auto parsed = std::make_shared<AgentData>(Json::Parse<AgentData>(model->statsJSON));
                // Units are balanced without this value of the stats text, so all clients ignore it. A growth
                // formula may still set it.
                parsed->deathKnockbackDecay = 0;
                unit->second = std::move(parsed);
            } catch (const Json::Error&) {
                // The entry stays null: the unit can't be used.
            }
        }
    }
    if (!unit->second)
        return nullptr;

    auto data = std::make_shared<AgentData>(*unit->second);
    data->cardID = cardID;
    data->level = level;
    AgentUtility::GetAgentDataForLevel(*data);
    AgentUtility::ParseDamageCurve(*data);
    data->gridSpeed = moveSpeed.GetGridSpeed(data->moveSpeed);
    data->chargeGridSpeed = moveSpeed.GetGridSpeed(data->chargeMoveSpeed);
    data->stealthGridSpeed = moveSpeed.GetGridSpeed(data->stealthMoveSpeed);
    data->programs = programs.BuildPrograms(*data);
    return result = std::move(data);
}

std::vector<AgentDataPtr> GameDataCache::CreateMultiplesOfAgents(const IGameDataProvider& provider,
                                                                 const std::string& cardID, int level,
                                                                 const std::vector<std::string>& unitIDs,
                                                                 const std::vector<int>& counts)
{
    std::vector<AgentDataPtr> agents;
    size_t known = 0;
    for (const std::string& unitID : unitIDs) {
        if (!provider.GetUnitModel(unitID))
            continue;
        const int count = known < counts.size() ? counts[known] : 1;
        ++known;
        if (const AgentDataPtr data = CreateAgent(provider, cardID, level, unitID); data && count > 0)
            agents.insert(agents.end(), std::min(count, MOST_AGENTS), data);
    }
    return agents;
}

} // namespace Tzor::Simulation
