#include "server/matches/MatchSimulation.h"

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

} // namespace Tzor::Server
