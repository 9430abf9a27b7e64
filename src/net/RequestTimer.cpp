/*
 * Adds up real frame time while the client has active requests, and shows the loading view once
 * the sum reaches the threshold. A frame without a client or requests starts the count again.
 */
#include "net/RequestTimer.h"

#include "engine/Clock.h"
#include "net/neighbours/IClientDisplay.h"
#include "net/neighbours/Neighbour.h"
#include "net/transport/Client.h"

namespace Tzor::Client {

void RequestTimer::Stop()
{
    waitingSeconds = 0;
    // The flag is cleared as it is read, so HideLoading only ever answers an earlier ShowLoading,
    // however often Stop runs.
    if (std::exchange(showingSlowConnectionThrobber, false))
        Neighbour<IClientDisplay>().HideLoading(LoadingView::SERVER);
}

void RequestTimer::Update(const Client* client)
{
    if (!client || client->GetActiveRequestCount() == 0)
        return Stop();
    waitingSeconds += Engine::Clock::Instance().RealFrameTime();
    if (waitingSeconds >= Client::SLOW_CONNECTION_THRESHOLD && !std::exchange(showingSlowConnectionThrobber, true))
        Neighbour<IClientDisplay>().ShowLoading(LoadingView::SERVER, false);
}

} // namespace Tzor::Client
