#include "server/matches/MatchSimulation.h"

#include "data/simulation/MatchSetUp.h"

namespace Tzor::Server {

using Simulation::AISystem;

namespace {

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

} // namespace

Client::Model::MatchSimResult SimulateAgain(const ContentNetwork& content, const std::string& gameData,
                                            TickRange snapshots)
{
    const auto match = Client::Gamedata::CreateReplay(content.Gamedata(), content.Descriptor().version,
                                                      Json::Parse<Client::Model::KrelData>(gameData));
    Recorder recorder(snapshots);
    match->RegisterProfiler(recorder);
    while (Client::Gamedata::RunTick(*match))
        match->SnapshotAISystemProfile();
    recorder.result.gameData = gameData;
    recorder.result.lastTick = match->CurrentState().matchEndedTick;
    return std::move(recorder.result);
}

} // namespace Tzor::Server
