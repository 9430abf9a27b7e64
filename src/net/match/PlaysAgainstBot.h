#pragma once
// Tells the server of the player's plays against the bot. They run on this device at once, but the server needs them
// all, to compute the result and to lead the player back into the match after a restart. Plays that the server hasn't
// got yet are stored on this device, even across logins, and sent one by one. So is the news that the player has left a
// training, since otherwise the next login would lead them back into it.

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
    void ReportNextPlay(); // sends the next play now, without waiting for the next try

    // Runs the action once the server knows all plays, or once the connection has ended: the next login sends the rest.
    // If this takes long, the player sees that the client waits for the server.
    void AfterReportedPlays(std::function<void()> action);

private:
    void Report(const Model::KrelMatchAction& action);
    void EndWait();

    bool isReportingPlay = false;
    DelayedCall nextReport;
    std::vector<std::function<void()>> onPlaysReported;
    DelayedCall longWait;
    std::optional<LoadingScope> longWaitSign;
};

} // namespace Tzor::Client
