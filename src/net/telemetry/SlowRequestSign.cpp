#include "net/telemetry/SlowRequestSign.h"

#include "engine/time/Clock.h"
#include "net/requests/LoadingScope.h"
#include "net/transport/Client.h"

namespace Tzor::Client {

void SlowRequestSign::Stop()
{
    waitingSeconds = 0;
    if (std::exchange(showingSlowConnectionThrobber, false))
        LoadingScope::Hide();
}

void SlowRequestSign::Update(const Client* client)
{
    if (!client || client->GetActiveRequestCount() == 0)
        return Stop();
    waitingSeconds += Engine::Clock::Instance().RealFrameTime();
    if (waitingSeconds >= Client::SLOW_CONNECTION_THRESHOLD && !std::exchange(showingSlowConnectionThrobber, true))
        LoadingScope::Show(false);
}

} // namespace Tzor::Client
