#pragma once
// Tells the server of the player's plays against the bot. They run on this device at once, but the server needs them
// all, to compute the result and to lead the player back into the match after a restart. Plays that the server hasn't
// got yet are stored on this device, even across logins, and sent one by one.

#include "foundation/time/DelayedCall.h"
#include "net/requests/Service.h"
#include "simulation/match/AISystemCommands.h"

#include <functional>
#include <vector>

namespace Tzor::Client {

class PlaysAgainstBot : public Service
{
public:
    using Service::Service;

    // Reports a play of the current match. The command's actionID must be set. The play runs whether or not the report
    // arrives.
    void ReportPlay(const Simulation::UseCardAISystemCommand& command);
    void ReportNextPlay(); // sends the next play now, without waiting for the next try

    // Runs the action once the server knows all plays, or once another login has begun, which sends the rest.
    void AfterReportedPlays(std::function<void()> action);

private:
    bool isReportingPlay = false;
    std::vector<std::function<void()>> onPlaysReported;
    DelayedCall nextReport;
};

} // namespace Tzor::Client
