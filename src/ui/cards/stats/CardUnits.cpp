#include "ui/cards/stats/CardUnits.h"

#include "data/simulation/AISystemClientGameDataProvider.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/Neighbour.h"
#include "net/neighbours/IDownloads.h"
#include "simulation/data/GameDataCache.h"

namespace Krel::UI {
namespace {

// One way in which a unit makes others, such as at its death.
struct Brood
{
    std::array<StatTypes, 3> stats; // the stats that tell the units' ids, counts and levels
    std::vector<std::string> AgentData::*ids;
    std::vector<int> AgentData::*counts; // how many there are of each unit; null: one
    int AgentData::*levelOffset;
};

constexpr Brood BROODS[] = {
    {{StatTypes::SPAWN_ID, StatTypes::SPAWN_COUNT, StatTypes::SPAWN_LEVEL},
     &AgentData::spawnUnitID,
     &AgentData::spawnCount,
     &AgentData::spawnLevelOffset},
    {{StatTypes::SPAWN_SPAWN_ID, StatTypes::SPAWN_SPAWN_COUNT, StatTypes::SPAWN_SPAWN_LEVEL},
     &AgentData::spawnOnSpawnUnitID,
     &AgentData::spawnOnSpawnCount,
     &AgentData::spawnOnSpawnLevelOffset},
    {{StatTypes::DEATH_SPAWN_ID, StatTypes::DEATH_SPAWN_COUNT, StatTypes::DEATH_SPAWN_LEVEL},
     &AgentData::spawnOnDeathUnitID,
     &AgentData::spawnOnDeathCount,
     &AgentData::spawnOnDeathLevelOffset},
    // Units that a unit's program sends out, such as a thrown stone. The card's stats don't list them.
    {{}, &AgentData::spawnCustomUnitID, &AgentData::spawnCustomCount, &AgentData::spawnCustomLevelOffset},
    {{StatTypes::TRANSFORM_ID, StatTypes::TRANSFORM_DURATION, StatTypes::TRANSFORM_LEVEL},
     &AgentData::transformationIDs,
     nullptr,
     &AgentData::transformationLevelOffset},
};

// The ways in which a unit gets children. The units into which it transforms its foes aren't among them.
constexpr std::span<const Brood> CHILD_BROODS(BROODS, 3);
constexpr std::span<const Brood> SENT_BROODS(BROODS + 3, 1);

const Brood* BroodOf(StatTypes type)
{
    for (const Brood& brood : BROODS)
        if (std::ranges::count(brood.stats, type) > 0)
            return &brood;
    return nullptr;
}

// Making a provider copies the game data's tables, so one provider is kept until the game data changes.
std::shared_ptr<const Tzor::Simulation::IGameDataProvider> ProviderForScreens()
{
    using namespace Tzor::Client;
    static std::weak_ptr<const Gamedata::GamedataWrapper> madeOf;
    static std::shared_ptr<const Tzor::Simulation::IGameDataProvider> provider;
    const auto data = Gamedata::CurrentGamedata();
    if (!data)
        return nullptr;
    if (madeOf.lock() != data) {
        madeOf = data;
        provider = std::make_shared<Gamedata::AISystemClientGameDataProvider>(
            *data, Tzor::Client::Neighbour<IDownloads>().Version());
    }
    return provider;
}

} // namespace

CardUnits::CardUnits()
    : provider(ProviderForScreens()), cache(provider ? Tzor::Simulation::GameDataCache::For(*provider) : nullptr)
{
}

CardUnits::CardData CardUnits::Of(const CardModelPtr& card, int level) const
{
    return provider ? CardData(*provider, card, level) : CardData();
}

AgentDataPtr CardUnits::Create(const AgentData& parent, const std::string& unitId, int level) const
{
    return provider ? cache->CreateAgent(*provider, parent.cardID, level, unitId) : nullptr;
}

CardUnits::Units CardUnits::WithChildren(const CardData& data) const
{
    Units units = data.GetAgentDatas();
    std::vector<std::vector<std::string>> lineages; // for each unit, the ids of its ancestors, then its own
    for (const auto& unit : data.units)
        lineages.push_back({unit.model->id});

    const auto append = [&](size_t index, std::span<const Brood> broods) {
        const AgentDataPtr parent = units[index];
        const std::vector<std::string> lineage = lineages[index];
        if (std::ranges::count(lineage, lineage.back()) > 1)
            return;
        for (const Brood& brood : broods)
            for (const std::string& id : *parent.*brood.ids)
                if (AgentDataPtr child = Create(*parent, id, parent->level + *parent.*brood.levelOffset)) {
                    units.push_back(std::move(child));
                    lineages.emplace_back(lineage).push_back(id);
                }
    };
    size_t asked = 0;
    for (size_t sender = 0; sender < units.size(); ++sender) {
        while (asked < units.size())
            append(asked++, CHILD_BROODS);
        append(sender, SENT_BROODS);
    }
    return units;
}

CardUnits::Units CardUnits::GetChildrenAgentDatas(StatTypes type, const AgentData& parent) const
{
    const Brood* brood = BroodOf(type);
    if (!provider || !brood || (type != brood->stats[2] && type != StatTypes::TRANSFORM_DURATION))
        return {};
    const int offset = parent.*brood->levelOffset;
    return cache->CreateMultiplesOfAgents(*provider, parent.cardID, offset == -1 ? 1 : parent.level + offset,
                                          parent.*brood->ids,
                                          brood->counts ? parent.*brood->counts : std::vector<int>());
}

// Makes a new unit of the next level if possible. This unit's stats were rounded when they were raised to its level;
// raising them further would round again, and might show a number that the upgrade doesn't give.
AgentData CardUnits::AtNextLevel(const AgentData& unit) const
{
    if (const AgentDataPtr next = Create(unit, unit.dataID, unit.level + 1))
        return *next;
    AgentData grown = unit;
    Tzor::Simulation::AgentUtility::GetDeltaLevelAgentData(grown, 1);
    return grown;
}

const std::vector<std::string>& CardUnits::IdsFor(StatTypes type, const AgentData& parent)
{
    static const std::vector<std::string> none;
    const Brood* brood = BroodOf(type);
    return brood ? parent.*brood->ids : none;
}

} // namespace Krel::UI
