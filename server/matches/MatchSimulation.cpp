/*
 * Builds the simulation of a match from its stored data, and runs it again to find its ending or
 * to describe it tick by tick. DescribeStart makes the data from which the match is set up. Rerun
 * copies its input once; each of its calls then sets up a fresh MatchRun and runs that from the
 * first tick, so the calls don't affect one another.
 */
#include "server/matches/MatchSimulation.h"

#include "data/gamedata/Leagues.h"
#include "data/gamedata/TableLookup.h"
#include "data/simulation/MatchSetUp.h"
#include "server/matches/MatchRun.h"

namespace Tzor::Server {

using Client::Gamedata::GamedataWrapper;
using Simulation::AISystem;

namespace {

constexpr size_t MAX_DESCRIPTION = 15 << 20; // bytes; a client's socket takes messages of up to 16 MB

// Keeps the snapshots of a range of ticks. Describe adds the size of its digests to `bytes` too,
// so both share one limit.
class Recorder : public AISystem::IAISystemProfiler
{
public:
    explicit Recorder(TickRange range) : range(range) {}

    bool ShouldTakeSnapshot(int tick) override
    {
        // The size is tested before an entry is added, so the last one may pass the limit: at
        // 15,700,000 bytes a snapshot of 200,000 still goes in, and none after it.
        return tick >= range.first && tick <= range.last && bytes < MAX_DESCRIPTION;
    }
    void PublishSnapshot(const Simulation::AISystemSnapshotDescription& description, int tick) override
    {
        bytes += Json::ToText(snapshots[tick] = Json::Write(description)).size();
    }
    void CommandAdded(const Simulation::AISystemCommand&) override {}

    std::map<int, Json::Value> snapshots; // by tick
    size_t bytes = 0;                     // of the whole description

private:
    const TickRange range;
};

std::unique_ptr<AISystem> SetUp(const GamedataWrapper& gamedata, const std::string& version, const Match& match,
                                Model::KrelData start)
{
    using namespace Client::Gamedata;
    // DescribeStart marks the data as a replay, but this match is to be played. Only this copy
    // changes, so the caller's record remains a replay.
    start.gameType = match.HasBot() ? Model::GameTypes::PVE : Model::GameTypes::PVP;
    const BattleModesData* mode = FindByPK(gamedata.battleModes, match.mode);
    auto set = CreateMatch(gamedata, version, start, 0, match.wins);
    for (const MatchSide& side : match.sides)
        AddTowers(*set, side.info.slot, side.info.towers, GetTowerLevel(mode, side.info.towers));
    return set;
}

} // namespace

Model::KrelData DescribeStart(const ContentNetwork& content, const Match& match, int slot)
{
    const MatchSide& side = match.sides[slot];
    const auto* league = Client::Gamedata::GetLeagueByTrophies(content.Gamedata(), side.info.trophies);
    // A match without a level takes that of the league for this side's trophies. If there is no
    // league either, the level stays empty.
    return {.gameType = Model::GameTypes::REPLAY,
            .battleMode = match.mode,
            .levelId = match.levelId.empty() && league ? league->levelId : match.levelId,
            .matchId = match.id,
            .gamedataVersion = content.Descriptor().version,
            .clientSlot = slot,
            .player = side.info,
            .opponent = match.sides[1 - slot].info,
            .seed = match.seed,
            .isAsync = match.HasBot(),
            .oneTimeMatch = match.kind == MatchKind::TOURNAMENT};
}

std::unique_ptr<AISystem> SetUp(const ContentNetwork& content, const Match& match)
{
    return SetUp(content.Gamedata(), content.Descriptor().version, match, DescribeStart(content, match, 0));
}

TowerCommands MakeTowers(const ContentNetwork& content, const Match& match)
{
    TowerCommands towers;
    // Nothing needs to run, since the towers are already among the commands of a match that has
    // just been set up.
    const auto set = SetUp(content, match);
    for (const auto& command : set->GetSerializedCommands())
        if (const auto* tower = std::get_if<TowerCommands::value_type>(&command))
            towers.push_back(*tower);
    return towers;
}

// The shared pointer keeps the gamedata alive as long as the rerun, which doesn't read `content`
// again.
Rerun::Rerun(const ContentNetwork& content, const Match& match)
    : gamedata(content.SharedGamedata()), version(content.Descriptor().version), match(match),
      start(DescribeStart(content, match, 0))
{
}

std::optional<Ending> Rerun::FindEnding(int tick) const
{
    MatchRun run(SetUp(*gamedata, version, match, start));
    const AISystem& again = run.Simulation();
    while (again.TotalTicks() < tick && run.RunTick(match))
        ;
    // The loop also stops at the tick limit, so its end alone doesn't mean that the match is over.
    if (!again.MatchOver())
        return {};
    Ending ending{{again.Score(0), again.Score(1)}, again.CurrentState().matchEndedTick, run.Paid()};
    // Paid() has no plays of the bot, because RunTick passes over those stored for its slot. They
    // are taken from the simulation's commands and follow the player's, so the list needn't be in
    // order of ticks.
    for (const auto& command : again.GetSerializedCommands())
        if (const auto* play = std::get_if<PlayCommands::value_type>(&command);
            play && match.HasBot() && (*play)->slot == BOT_SLOT)
            ending.plays.push_back(*play);
    return ending;
}

Model::MatchSimResult Rerun::Describe(TickRange snapshots) const
{
    MatchRun run(SetUp(*gamedata, version, match, start));
    AISystem& again = run.Simulation();
    Recorder recorder(snapshots);
    again.RegisterProfiler(recorder);
    Model::MatchSimResult result;
    // The tick that ends the match gets neither digest nor snapshot, because RunTick then returns
    // false.
    while (run.RunTick(match)) {
        if (recorder.bytes < MAX_DESCRIPTION)
            recorder.bytes += (result.hashes[again.TotalTicks()] = again.DescribeAgents()).size();
        again.SnapshotAISystemProfile();
    }
    result.snapshots = std::move(recorder.snapshots);
    result.lastTick = again.CurrentState().matchEndedTick;
    Model::KrelData record = start;
    record.serializedCommands = again.GetSerializedCommands();
    result.gameData = Json::WriteText(record);
    return result;
}

} // namespace Tzor::Server
