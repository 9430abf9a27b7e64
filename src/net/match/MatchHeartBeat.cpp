// How KrelPVPService notices during a match that the server has fallen silent.

#include "foundation/events/GameEventsManager.h"
#include "foundation/log/DebugChannels.h"
#include "net/match/KrelPVPService.h"
#include "net/requests/Endpoints.h"

namespace Tzor::Client {

namespace {

constexpr double HEARTBEAT_SECONDS = 5;
constexpr int LOST_HEARTBEATS = 2; // one may be lost on a good connection, too
constexpr double CONFIRMATION_SECONDS = 3;

} // namespace

void KrelPVPService::StartHeartBeats()
{
    nextHeartBeat.Start(HEARTBEAT_SECONDS, [this] {
        MatchHeartBeat();
        StartHeartBeats();
    });
}

void KrelPVPService::MatchHeartBeat()
{
    ++missedHeartBeats;
    SendForReply(Endpoints::MATCH_HEARTBEAT, {}, [this, number = search](const Error& error, const auto& reply) {
        if (!error) {
            missedHeartBeats = 0;
            heartBeatResponseTime = reply.processingTimeMs;
        }
        current.isHeartBeatLost = number == search && missedHeartBeats >= LOST_HEARTBEATS;
        UpdateServerSilence();
    });
}

// Begins the wait for a play's confirmation. What this returns ends it.
std::function<void()> KrelPVPService::ExpectConfirmation()
{
    const auto limit = std::make_shared<Deadline>();
    const auto setLate = [this, play = ++playsSent, of = MatchId()](bool isLate) {
        if (isLate && IsCurrentMatch(of))
            current.latePlays.insert(play);
        else
            current.latePlays.erase(play);
        UpdateServerSilence();
    };
    limit->Start(CONFIRMATION_SECONDS, [setLate] { setLate(true); });
    return [limit, setLate] {
        limit->Stop();
        setLate(false);
    };
}

void KrelPVPService::UpdateServerSilence()
{
    const bool isSilent = current.match && !current.isOver && (current.isHeartBeatLost || !current.latePlays.empty());
    if (isSilent == std::exchange(isServerSilent, isSilent))
        return;
    Debug::LogError(isSilent ? "the server is silent" : "the server answers again", Trevane::DebugChannel::PVP);
    Trevane::GameEventsManager::Instance().BroadcastMessage(SERVER_SILENCE);
}

} // namespace Tzor::Client
