#include "net/match/PlaysAgainstBot.h"

#include "foundation/events/MainThreadManager.h"
#include "foundation/storage/StoredRecord.h"
#include "net/client/ClientHooks.h"
#include "net/client/ClientManager.h"
#include "net/match/KrelPVPService.h"
#include "net/requests/Endpoints.h"

namespace Tzor::Client {

namespace {

constexpr char UNREPORTED_PLAYS[] = "unreported_plays";
constexpr double RETRY_SECONDS = 2;

std::vector<Model::KrelMatchAction> ReadPlays()
{
    return Trevane::ReadStored<std::vector<Model::KrelMatchAction>>(UNREPORTED_PLAYS);
}

void KeepPlays(const std::vector<Model::KrelMatchAction>& plays)
{
    if (plays.empty())
        Engine::Preferences::Instance().DeleteKey(UNREPORTED_PLAYS);
    else
        Trevane::WriteStored(UNREPORTED_PLAYS, plays);
}

} // namespace

PlaysAgainstBot::~PlaysAgainstBot()
{
    // Not called at once, since the next login is just making its services.
    for (auto& action : onPlaysReported)
        Trevane::MainThreadManager::Instance().QueueEvent(std::move(action));
}

void PlaysAgainstBot::ReportPlay(const Simulation::UseCardAISystemCommand& command)
{
    const Model::KrelMatchFoundResponse* match = ClientManager::Instance().Get<KrelPVPService>().CurrentMatch();
    if (match)
        Report({.matchId = match->matchId,
                .latency = static_cast<float>(Latency()),
                .command = std::make_shared<Simulation::UseCardAISystemCommand>(command)});
}

void PlaysAgainstBot::ReportLeaving(const std::string& trainingId)
{
    Report({.matchId = trainingId});
}

void PlaysAgainstBot::Report(const Model::KrelMatchAction& action)
{
    auto plays = ReadPlays();
    plays.push_back(action);
    KeepPlays(plays);
    ReportNextPlay();
}

void PlaysAgainstBot::ReportNextPlay()
{
    const auto plays = ReadPlays();
    if (isReportingPlay)
        return;
    if (plays.empty())
        return EndWait();
    isReportingPlay = true;
    const Model::KrelMatchAction& next = plays.front();
    Send(next.command ? Endpoints::REPORT_PLAY : Endpoints::REPORT_LEAVING, next, [this](const Error& error) {
        isReportingPlay = false;
        const bool isRefused = error && !error->retriable && error->statusCode != 0 &&
                               !ClientHooks::ActsOn(error->statusCode); // it handles errors unrelated to the play
        if (!error || isRefused) {
            auto others = ReadPlays();
            others.erase(others.begin());
            KeepPlays(others);
            ReportNextPlay();
        } else if (CurrentClient()) {
            nextReport.Start(RETRY_SECONDS, [this] { ReportNextPlay(); });
        } else { // the next login's PlaysAgainstBot sends the rest
            EndWait();
        }
    });
}

void PlaysAgainstBot::AfterReportedPlays(std::function<void()> action)
{
    onPlaysReported.push_back(std::move(action));
    longWait.Start(Client::SLOW_CONNECTION_THRESHOLD, [this] { longWaitSign.emplace(); });
    ReportNextPlay();
}

void PlaysAgainstBot::EndWait()
{
    longWait.Stop();
    longWaitSign.reset();
    for (const auto& action : std::exchange(onPlaysReported, {}))
        action();
}

} // namespace Tzor::Client
