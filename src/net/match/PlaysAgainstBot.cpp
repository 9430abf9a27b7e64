#include "net/match/PlaysAgainstBot.h"

#include "foundation/ConstantWrapper.h"
#include "foundation/storage/StoredRecord.h"
#include "model/match/MatchAction.h"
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

void PlaysAgainstBot::ReportPlay(const Simulation::UseCardAISystemCommand& command)
{
    const Model::KrelMatchFoundResponse* match = ClientManager::Instance().Get<KrelPVPService>().CurrentMatch();
    if (!match)
        return;
    auto plays = ReadPlays();
    plays.push_back({.matchId = match->matchId,
                     .latency = static_cast<float>(Latency()),
                     .command = std::make_shared<Simulation::UseCardAISystemCommand>(command)});
    KeepPlays(plays);
    ReportNextPlay();
}

void PlaysAgainstBot::ReportNextPlay()
{
    const auto plays = ReadPlays();
    if (isReportingPlay)
        return;
    if (plays.empty()) {
        for (const auto& waiting : std::exchange(onPlaysReported, {}))
            waiting();
        return;
    }
    isReportingPlay = true;
    Send(
        Endpoints::REPORT_PLAY, plays.front(),
        [this](const Error& error, const Anything&) {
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
            } else { // another login has begun, and its PlaysAgainstBot sends the rest
                for (const auto& waiting : std::exchange(onPlaysReported, {}))
                    waiting();
            }
        },
        [](RequestBuilder& sent) { sent.Timeout(Gamedata::ConstantWrapper().GetSendActionTimeoutSeconds()); });
}

void PlaysAgainstBot::AfterReportedPlays(std::function<void()> action)
{
    onPlaysReported.push_back(std::move(action));
    ReportNextPlay();
}

} // namespace Tzor::Client
