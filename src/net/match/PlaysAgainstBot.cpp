#include "net/match/PlaysAgainstBot.h"

#include "foundation/events/MainThreadManager.h"
#include "foundation/storage/StoredRecord.h"
#include "net/client/ClientManager.h"
#include "net/match/KrelPVPService.h"
#include "net/requests/Endpoints.h"

namespace Tzor::Client {

namespace {

constexpr double RETRY_SECONDS = 2;

// Another player may log in on this device before these plays are reported.
std::string UnreportedPlaysKey()
{
    return "unreported_plays_" + ClientManager::Instance().Session().playerId;
}

std::vector<Model::KrelMatchAction> ReadPlays()
{
    return Trevane::ReadStored<std::vector<Model::KrelMatchAction>>(UnreportedPlaysKey());
}

void KeepPlays(const std::vector<Model::KrelMatchAction>& plays)
{
    if (plays.empty())
        Engine::Preferences::Instance().DeleteKey(UnreportedPlaysKey());
    else
        Trevane::WriteStored(UnreportedPlaysKey(), plays);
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
    Plays plays = ReadPlays();
    plays.push_back(action);
    KeepPlays(plays);
    if (!isReporting)
        SendStoredPlays();
}

// What was sent over the last socket may not have arrived.
void PlaysAgainstBot::OnConnected()
{
    if (isReporting)
        SendStoredPlays();
}

void PlaysAgainstBot::SendStoredPlays()
{
    if (const Plays plays = ReadPlays(); !plays.empty())
        SendPlays(plays, 1);
    else
        EndWait();
}

void PlaysAgainstBot::SendPlays(const Plays& plays, int attempt)
{
    isReporting = true;
    nextAttempt.Stop();
    const auto isCurrent = [this, number = ++lastAttempt] { return number == lastAttempt; };
    const auto unconfirmed = std::make_shared<size_t>(plays.size());
    for (const Model::KrelMatchAction& play : plays)
        SendOnce(play.command ? Endpoints::REPORT_PLAY : Endpoints::REPORT_LEAVING, play,
                 [=, this, count = plays.size()](const Error& error) {
                     if (!error && --*unconfirmed == 0 && isCurrent())
                         ForgetPlays(count);
                 });
    Send(
        Endpoints::HEARTBEAT, {},
        [=, this](const Error& error, const auto&) {
            if (!isCurrent())
                return;
            const auto connection = CurrentClient();
            if (!connection) // the next login's PlaysAgainstBot sends the rest
                EndWait();
            else if (error && (error->statusCode < 0 || !connection->IsSocketOpen())) // the line is lost
                nextAttempt.Start(RETRY_SECONDS, [this] { SendStoredPlays(); });
            else if (attempt < Client::MAX_ATTEMPTS)
                SendPlays(plays, attempt + 1);
            else
                ForgetPlays(plays.size());
        },
        // By ForceNonFatalRequest, a missing answer has a status below 0, which no server's error has.
        [](RequestBuilder& request) { request.Background().ForceSocket().ForceNonFatalRequest().MaxAttempts(1); });
}

// Goes on with those that have been made since the first `count` were sent.
void PlaysAgainstBot::ForgetPlays(size_t count)
{
    ++lastAttempt;
    const Plays plays = ReadPlays();
    KeepPlays({plays.begin() + std::min(std::ssize(plays), std::ptrdiff_t(count)), plays.end()});
    SendStoredPlays();
}

void PlaysAgainstBot::AfterReportedPlays(std::function<void()> action)
{
    onPlaysReported.push_back(std::move(action));
    longWait.Start(Client::SLOW_CONNECTION_THRESHOLD, [this] { longWaitSign.emplace(); });
    if (!isReporting)
        SendStoredPlays();
}

void PlaysAgainstBot::EndWait()
{
    isReporting = false;
    longWait.Stop();
    longWaitSign.reset();
    for (const auto& action : std::exchange(onPlaysReported, {}))
        action();
}

} // namespace Tzor::Client
