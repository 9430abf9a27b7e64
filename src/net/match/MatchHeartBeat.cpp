/*
 * Watches two signs of a silent server: heartbeats 5 seconds apart, and plays still unconfirmed
 * after 3 seconds. Both end in UpdateServerSilence, which joins them into one flag and broadcasts
 * when it flips. Stop raises the match number, so that answers and time limits left over from an
 * ended match can't raise the flag.
 */
#include "net/match/MatchHeartBeat.h"

#include "foundation/events/GameEventsManager.h"
#include "foundation/log/DebugChannels.h"
#include "net/requests/Endpoints.h"

namespace Tzor::Client {

namespace {

constexpr double HEARTBEAT_SECONDS = 5;
constexpr int LOST_HEARTBEATS = 2; // lost in a row until the server counts as silent; a single loss is normal
constexpr double CONFIRMATION_SECONDS = 3;

} // namespace

void MatchHeartBeat::Start()
{
    missedHeartBeats = 0;
    BeatLater();
}

void MatchHeartBeat::Stop()
{
    ++match;
    nextHeartBeat.Stop();
    isHeartBeatLost = false;
    latePlays.clear();
    UpdateServerSilence();
}

void MatchHeartBeat::BeatLater()
{
    nextHeartBeat.Start(HEARTBEAT_SECONDS, [this] {
        Beat();
        BeatLater();
    });
}

void MatchHeartBeat::Beat()
{
    // Counted as missed in advance and set back to 0 by an answer: if the beats at 5 and 10 s both
    // fail, the second error finds 2.
    ++missedHeartBeats;
    SendForReply(Endpoints::MATCH_HEARTBEAT, {}, [this, of = match](const Error& error, const auto& reply) {
        if (!error) {
            missedHeartBeats = 0;
            heartBeatResponseTime = reply.processingTimeMs;
        }
        isHeartBeatLost = of == match && missedHeartBeats >= LOST_HEARTBEATS;
        UpdateServerSilence();
    });
}

std::function<void()> MatchHeartBeat::ExpectConfirmation()
{
    const auto limit = std::make_shared<DelayedCall>();
    const auto setLate = [this, self = shared_from_this(), play = ++playsSent, of = match](bool isLate) {
        // A limit that runs out after Stop takes the erase branch, so the ended match leaves no
        // late play behind.
        if (isLate && of == match)
            latePlays.insert(play);
        else
            latePlays.erase(play);
        UpdateServerSilence();
    };
    limit->Start(CONFIRMATION_SECONDS, [setLate] { setLate(true); });
    return [limit, setLate] {
        limit->Stop();
        setLate(false);
    };
}

void MatchHeartBeat::UpdateServerSilence()
{
    const bool isSilent = isHeartBeatLost || !latePlays.empty();
    if (isSilent == std::exchange(isServerSilent, isSilent))
        return;
    Debug::LogError(isSilent ? "the server is silent" : "the server answers again", Trevane::DebugChannel::PVP);
    Trevane::GameEventsManager::Instance().BroadcastMessage(SERVER_SILENCE);
}

} // namespace Tzor::Client
