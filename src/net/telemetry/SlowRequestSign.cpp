#include "net/telemetry/SlowRequestSign.h"

#include "engine/time/Clock.h"
#include "foundation/Neighbour.h"
#include "net/neighbours/IBattle.h"
#include "net/requests/LoadingScope.h"
#include "net/transport/Client.h"

namespace Tzor::Client {

// While the line is down, a heartbeat waits for minutes. The sign would cover a battle that goes on meanwhile.
static constexpr char HEARTBEAT[] = "/user/heartbeat";

void SlowRequestSign::Stop()
{
    waitingSeconds = 0;
    if (std::exchange(showingSlowConnectionThrobber, false))
        LoadingScope::Hide();
}

void SlowRequestSign::Update(const Client* client)
{
    const IBattle& battle = Neighbour<IBattle>();
    if (!client || !battle.NeedsServer() || client->GetActiveRequestCount(battle.IsRunning() ? HEARTBEAT : "") == 0)
        return Stop();
    waitingSeconds += Engine::Clock::Instance().RealFrameTime();
    if (waitingSeconds >= Client::SLOW_CONNECTION_THRESHOLD && !std::exchange(showingSlowConnectionThrobber, true))
        LoadingScope::Show(false);
}

} // namespace Tzor::Client
