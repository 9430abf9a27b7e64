#include "net/match/PlaysAgainstBot.h"

#include "engine/Log.h"
#include "engine/device/Preferences.h"
#include "foundation/ConstantWrapper.h"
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
    const std::string text = Engine::Preferences::Instance().GetString(UNREPORTED_PLAYS);
    if (text.empty())
        return {};
    try {
        return Json::Parse<std::vector<Model::KrelMatchAction>>(text);
    } catch (const Json::Error& error) {
        Engine::LogWarning("the plays of the last match can't be read: {}", error.what());
        return {};
    }
}

void KeepPlays(const std::vector<Model::KrelMatchAction>& plays)
{
    if (plays.empty())
        Engine::Preferences::Instance().DeleteKey(UNREPORTED_PLAYS);
    else
        Engine::Preferences::Instance().SetString(UNREPORTED_PLAYS, Json::WriteText(plays));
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
                                   !ClientHooks::ActsOn(error->statusCode); // which says nothing of the play
            if (!error || isRefused) {
                auto others = ReadPlays();
                others.erase(others.begin());
                KeepPlays(others);
                ReportNextPlay();
            } else if (CurrentClient()) {
                nextReport.Start(RETRY_SECONDS, [this] { ReportNextPlay(); });
            } else { // another login has begun, whose service goes on with this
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
