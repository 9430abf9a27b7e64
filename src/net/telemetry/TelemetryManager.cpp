/*
 * Builds small events and hands them to the session service by one of two ways. Send drops an
 * event unless the game data is loaded and its telemetry table has entries, while SendOpen makes
 * no such check and serves the debug traces. Each report packs its details into the event's single
 * `object` text, as a plain number, an id or JSON. The two performance reports also keep a flag
 * each, so that they go out once.
 */
#include "net/telemetry/TelemetryManager.h"

#include "engine/Port.h"
#include "engine/ports/Device.h"
#include "foundation/CurrentGamedata.h"
#include "model/gamedata/GamedataWrapper.h"
#include "net/client/BuildInfo.h"
#include "net/client/ClientManager.h"
#include "net/services/SessionService.h"
#include "json/Json.h"

namespace Tzor::Client {

using Model::AnalyticsEvent;

TelemetryManager& TelemetryManager::Instance()
{
    static TelemetryManager instance;
    return instance;
}

bool TelemetryManager::Send(const AnalyticsEvent& event)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    if (!gamedata || gamedata->telemetry.items.empty())
        return false;
    ClientManager::Instance().Get<SessionService>().SendAnalytics(event);
    return true;
}

void TelemetryManager::SendOpen(const AnalyticsEvent& event)
{
    ClientManager::Instance().Get<SessionService>().SendOpenAnalytics(event);
}

void TelemetryManager::ButtonPressed(const std::string& label)
{
    if (!label.empty())
        Send({.eventType = "button", .userId = {}, .object = label});
}

void TelemetryManager::ReportLowFramerate(float fps, const std::string& graphicsProfile)
{
    // The comma is there only with a profile: 24.5 and "low" give "24.5,low", while 24.5 alone
    // gives "24.5".
    const std::string separator = graphicsProfile.empty() ? "" : ",";
    // The flag takes the result of Send, so a report that is dropped before the game data is
    // loaded doesn't use up the only one; the next call tries again.
    if (!fpsTriggered)
        fpsTriggered = Send(
            {.eventType = "LOW_FPS", .userId = {}, .object = fmt::format("{}{}{}", fps, separator, graphicsProfile)});
}

void TelemetryManager::ReportLowCPU(double delay)
{
    if (!cpuTriggered)
        cpuTriggered = Send({.eventType = "LOW_CPU", .userId = {}, .object = fmt::format("{}", delay)});
}

void TelemetryManager::ReportRestoreSnapshot(int tick)
{
    Send({.eventType = "RESTORE_SNAPSHOT", .userId = {}, .object = std::to_string(tick)});
}

void TelemetryManager::ReportShortMana(const std::string& matchId)
{
    Send({.eventType = "SHORT_MANA", .userId = {}, .object = matchId});
}

void TelemetryManager::ReportMissedCommand()
{
    Send({.eventType = "MISSED_COMMAND", .userId = {}, .object = {}});
}

void TelemetryManager::ReportLateCommand(int ticks)
{
    Send({.eventType = "LATE_COMMAND", .userId = {}, .object = std::to_string(ticks)});
}

void TelemetryManager::ReportStartTimeDesync(const std::string& matchId, double clientTime, double serverTime)
{
    // Three values have to fit into one text field, so they travel as JSON.
    Send({.eventType = "STARTTIME_DESYNC",
          .userId = {},
          .object = Json::WriteText(Model::StartTimeDesync{matchId, clientTime, serverTime})});
}

void TelemetryManager::ReportDebugEvent(const std::string& eventType, const std::string& className,
                                        const std::string& method, const std::string& data)
{
    const auto& client = ClientManager::Instance();
    // There is no user before the login. The id then ends in "_undefined", and the device id in
    // front of it still tells the traces of different devices apart.
    const std::string userId = client.User() ? client.User()->id.value_or("") : "undefined";
    const Model::DebugAnalyticsEventData details{
        .className = className,
        .method = method,
        .data = data,
        .build = std::to_string(BuildInfo::CL),
        .timestamp = static_cast<int64_t>(client.ServerTime().GetUTCTimeMilliseconds())};
    SendOpen({.eventType = eventType,
              .userId = Engine::Port<Engine::Device>::Get().Id() + "_" + userId,
              .object = Json::WriteText(details)});
}

} // namespace Tzor::Client
