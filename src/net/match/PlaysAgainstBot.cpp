/*
 * Stores a player's plays under the player's id and sends them until the server has taken them. A
 * round in SendPlays sends the stored plays and then a heartbeat, whose answer marks the round's
 * end; plays acknowledged by then are gone from storage, and the rest go into the next round. When
 * storage is empty, EndWait runs the actions that AfterReportedPlays collected, such as the
 * question for a running match.
 */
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
    // With MAX_ATTEMPTS at 3, this gives 3 rounds when idle and 4 during a round.
    roundsLeft = Client::MAX_ATTEMPTS + (isReporting ? 1 : 0); // the present round goes without this play
    if (!isReporting)
        SendPlays();
}

// What was sent over the last socket may not have arrived.
void PlaysAgainstBot::OnConnected()
{
    if (isReporting)
        SendPlays();
}

void PlaysAgainstBot::SendPlays()
{
    nextRound.Stop();
    const Plays plays = ReadPlays();
    if (plays.empty())
        return EndWait();
    isReporting = true;
    for (const Model::KrelMatchAction& play : plays)
        SendOnce(play.command ? Endpoints::REPORT_PLAY : Endpoints::REPORT_LEAVING, play,
                 [=, this](const Error& error) {
                     if (!error)
                         ForgetPlay(play);
                 });
    Send(
        Endpoints::HEARTBEAT, {},
        [=, this, round = ++lastRound](const Error& error, const auto&) {
            // Another SendPlays has begun a newer round, from OnConnected for instance, and its
            // heartbeat decides.
            if (round != lastRound)
                return;
            const auto connection = CurrentClient();
            if (!connection) // the next login's PlaysAgainstBot sends the rest
                return EndWait();
            // A lost line costs no round: the plays are sent again after 2 s with roundsLeft
            // unchanged.
            if (error && (error->statusCode < 0 || !connection->IsSocketOpen())) // the line is lost
                return nextRound.Start(RETRY_SECONDS, [this] { SendPlays(); });
            // After the last round the plays left are discarded, or the actions in onPlaysReported
            // could wait for ever.
            if (--roundsLeft == 0)
                KeepPlays({});
            SendPlays();
        },
        // By ForceNonFatalRequest, a missing answer has a status below 0, which no server's error has.
        [](RequestBuilder& request) { request.Background().ForceSocket().ForceNonFatalRequest().MaxAttempts(1); });
}

void PlaysAgainstBot::ForgetPlay(const Model::KrelMatchAction& play)
{
    // Read afresh, since Report may have stored more plays after the round began.
    Plays plays = ReadPlays();
    std::erase_if(plays, [&](const auto& other) { return Json::Equal(other, play); });
    KeepPlays(plays);
    if (plays.empty())
        EndWait();
}

void PlaysAgainstBot::AfterReportedPlays(std::function<void()> action)
{
    onPlaysReported.push_back(std::move(action));
    longWait.Start(Client::SLOW_CONNECTION_THRESHOLD, [this] { longWaitSign.emplace(); });
    if (!isReporting)
        SendPlays();
}

void PlaysAgainstBot::EndWait()
{
    isReporting = false;
    longWait.Stop();
    longWaitSign.reset();
    // The list is emptied first, so an action that calls AfterReportedPlays adds to a new list,
    // not to the one being walked. isReporting is already false, so that call can start a round.
    for (const auto& action : std::exchange(onPlaysReported, {}))
        action();
}

} // namespace Tzor::Client
