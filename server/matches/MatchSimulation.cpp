#include "server/matches/MatchSimulation.h"

#include "data/gamedata/Tables.h"
#include "data/simulation/MatchSetUp.h"

namespace Tzor::Server {

using Simulation::AISystem;

namespace {

class Recorder : public AISystem::IAISystemProfiler
{
public:
    explicit Recorder(TickRange range) : range(range) {}

    bool ShouldTakeSnapshot(int tick) override { return tick >= range.first && tick <= range.last; }
    void PublishSnapshot(const Simulation::AISystemSnapshotDescription& description, int tick) override
    {
        snapshots[tick] = Json::Write(description);
    }
    void CommandAdded(const Simulation::AISystemCommand&) override {}

    std::map<int, Json::Value> snapshots; // by tick

private:
    const TickRange range;
};

// The match before its first tick, as both clients set it up.
std::unique_ptr<AISystem> SetUp(const ContentNetwork& content, const Match& match)
{
    using namespace Client::Gamedata;
    const BattleModesData* mode = FindByPK(content.Gamedata().battleModes, match.mode);
    auto set = CreateMatch(content.Gamedata(), content.Descriptor().version,
                           {.gameType = Model::GameTypes::PVP,
                            .battleMode = match.mode,
                            .matchId = match.id,
                            .player = match.sides[0].info,
                            .opponent = match.sides[1].info},
                           0);
    for (const MatchSide& side : match.sides) {
        const Model::UserCards& towers = side.info.towers;
        const int level = towers.size() > 1 && towers.front() ? towers.front()->level : 0;
        AddTowers(*set, side.info.slot, towers, GetOverrideLevelForRarity(mode, level, TOWER_RARITY));
    }
    return set;
}

} // namespace

Client::Model::MatchSimResult SimulateAgain(const ContentNetwork& content, const std::string& gameData,
                                            TickRange snapshots)
{
    const auto match = Client::Gamedata::CreateReplay(content.Gamedata(), content.Descriptor().version,
                                                      Json::Parse<Client::Model::KrelData>(gameData));
    Recorder recorder(snapshots);
    match->RegisterProfiler(recorder);
    Client::Model::MatchSimResult result{.gameData = gameData};
    while (Client::Gamedata::RunTick(*match)) {
        result.hashes[match->TotalTicks()] = match->DescribeAgents();
        match->SnapshotAISystemProfile();
    }
    result.snapshots = std::move(recorder.snapshots);
    result.lastTick = match->CurrentState().matchEndedTick;
    return result;
}

std::optional<Ending> FindEnding(const ContentNetwork& content, const Match& match, int tick)
{
    const auto again = SetUp(content, match);
    again->LoadSerializedCommands(Json::Copy(Simulation::AISystemCommands(match.plays.begin(), match.plays.end())));
    while (again->TotalTicks() < tick && Client::Gamedata::RunTick(*again))
        ;
    if (!again->MatchOver())
        return {};
    return Ending{{again->Score(0), again->Score(1)}, again->CurrentState().matchEndedTick};
}

TowerCommands MakeTowers(const ContentNetwork& content, const Match& match)
{
    TowerCommands towers;
    const auto set = SetUp(content, match);
    for (const auto& command : set->GetSerializedCommands())
        if (const auto* tower = std::get_if<TowerCommands::value_type>(&command))
            towers.push_back(*tower);
    return towers;
}

} // namespace Tzor::Server
