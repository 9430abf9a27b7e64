#include "server/matches/MatchSimulation.h"

#include "data/simulation/AISystemClientGameDataProvider.h"
#include "model/match/KrelData.h"
#include "simulation/AISystem.h"

namespace Tzor::Server {

using Client::Gamedata::AISystemClientGameDataProvider;
using Client::Gamedata::DataBattleMode;
using Simulation::AISystem;

namespace {

constexpr int MAX_TICKS = 15'000; // more than any mode allows

class Recorder : public AISystem::IAISystemProfiler
{
public:
    explicit Recorder(TickRange range) : range(range) {}

    bool ShouldTakeSnapshot(int) override { return true; }
    void PublishSnapshot(const Simulation::AISystemSnapshotDescription& description, int tick) override
    {
        result.hashes[tick] = description.snapshotMD5;
        if (tick >= range.first && tick <= range.last)
            result.snapshots[tick] = Json::Write(description);
    }
    void CommandAdded(const Simulation::AISystemCommand&) override {}

    Client::Model::MatchSimResult result;

private:
    const TickRange range;
};

std::vector<Simulation::AICardLevel> CardLevels(const Client::Model::UserCards& cards)
{
    std::vector<Simulation::AICardLevel> levels;
    for (const auto& card : cards)
        if (card)
            levels.push_back({card->id, card->level});
    return levels;
}

} // namespace

Client::Model::MatchSimResult SimulateAgain(const ContentNetwork& content, const std::string& gameData,
                                            TickRange snapshots)
{
    const auto record = Json::Parse<Client::Model::KrelData>(gameData);
    const auto provider = std::make_shared<AISystemClientGameDataProvider>(
        content.Gamedata(), content.Descriptor().version, record.battleMode);
    const bool isLesson = record.battleMode == DataBattleMode::FTE;
    AISystem match(provider, true, false, record.matchId, isLesson);
    match.SetLocalPriority(record.clientSlot == 1);
    match.AddCardsForSlot(match.LocalPriority(), CardLevels(record.player.cards), CardLevels(record.player.specials),
                          !isLesson);
    match.AddCardsForSlot(1 - match.LocalPriority(), CardLevels(record.opponent.cards),
                          CardLevels(record.opponent.specials), !isLesson);
    match.LoadSerializedCommands(record.serializedCommands.value_or(Simulation::AISystemCommands()));

    Recorder recorder(snapshots);
    match.RegisterProfiler(recorder);
    while (match.SetUpError().empty() && !match.MatchOver() && match.TotalTicks() < MAX_TICKS) {
        match.Tick();
        match.LateTick();
        match.SnapshotAISystemProfile();
    }
    recorder.result.gameData = gameData;
    recorder.result.lastTick = match.TotalTicks();
    return std::move(recorder.result);
}

} // namespace Tzor::Server
