/*
 * Replays recorded matches tick by tick and reports the first point at which they part. Two checks
 * start several replays and give them to FindDesync, which compares their digests and moves them
 * on in step. The third compares a single replay with what the server stored for each tick,
 * receiving its own snapshots through a profiler. Two players' records are also compared play by
 * play, before their replays start.
 */
#include "devtools/KrelMatchSimulator.h"

#include "data/simulation/MatchSetUp.h"
#include "devtools/MatchLog.h"
#include "devtools/PlayMatch.h"
#include "simulation/data/SplitText.h"
#include "json/Json.h"

#include <fmt/format.h>

#include <algorithm>
#include <list>
#include <tuple>
#include <utility>

namespace Krel {

using namespace Tzor::Simulation;
using Tzor::Client::Model::MatchSimResult;

namespace {

constexpr int DETERMINISM_RUNS = 3;

// Emotes are left out: they change nothing in the match, and each client records the tick in which it heard of them.
std::vector<UseCardAISystemCommand> SortedPlays(const KrelData& record)
{
    std::vector<UseCardAISystemCommand> plays;
    for (const AISystemCommand& command : record.serializedCommands.value_or(AISystemCommands()))
        if (const auto* play = std::get_if<std::shared_ptr<UseCardAISystemCommand>>(&command); play && *play)
            plays.push_back(**play);
    // Sorting by tick, slot and card makes equal plays meet at the same index, even if two records
    // list the plays of one tick in different orders.
    std::ranges::stable_sort(plays, {}, [](const auto& play) { return std::tuple(play.tick, play.slot, play.cardId); });
    return plays;
}

KrelMatchSimulator::Findings ComparePlays(const KrelData& dataP1, const KrelData& dataP2)
{
    KrelMatchSimulator::Findings findings;
    const auto playsP1 = SortedPlays(dataP1), playsP2 = SortedPlays(dataP2);
    if (playsP1.size() != playsP2.size())
        findings.push_back(fmt::format("Dsync! - Commands Don't Match {} {}", playsP1.size(), playsP2.size()));
    // Plays are paired by index, so one that is missing from a record shifts the pairs after it
    // and can cause a finding for many of them.
    for (size_t i = 0; i < std::min(playsP1.size(), playsP2.size()); ++i) {
        const auto &a = playsP1[i], &b = playsP2[i];
        if (a.cardId != b.cardId || a.tick != b.tick)
            findings.push_back(
                fmt::format("Dsync! - Cards Don't Match {} {}\n{:27}{} {}", a.cardId, a.tick, "", b.cardId, b.tick));
    }
    return findings;
}

// The first value in which two lines that describe all agents differ.
std::string CompareDescriptions(const std::string& client, const std::string& server)
{
    const auto ours = SplitText(client, ";"), theirs = SplitText(server, ";");
    const auto names = SplitText(AISystemSnapshotDescription::AGENT_VALUES, ";");
    for (size_t i = 0; i < std::max(ours.size(), theirs.size()); ++i) {
        const auto at = [i](const auto& values) { return i < values.size() ? values[i] : "nothing"; };
        if (at(ours) == at(theirs))
            continue;
        // Each agent fills a block with as many values as AGENT_VALUES has names, and the second
        // value of the block is used to name the agent. With 10 names, i = 23 is field 3 of the
        // third block, whose naming value is at 23 - 3 + 1 = 21.
        const size_t field = i % names.size();
        const size_t agentID = i - field + 1;
        // If the client's list ends before this agent, the server's list names it.
        const auto& named = agentID < ours.size() ? ours : theirs;
        return fmt::format("{} {}; CLIENT: {}, SERVER: {}", agentID < named.size() ? named[agentID] : "", names[field],
                           at(ours), at(theirs));
    }
    return {};
}

class ServerComparison : public AISystem::IAISystemProfiler
{
public:
    explicit ServerComparison(const MatchSimResult& server) : server(server) {}

