#pragma once
// Notices when the server falls silent during a match against another player. KrelPVPService starts it with the battle,
// tells it of each play that waits for confirmation, and stops it with the match.

#include "foundation/time/DelayedCall.h"
#include "net/requests/Service.h"

#include <functional>
#include <set>

namespace Tzor::Client {

class MatchHeartBeat : public Service
{
public:
    using Service::Service;

    // Broadcast when IsServerSilent changes.
    static constexpr char SERVER_SILENCE[] = "SERVER_SILENCE";

    // True if two heartbeats in a row were lost, or if a play has waited too long for its confirmation.
    bool IsServerSilent() const { return isServerSilent; }

    int MissedHeartBeats() const { return missedHeartBeats; }
    bool HasSlowConnection() const { return heartBeatResponseTime > SLOW_CONNECTION_MS; }
    float HeartBeatResponseTime() const { return heartBeatResponseTime; } // ms that the server took for a heartbeat

    void Start(); // sends heartbeats until Stop
    void Stop();  // also resets IsServerSilent
    void Beat();

    // Begins the wait for a play's confirmation. The returned function ends it.
    std::function<void()> ExpectConfirmation();

private:
    static constexpr float SLOW_CONNECTION_MS = 400;

    void BeatLater();
    void UpdateServerSilence();

    int match = 0; // counts the matches, so that late answers of an earlier one are recognised
    DelayedCall nextHeartBeat;
    int missedHeartBeats = 0; // since the last one that was answered
    float heartBeatResponseTime = 0;
    bool isHeartBeatLost = false;
    int playsSent = 0;
    std::set<int> latePlays; // numbers of the plays that the server should have confirmed by now
    bool isServerSilent = false;
};

} // namespace Tzor::Client
