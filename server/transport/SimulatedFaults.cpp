#include "server/transport/SimulatedFaults.h"

namespace Tzor::Server {

void Misfortune::Set(const Hostility& newHostility)
{
    hostility = newHostility;
    random.seed(hostility.seed);
    suffered.clear();
}

Mishap Misfortune::Draw()
{
    const std::pair<Mishap, double> shares[] = {{Mishap::LOST, hostility.lost},
                                                {Mishap::REPEATED, hostility.repeated},
                                                {Mishap::CUT, hostility.cut},
                                                {Mishap::REFUSED, hostility.refused},
                                                {Mishap::GARBAGE, hostility.garbage}};
    double drawn = std::uniform_real_distribution<>()(random);
    for (const auto& [mishap, share] : shares)
        if ((drawn -= share) < 0)
            return mishap;
    return Mishap::NONE;
}

Mishap Misfortune::DrawForPush()
{
    return hostility.path.empty() ? Draw() : Mishap::NONE;
}

Mishap Misfortune::DrawFor(const std::string& requestId, const std::string& path)
{
    const Mishap mishap = path.starts_with(hostility.path) ? Draw() : Mishap::NONE;
    if (mishap == Mishap::NONE || mishap == Mishap::REPEATED)
        return mishap;
    // After `perRequest` mishaps the request is served. Its count is kept: if the connection is cut before the answer
    // arrives, the client sends the same request again.
    if (++suffered[requestId + path] <= hostility.perRequest)
        return mishap;
    if (requestId.empty()) // the next request to the same path must count as a new one
        suffered.erase(path);
    return Mishap::NONE;
}

double Misfortune::DrawDelay()
{
    return (hostility.delayMs + std::uniform_real_distribution<>(0, 1)(random) * hostility.jitterMs) / 1000;
}

} // namespace Tzor::Server
