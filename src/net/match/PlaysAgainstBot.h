#pragma once
// Tells the server of the player's plays against the bot. They run on this device at once, but the server may need them
// all, to compute the result and to lead the player back into the match after a restart. Plays that may not have
// reached the server are stored on this device until their player's next login. So is the news that the player has left
// a training, since otherwise that login would lead them back into it.
//
// Not every server has a use for these plays, so nothing depends on what it says to them. A play is forgotten once it
// is confirmed. The others are sent three times, each time with a heartbeat after them. Since the socket keeps the
// order, an answer to that shows that the server has got the plays, too.

#include "foundation/time/DelayedCall.h"
#include "model/match/MatchAction.h"
#include "net/requests/LoadingScope.h"
#include "net/requests/Service.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client {

class PlaysAgainstBot : public Service
{
public:
    using Service::Service;
    ~PlaysAgainstBot() override;

    // Reports a play of the current match. The command's actionID must be set. The play runs whether or not the report
    // arrives.
    void ReportPlay(const Simulation::UseCardAISystemCommand& command);
    void ReportLeaving(const std::string& trainingId);

    // Runs the action once all plays are reported, or once the connection has ended: the next login sends the rest.
    // If this takes long, the player sees that the client waits for the server.
    void AfterReportedPlays(std::function<void()> action);

private:
    using Plays = std::vector<Model::KrelMatchAction>;

    void OnConnected() override;
    void Report(const Model::KrelMatchAction& action);
    void SendPlays();
    void ForgetPlay(const Model::KrelMatchAction& play);
    void EndWait();

    bool isReporting = false;
    int lastRound = 0; // counts the rounds, so that a late answer to an earlier heartbeat is recognised
    int roundsLeft = Client::MAX_ATTEMPTS; // until the unconfirmed plays are forgotten, too
    DelayedCall nextRound;
    std::vector<std::function<void()>> onPlaysReported;
    DelayedCall longWait;
    std::optional<LoadingScope> longWaitSign;
};

} // namespace Tzor::Client
