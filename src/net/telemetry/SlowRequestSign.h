#pragma once
// If a request takes long, shows the player that the client is waiting for the server. Background requests don't count,
// nor do heartbeats during a battle. A battle against the bot waits for no request until its end.

namespace Tzor::Client {

class Client;

class SlowRequestSign
{
public:
    void Restart() { waitingSeconds = 0; } // a request begins
    void Stop();                           // a request has ended, or all were cancelled
    void Update(const Client* client);     // called every frame; null while there is no client

private:
    double waitingSeconds = 0;
    bool showingSlowConnectionThrobber = false;
};

} // namespace Tzor::Client
