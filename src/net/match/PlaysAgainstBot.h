#pragma once
// Tells the server what is played against the bot. The plays run at once, but the server computes the result from them,
// and leads the player back into the match after a restart. So it hears of them one by one, until it has them all;
// those that it hasn't stay on this device, also from one login to the next.

#include "foundation/time/Deadline.h"
#include "net/requests/Service.h"
#include "simulation/match/AISystemCommands.h"

#include <functional>
#include <vector>

namespace Tzor::Client {

class PlaysAgainstBot : public Service
{
public:
    using Service::Service;

    // A play of the current match, which has run or will run whatever becomes of this. It has a number.
    void ReportPlay(const Simulation::UseCardAISystemCommand& command);
    void ReportNextPlay(); // the next try, at once

    // What the server can answer only once it knows all plays. Also called if the next login has taken them over.
    void AfterReportedPlays(std::function<void()> action);

private:
    bool isReportingPlay = false;
    std::vector<std::function<void()>> onPlaysReported;
    Deadline nextReport;
};

} // namespace Tzor::Client