    bool ShouldTakeSnapshot(int) override { return true; }
    // Despite its name, snapshotMD5 is handled as text made of values: if it differs from the
    // server's, both are split to find the first value that differs.
    void PublishSnapshot(const AISystemSnapshotDescription& description, int tick) override
    {
        const auto hash = server.hashes.find(tick);
        if (hash == server.hashes.end())
            finding = fmt::format("DESYNC AT TICK {}; the server has no such tick", tick);
        else if (hash->second != description.snapshotMD5)
            finding =
                fmt::format("DESYNC AT TICK {}; {}", tick, CompareDescriptions(description.snapshotMD5, hash->second));
    }
    void CommandAdded(const AISystemCommand&) override {}

    std::string finding;

private:
    const MatchSimResult& server;
};

} // namespace

KrelData ReadRecord(const std::string& text)
{
    KrelData record = Json::Parse<KrelData>(text);
    if (!record.serializedCommands || record.serializedCommands->empty())
        throw Json::Error("holds no commands of a match");
    return record;
}

KrelData RecordOfOpponent(KrelData record)
{
    record.clientSlot = record.clientSlot == 1 ? 0 : 1;
    std::swap(record.player, record.opponent);
    return record;
}

// Needs at least one run. The window limits the comparison, not the replay: with 100 to 200, the
// ticks before 100 are played without comparing, and the loop ends when the first run stands at
// 201.
std::string KrelMatchSimulator::FindDesync(Runs runs, TickWindow window)
{
    const AISystem& first = *runs.front();
    bool goesOn = true;
    while (goesOn && first.TotalTicks() <= window.last) {
        if (first.TotalTicks() >= window.first)
            for (const auto& other : runs.subspan(1))
                if (other->Digest() != first.Digest())
                    return fmt::format("Dsync at {} - {}", first.TotalTicks(),
                                       AISystem::FirstDifference(first.CreateSnapshot(), other->CreateSnapshot()));
        goesOn = false;
        // The |= calls RunTick for every run; a short-circuiting || would leave later runs a tick
        // behind and so create a difference. The loop goes on while at least one match does.
        for (const auto& run : runs)
            goesOn |= Tzor::Client::Gamedata::RunTick(*run);
    }
    return {};
}

KrelMatchSimulator::Findings KrelMatchSimulator::TestDeterminism(const KrelData& record) const
{
    std::vector<std::unique_ptr<AISystem>> runs;
    for (int i = 0; i < DETERMINISM_RUNS; ++i)
        runs.push_back(StartReplay(data, record));
    const std::string desync = FindDesync(runs, {});
    return desync.empty() ? Findings() : Findings{desync};
}

KrelMatchSimulator::Findings KrelMatchSimulator::SimulateMatch(const KrelData& dataP1, const KrelData& dataP2,
                                                               TickWindow window,
                                                               const std::filesystem::path& logFolder) const
{
    Findings findings = ComparePlays(dataP1, dataP2);
    const std::unique_ptr<AISystem> runs[] = {StartReplay(data, dataP1), StartReplay(data, dataP2)};
    // A list, because a MatchLog registers itself by reference and can't be copied or moved. It is
    // declared after runs so that the logs are destroyed first and unregister from matches that
    // still exist.
    std::list<MatchLog> logs;
    if (!logFolder.empty())
        for (const auto& run : runs)
            logs.emplace_back(*run);
    if (std::string desync = FindDesync(runs, window); !desync.empty())
        findings.push_back(std::move(desync));
    for (const MatchLog& log : logs)
        log.Save(logFolder);
    return findings;
}

KrelMatchSimulator::Findings KrelMatchSimulator::SimulateWithServerData(const MatchSimResult& server) const
{
    const auto match = StartReplay(data, ReadRecord(server.gameData));
    ServerComparison comparison(server);
    match->RegisterProfiler(comparison);
    // The finding is tested first, so no tick runs after the first difference and no later one
    // replaces it.
    while (comparison.finding.empty() && Tzor::Client::Gamedata::RunTick(*match))
        match->SnapshotAISystemProfile();
    if (!comparison.finding.empty())
        return {comparison.finding};
    // Catches a replay that ends too early: 2990 ticks against 3000 hashes is a finding. The
    // opposite case shows up in PublishSnapshot, as a tick that the server doesn't have.
    if (match->TotalTicks() < static_cast<int>(server.hashes.size()))
        return {fmt::format("Dsync - Server has more ticks to evaluate {} vs {}", server.hashes.size(),
                            match->TotalTicks())};
    return {};
}

} // namespace Krel
